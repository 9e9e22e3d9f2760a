// The shapes, one row for each: id, name, outline in a box of 24 by 24 units, and what sets a line apart.
// The ids are those that presentation files use, so an imported shape finds its outline here.

export interface LineMarks {
  /**
   * Makes shapeSymbol break the outline into dashes of 3 units with gaps of 2; a head stays whole,
   * as it is a path of its own.
   */
  dashed?: true
  /**
   * An 'arrow' end is part of the row's own path, as open strokes, while 'triangle' and 'dot' come
   * with a head. shapeSymbol doesn't read this field, so changing it alone leaves the symbol as it
   * was.
   */
  end?: 'arrow' | 'triangle' | 'dot'
  /**
   * A second outline, filled instead of stroked. The shaft stops inside it so that no gap shows:
   * the line of solidLineArrow ends at x = 17, and its head begins at 16 and carries the tip on to
   * 23.
   */
  head?: string
  double?: true
}
/**
 * The path needs capital commands, one space between numbers, and the letter again for each
 * segment, because the test splits at capitals and counts arguments. Its bounds must stay between
 * 0.5 and 23.6, with the longer side above 11. The head isn't measured there.
 */
export type ShapeRow = [id: string, name: string, path: string, marks?: LineMarks]

/**
 * Compared with each group's label to decide which items are stroked only, so the group below must
 * use this same constant.
 */
export const lineGroup = '线条'

/**
 * An id may occur once across all groups, as the search keeps one item for each. Full circles are
 * two half arcs, since SVG leaves out an arc that ends where it starts. An inner closed outline
 * cuts a hole by the even-odd rule, as in donut, whereas straight inner strokes, such as those of
 * flowChartPredefinedProcess, enclose no area and leave the fill alone. The test counts the items
 * of each group in this order.
 */
export const shapeRows: readonly (readonly [label: string, rows: readonly ShapeRow[]])[] = [
  [
    '基础',
    [
      ['rect', '矩形', 'M3 4H21V20H3Z'],
      ['roundRect', '圆角矩形', 'M7 4H17Q21 4 21 8V16Q21 20 17 20H7Q3 20 3 16V8Q3 4 7 4Z'],
      ['round2DiagRect', '对角圆角矩形', 'M9 4H21V14Q21 20 15 20H3V10Q3 4 9 4Z'],
      ['round1Rect', '单角圆角矩形', 'M3 4H15Q21 4 21 10V20H3Z'],
      ['parallelogram', '平行四边形', 'M7 4H23L17 20H1Z'],
      ['ellipse', '圆形', 'M12 2A10 10 0 1 1 12 22A10 10 0 1 1 12 2Z'],
      ['teardrop', '水滴', 'M12 3Q17 3 22 2Q21 7 21 12A9 9 0 1 1 12 3Z'],
      ['pie', '扇形', 'M12 12H22A10 10 0 1 1 12 2Z'],
      ['donut', '圆环', 'M12 2A10 10 0 1 1 12 22A10 10 0 1 1 12 2Z M12 7A5 5 0 1 1 12 17A5 5 0 1 1 12 7Z'],
      ['blockArc', '圆弧环', 'M2 17A10 10 0 0 1 22 17H17A5 5 0 0 0 7 17Z'],
      ['triangle', '三角形', 'M12 3L22 20.5H2Z'],
      ['rtTriangle', '直角三角形', 'M3 3L21 21H3Z'],
      ['diamond', '菱形', 'M12 2L22 12L12 22L2 12Z'],
      ['pentagon', '五边形', 'M12 2.3L21.99 9.56L18.17 21.29H5.83L2.01 9.56Z'],
      ['hexagon', '六边形', 'M7 3.34H17L22 12L17 20.66H7L2 12Z'],
      ['octagon', '八边形', 'M7.86 2H16.14L22 7.86V16.14L16.14 22H7.86L2 16.14V7.86Z'],
      ['star5', '五角星', 'M12 1L15 8.2L23 9L17 14.4L18.8 22L12 18L5.2 22L7 14.4L1 9L9 8.2Z'],
      ['trapezoid', '梯形', 'M7 4H17L22 20H2Z'],
      ['heart', '爱心', 'M12 21C9 19 2 14 2 8.5A5.5 5.5 0 0 1 12 5A5.5 5.5 0 0 1 22 8.5C22 14 15 19 12 21Z'],
    ],
  ],
  [
    lineGroup,
    [
      ['line', '直线', 'M1 12H23'],
      ['dashLine', '虚线', 'M1 12H23', { dashed: true }],
      ['lineArrow', '单向箭头线', 'M1 12H23M17 6L23 12L17 18', { end: 'arrow' }],
      ['solidLineArrow', '实心箭头线', 'M1 12H17', { end: 'triangle', head: 'M16 6L23 12L16 18Z' }],
      ['dotLine', '圆点端线', 'M1 12H18', { end: 'dot', head: 'M22 12A3 3 0 1 1 16 12A3 3 0 1 1 22 12Z' }],
      ['doubleLineArrow', '双向箭头线', 'M1 12H23M7 6L1 12L7 18M17 6L23 12L17 18', { end: 'arrow', double: true }],
      ['elbowLine', '折线', 'M2 5V19H22'],
      ['curveLine', '曲线', 'M1 19C10 19 14 5 23 5'],
    ],
  ],
  [
    '箭头',
    [
      ['homePlate', '五边箭头', 'M2 5H15L22 12L15 19H2Z'],
      ['chevron', '燕尾箭头', 'M2 4H14L22 12L14 20H2L10 12Z'],
      ['rightArrow', '右箭头', 'M2 8H12V3L22 12L12 21V16H2Z'],
      ['leftArrow', '左箭头', 'M22 8H12V3L2 12L12 21V16H22Z'],
      ['upArrow', '上箭头', 'M8 22V12H3L12 2L21 12H16V22Z'],
      ['downArrow', '下箭头', 'M8 2V12H3L12 22L21 12H16V2Z'],
      ['leftRightArrow', '左右箭头', 'M1 12L8 5V9H16V5L23 12L16 19V15H8V19Z'],
      ['upDownArrow', '上下箭头', 'M12 1L19 8H15V16H19L12 23L5 16H9V8H5Z'],
      ['circularArrow', '环形箭头', 'M6 20.29A9 9 0 1 1 19.5 12.5H22L17.75 19L13.5 12.5H16A5.5 5.5 0 1 0 7.75 17.26Z'],
    ],
  ],
  [
    '标注',
    [
      ['wedgeRectCallout', '矩形对话框', 'M2 3H22V17H11L6 22.5V17H2Z'],
      [
        'wedgeRoundRectCallout',
        '圆角对话框',
        'M5 3H19A3 3 0 0 1 22 6V14A3 3 0 0 1 19 17H11L6 22.5V17H5A3 3 0 0 1 2 14V6A3 3 0 0 1 5 3Z',
      ],
      ['wedgeEllipseCallout', '椭圆对话框', 'M5.84 16.66A10 8.2 0 1 1 10.78 18.34L5 22.5Z'],
      [
        'cloudCallout',
        '云朵标注',
        'M9.68 13.99A3.84 3.84 0 0 1 4.56 10.15A2.79 2.79 0 0 1 5.77 5.67A3.84 3.84 0 0 1 11.7 3.25A4.25 4.25 0 0 1 18.65 4.64A3.21 3.21 0 0 1 21.48 9.19A3.56 3.56 0 0 1 17.46 13.55A4.67 4.67 0 0 1 9.68 13.99Z M8.7 18.6A1.7 1.7 0 1 1 5.3 18.6A1.7 1.7 0 1 1 8.7 18.6Z M3.7 21.7A1.1 1.1 0 1 1 1.5 21.7A1.1 1.1 0 1 1 3.7 21.7Z',
      ],
      [
        'irregularSeal1',
        '爆炸标注',
        'M12 6.5L15.5 1.5L15.8 6.8L21.5 5L18.6 9.6L23 12.2L18.4 14L21 19.5L15.4 16.8L14.2 22.5L11.2 17.4L6.8 21.5L7.4 16L1.5 16.8L5.6 12.4L1.2 8.6L7 8.4L6 3Z',
      ],
      [
        'ribbon',
        '横幅',
        'M1 6H8.5V9H15.5V6H23L20.8 10.25L23 14.5H18V18H6V14.5H1L3.2 10.25Z M6 9V14.5M18 9V14.5M6 9H8.5M15.5 9H18',
      ],
    ],
  ],
  [
    '流程图',
    [
      ['flowChartTerminator', '开始／结束', 'M8 6H16A6 6 0 0 1 16 18H8A6 6 0 0 1 8 6Z'],
      ['flowChartDocument', '文档流程框', 'M3 4H21V17.5C14 14.5 12 23.5 3 19.5Z'],
      ['flowChartPredefinedProcess', '预定义流程', 'M2 4H22V20H2Z M6 4V20M18 4V20'],
      ['can', '数据库圆柱', 'M3 6A9 4 0 0 1 21 6V18A9 4 0 0 1 3 18Z M3 6A9 4 0 0 0 21 6'],
      ['flowChartManualInput', '手动输入', 'M2 8L22 4V20H2Z'],
      ['flowChartDelay', '延迟', 'M2 4H14A8 8 0 0 1 14 20H2Z'],
    ],
  ],
]
