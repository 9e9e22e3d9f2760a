// The table's section of the object inspector.
import { t } from '../../common/i18n.ts'
import { element, writeText } from '../../common/ui-actions.ts'
import { flipSlideTable } from '../../slides/slide-data-objects.ts'
import type { TableInspector, TableToolOptions } from '../types.ts'
import { labelledButton, tableActions } from './actions.ts'
import { borderFields } from './border.ts'
import type { TableControl } from './control.ts'
import { fillFields } from './fill.ts'
import { presetFields } from './presets.ts'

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

export function createTableInspector(source: TableToolOptions): TableInspector {
  const { read, mutate } = source
  const presets = presetFields(source)
  const actions = tableActions(source, labelledButton)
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
    disclosure(t('填充'), fill),
    disclosure(t('边框'), border),
    buttonRow(flip(t('水平翻转'), 'horizontal', 'flipHorizontal'), flip(t('垂直翻转'), 'vertical', 'flipVertical')),
  )

  function sync(): void {
    const { data, range } = read()
    if (!data) return
    writeText(
      rangeHint,
      range
        ? t('已选 {0} 行 × {1} 列', [range.rowSpan, range.columnSpan])
        : t('整张表格 · 按住 Shift 点击可选多个单元格'),
    )
    for (const part of [presets, actions, fill, border]) part.sync()
  }

  sync()
  return { section, sync }
}
