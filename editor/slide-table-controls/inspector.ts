// The table's section of the object inspector.
import { t } from '../../common/i18n.ts'
import { captionedField, element, numberField, writeHidden, writeText } from '../../common/ui-actions.ts'
import { flipSlideTable, setColumnShare } from '../../slides/slide-data-objects.ts'
import type { TableInspector, TableToolOptions } from '../types.ts'
import { labelledButton, tableActions } from './actions.ts'
import { borderFields } from './border.ts'
import type { TableControl } from './control.ts'
import { fillFields } from './fill.ts'
import { presetFields } from './presets.ts'

/**
 * Puts the presets, commands, column width, fill and border into one section. All parts get the
 * same source: they read the table and range from it and change the table through its mutate. The
 * sync of the section passes on to each part, and does nothing while no table is selected.
 */
function disclosure(label: string, { element: content }: TableControl): HTMLElement {
  const details = element('details')
  details.append(element('summary', undefined, label), content)
  return details
}

function buttonRow(...buttons: HTMLButtonElement[]): HTMLElement {
  const row = element('div', 'table-actions')
  row.append(...buttons)
  return row
}

const leastColumnPercent = 5

/** The width of the chosen columns, as a share of the table's: the table itself keeps its place on the page. */
function columnWidthField({ read, mutate }: TableToolOptions): TableControl {
  const input = element('input')
  const change = (percent: number) =>
    mutate((data, range) => {
      // The field counts in percent, the table in shares of 1, so 50 becomes 0.5.
      if (range) setColumnShare(data, range, percent / 100)
    })
  const width = numberField(input, { min: leastColumnPercent, max: 100 }, change)
  const field = captionedField(t('列宽（%）'), input)
  return {
    element: field,
    sync() {
      const { data, range } = read()
      // The columns outside the range. If there are none, nothing could give or take width, and
      // the field is hidden.
      const others = data && range ? data.columns.length - range.columnSpan : 0
      writeHidden(field, !others)
      if (!data || !range || !others) return
      // Leaves 5 percent to each other column and divides the rest among the chosen ones. With one
      // of three columns chosen that is 90, with two of them 95 / 2, rounded down to 47.
      const max = Math.floor((100 - others * leastColumnPercent) / range.columnSpan)
      width.limit({ min: leastColumnPercent, max })
      const total = data.columns.reduce((sum, size) => sum + size)
      // Shows the first chosen column: 2 of a total of 6 gives 33. A field in use isn't
      // overwritten.
      if (document.activeElement !== input) width.show(Math.round((data.columns[range.column]! / total) * 100))
    },
  }
}

export function createTableInspector(source: TableToolOptions): TableInspector {
  const { read, mutate } = source
  const presets = presetFields(source)
  const actions = tableActions(source, labelledButton)
  const columnWidth = columnWidthField(source)
  const fill = fillFields(source)
  const border = borderFields(source)
  const rangeHint = element('small')
  const flip = (label: string, axis: 'horizontal' | 'vertical', icon: string) =>
    labelledButton(label, icon, () => mutate(data => flipSlideTable(data, axis)))

  const section = element('section', 'table-inspector')
  section.append(
    element('h3', undefined, t('表格样式')),
    presets.element,
    rangeHint,
    buttonRow(actions.distribute, actions.merge),
    columnWidth.element,
    disclosure(t('填充'), fill),
    disclosure(t('边框'), border),
    buttonRow(flip(t('水平翻转'), 'horizontal', 'flipHorizontal'), flip(t('垂直翻转'), 'vertical', 'flipVertical')),
  )

  function sync(): void {
    const { data, range } = read()
    // Without a table the parts keep what they showed last.
    if (!data) return
    writeText(
      rangeHint,
      range
        ? t('已选 {0} 行 × {1} 列', [range.rowSpan, range.columnSpan])
        : t('整张表格 · 按住 Shift 点击可选多个单元格'),
    )
    for (const part of [presets, actions, columnWidth, fill, border]) part.sync()
  }

  // All parts exist by now, so a table that is already selected shows up at once.
  sync()
  return { section, sync }
}
