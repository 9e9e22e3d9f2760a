// The border of the whole table, whatever cells are selected.
import { t } from '../../common/i18n.ts'
import { button, captionedField, element, numberField, selectOf } from '../../common/ui-actions.ts'
import { tableBorder } from '../../slides/slide-data-objects.ts'
import type { TableBorder } from '../../slides/types.ts'
import type { TableToolOptions } from '../types.ts'
import { colorOptions } from './colors.ts'
import type { TableControl } from './control.ts'

/**
 * Fields for the range, pattern, width and colour of a table's lines, and a button that removes
 * them. Each change is written to the table as a complete border, and sync shows the border that
 * the table then has. The selected cells play no part.
 */
const firstColor = '#d9d9d9'
const widths = { min: 1, max: 16 }

export function borderFields({ read, mutate, getColors }: TableToolOptions): TableControl {
  const change = (changes: Partial<TableBorder>) =>
    mutate(data => {
      // Starts from the complete current border, so a change of one property keeps the others.
      data.border = { ...tableBorder(data), ...changes }
    })
  /** What changes the lines of a table without any gives it a grid, or nothing would be seen. */
  const changeLines = (changes: Partial<TableBorder>) =>
    mutate(data => {
      const border = tableBorder(data)
      // The order matters: the grid replaces only a mode of none, and the changes come last. A
      // width of 3 on a table with an outline leaves the outline.
      data.border = { ...border, ...(border.mode === 'none' && { mode: 'grid' }), ...changes }
    })

  const mode = selectOf({
    grid: t('全部边框'),
    outline: t('仅外边框'),
    horizontal: t('横向分隔线'),
    none: t('无边框'),
  })
  mode.addEventListener('change', () => change({ mode: mode.value as TableBorder['mode'] }))
  const pattern = selectOf({ solid: t('实线'), dashed: t('虚线'), dotted: t('点线') })
  pattern.addEventListener('change', () => changeLines({ pattern: pattern.value as TableBorder['pattern'] }))
  for (const select of [mode, pattern]) select.dataset.compactSelect = ''
  const widthInput = element('input')
  widthInput.value = '1'
  const width = numberField(widthInput, widths, value => changeLines({ width: value }))
  // The document's colours are read once, when the fields are made; a sync doesn't renew them.
  const colors = colorOptions(getColors(), firstColor, color => changeLines({ color }))

  const lines = element('div', 'table-lines')
  lines.append(
    captionedField(t('边框范围'), mode),
    captionedField(t('边框样式'), pattern),
    captionedField(t('边框宽度'), widthInput),
  )
  const fields = element('div', 'table-fields')
  fields.append(
    lines,
    colors.element,
    button(t('无边框'), () => change({ mode: 'none' })),
  )
  return {
    element: fields,
    sync() {
      const { data } = read()
      if (!data) return
      const border = tableBorder(data)
      mode.value = border.mode
      pattern.value = border.pattern
      // A sync while someone types mustn't replace the number in the field.
      if (document.activeElement !== widthInput) width.show(border.width)
      // Without lines no swatch is marked, but the free field still shows the colour that is
      // stored.
      colors.sync(border.mode === 'none' ? undefined : border.color, border.color)
    },
  }
}
