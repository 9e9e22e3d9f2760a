// Slide objects of every kind with their looks, and every shape and icon.

import type { ImportedChart } from '../../slides/chart-types.ts'
import { applyTablePreset, newSlideChart, newSlideTable, tablePresets } from '../../slides/slide-data-objects.ts'
import { iconGroups, shapeGroups, shapeSymbol } from '../../slides/slide-shapes.ts'
import type { SlideObject } from '../../slides/types.ts'
import { objectTile, type Sheet, testPicture } from './sheet.ts'

const gradient = {
  angle: 30,
  stops: [
    { offset: 0, color: '#3b82f6ff' },
    { offset: 1, color: '#db2777ff' },
  ],
}
const shadow = { color: '#00000080', blur: 16, x: 8, y: 8 }
const text = '清晨的光 照亮山岗'

export const objectSheet: Sheet = async () => {
  const blob = await testPicture()
  const image = { kind: 'image', blob } as const
  const shape = { kind: 'shape', fill: '#3b6fb6' } as const
  const line = { kind: 'shape', shape: 'line', stroke: '#20253b', strokeWidth: 6 } as const
  const objects: [string, Partial<SlideObject>][] = [
    ['picture', image],
    ['cropped', { ...image, crop: { left: 0.25, top: 0.25, right: 0, bottom: 0 } }],
    ['round corners, border', { ...image, cornerRadius: 20, stroke: '#20253b', strokeWidth: 8 }],
    ['ellipse, border', { ...image, imageMask: 'ellipse', stroke: '#c2410c', strokeWidth: 8, dashed: true }],
    ['path mask', { ...image, pptxPath: 'M12 1L23 12L12 23L1 12Z', stroke: '#20253b', strokeWidth: 4 }],
    ['shadow', { ...image, outerShadow: shadow }],
    ['translucent with border', { ...image, opacity: 0.5, stroke: '#20253b', strokeWidth: 16, outerShadow: shadow }],
    ['turned, mirrored', { ...image, rotation: 20, flipH: true }],
    ['box', { ...shape, stroke: '#20253b', strokeWidth: 4 }],
    ['round corners', { ...shape, shape: 'roundRect', borderPattern: 'dotted', stroke: '#20253b', strokeWidth: 4 }],
    ['gradient, shadow', { ...shape, fillGradient: gradient, outerShadow: shadow, shape: 'ellipse' }],
    ['glow', { ...shape, outerGlow: { color: '#f59e0bcc', blur: 24, x: 0, y: 0 } }],
    ['pattern', { ...shape, fillPattern: { preset: 'diagCross', foreground: '#3b6fb6ff', background: '#dbeafeff' } }],
    ['picture fill', { ...shape, shape: 'star5', fillImage: blob, fillImageInsets: [0.1, 0.1, 0.1, 0.1] }],
    ['brace', { kind: 'shape', shape: 'leftBrace', stroke: '#20253b', strokeWidth: 4 }],
    ['arrow', { ...shape, shape: 'upArrow', arrowDepth: 0.8, arrowShaft: 0.3 }],
    ['connector triangle, oval', { ...line, connectorEnds: ['triangle', 'oval'] }],
    ['connector stealth, diamond', { ...line, lineHorizontal: true, connectorEnds: ['stealth', 'diamond'] }],
    ['connector arrow', { ...line, flipV: true, connectorEnds: ['none', 'arrow'] }],
    ['text', { kind: 'text', text }],
    [
      'text in a shape',
      {
        ...shape,
        shape: 'roundRect',
        text,
        verticalAlign: 'middle',
        style: { align: 'center', color: '#ffffff', size: 32 },
      },
    ],
    ['too much text', { kind: 'text', text: text.repeat(6), style: { size: 30 } }],
    [
      'text looks',
      {
        kind: 'text',
        text: 'aBc 清晨 x2 红',
        paragraphs: [
          {
            runs: [
              { text: 'aBc ', style: { underline: true } },
              { text: '清晨 ', style: { highlight: '#fde68a', strike: 'double' } },
              { text: 'x' },
              { text: '2 ', style: { baseline: 0.4, size: 24 } },
              { text: '红', style: { textGradient: gradient, size: 60, weight: '700' } },
            ],
          },
        ],
      },
    ],
    [
      'imported, small capitals, spaced',
      {
        kind: 'text',
        pptxText: true,
        text: 'Grace and Peace',
        paragraphs: [
          {
            runs: [
              { text: 'Grace and ', style: { caps: 'small' } },
              { text: 'Peace', style: { letterSpacing: 6, strike: 'single' } },
            ],
          },
        ],
      },
    ],
    ['vertical', { kind: 'text', pptxText: true, pptxVertical: true, text, style: { size: 28 } }],
    ['turned text', { ...shape, fill: '#dbeafe', text, pptxText: true, pptxTextRotation: -90, style: { size: 28 } }],
    [
      'mirrored shape, readable text',
      {
        ...shape,
        fill: '#dbeafe',
        shape: 'rightArrow',
        flipH: true,
        pptxUnflipTextH: true,
        text: '清晨',
        verticalAlign: 'middle',
      },
    ],
    ['clock', { kind: 'text', widget: 'clock', text: '' }],
    ['timer', { kind: 'text', widget: 'timer', duration: 90, text: '' }],
    ['chart', { ...newSlideChart('', n => `类别 ${n}`), x: 10, y: 10, width: 280, height: 180 }],
  ]
  return Promise.all(objects.map(([label, object]) => objectTile(label, object)))
}

export const tableSheet: Sheet = () =>
  Promise.all(
    Object.keys(tablePresets).map(preset => {
      const table = newSlideTable('', 4, 3)
      applyTablePreset(table.tableData!, preset)
      for (const [row, cells] of table.tableData!.cells.entries()) {
        for (const [column, cell] of cells.entries()) cell.text = row ? `${row}${column} 清晨` : `标题 ${column}`
      }
      return objectTile(preset, { ...table, x: 20, y: 20, width: 560, height: 300 }, { width: 600, height: 340 })
    }),
  )

/** Charts of imported files, one of each kind. */
export const chartSheet: Sheet = () => {
  const labels = ['一月', '二月', '三月', '四月']
  const color = ['#3b6fb6', '#e08a3c', '#58a55c']
  const series = [
    [8, 12, 16, 9],
    [5, 7, -3, 11],
    [3, null, 6, 4],
  ].map((values, index) => ({ name: `第 ${index + 1} 组`, values, color: color[index]! }))
  const xy = series.map(one => ({ ...one, xValues: [1, 3, 4, 6], sizes: [2, 5, 3, 8], marker: true }))
  const common = { labels, series, title: '聚会人数', legend: 'b', grid: true, categoryAxis: true, valueAxis: true }
  const charts: [string, ImportedChart][] = [
    ['column', { ...common, type: 'column', labelsVisible: true }],
    ['stacked column', { ...common, type: 'column', grouping: 'stacked', legend: 'r' }],
    ['bar', { ...common, type: 'bar', legend: 't' }],
    ['line', { ...common, type: 'line', series: series.map(one => ({ ...one, marker: true, smooth: true })) }],
    [
      'combo',
      { ...common, type: 'combo', series: series.map((one, index) => ({ ...one, kind: index ? 'line' : 'column' })) },
    ],
    ['pie', { ...common, type: 'pie', series: series.slice(0, 1), labelsPercent: true, labelsVisible: true }],
    ['doughnut', { ...common, type: 'doughnut', series: series.slice(0, 1), hole: 0.6, legend: 'l' }],
    ['scatter', { ...common, type: 'scatter', series: xy, scatterStyle: 'lineMarker' }],
    ['bubble', { ...common, type: 'bubble', series: xy }],
    ['radar', { ...common, type: 'radar', radarStyle: 'filled' }],
  ]
  return Promise.all(
    charts.map(([label, pptxChart]) => {
      const chart = { kind: 'chart', pptxChart, stroke: '#cbd5e1', strokeWidth: 1 } as const
      return objectTile(label, { ...chart, x: 10, y: 10, width: 460, height: 300 }, { width: 480, height: 320 })
    }),
  )
}

export const shapeSheet: Sheet = async () => {
  const items = [...shapeGroups, ...iconGroups].flatMap(group => group.items)
  const drawings = await Promise.all(
    items.map(item =>
      Promise.all([
        objectTile(
          '',
          {
            kind: 'shape',
            shape: item.id,
            fill: '#3b6fb6',
            stroke: item.line ? '#20253b' : undefined,
            strokeWidth: 4,
            x: 10,
            y: 10,
            width: 100,
            height: 100,
          },
          { width: 120, height: 120 },
        ),
        objectTile(
          '',
          {
            kind: 'shape',
            shape: item.id,
            fill: '#3b6fb6',
            stroke: '#20253b',
            strokeWidth: 4,
            x: 10,
            y: 10,
            width: 180,
            height: 60,
          },
          { width: 200, height: 80 },
        ),
      ]),
    ),
  )
  return items.map((item, index) => {
    const element = document.createElement('div')
    element.className = 'shape'
    const [light, dark] = [document.createElement('span'), document.createElement('span')]
    dark.className = 'dark'
    light.append(shapeSymbol(item))
    dark.append(shapeSymbol(item))
    element.append(...drawings[index]!.map(tile => tile.element), light, dark)
    return { label: `${item.id} ${item.name}`, element }
  })
}
