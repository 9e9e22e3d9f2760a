// The fill of the selected cells: one colour, none, or a gradient.
import { t } from '../../common/i18n.ts'
import { button, captionedField, element, selectOf } from '../../common/ui-actions.ts'
import type { ImportedGradient } from '../../slides/background-types.ts'
import { setTableFill } from '../../slides/slide-data-objects.ts'
import type { TableToolOptions } from '../types.ts'
import { colorField, colorOptions } from './colors.ts'
import type { TableControl } from './control.ts'

/**
 * Writes one fill to the selected cells, or to the whole table if none are selected. Swatches and
 * the button for none act at once, while the gradient fields only collect values until their
 * button is pressed. Sync shows the fill of a single cell in place of all.
 */
const firstColor = '#e6f4ff'
const lastColor = '#91caff'

export function fillFields({ read, mutate, getColors }: TableToolOptions): TableControl {
  const fillWith = (fill: string | ImportedGradient) => mutate((data, range) => setTableFill(data, range, fill))
  const colors = colorOptions(getColors(), firstColor, fillWith)
  const none = button(t('无填充'), () => fillWith('none'))

  const start = colorField(t('起始颜色'), firstColor)
  const end = colorField(t('结束颜色'), lastColor)
  // Keys that are whole numbers are listed in ascending order, so 45 comes before 90 however they
  // are written here.
  const direction = selectOf({ 0: t('从左到右'), 90: t('从上到下'), 45: t('向右下'), 135: t('向左下') })
  direction.dataset.compactSelect = ''
  direction.value = '0'
  const gradient = element('details')
  const gradientFields = element('div', 'table-gradient')
  gradientFields.append(
    start.field,
    end.field,
    captionedField(t('方向'), direction),
    button(t('应用渐变'), () => {
      // The index serves as the offset, 0 for the start and 1 for the end. The added ff makes
      // #e6f4ff the opaque #e6f4ffff.
      const stops = [start, end].map(({ input }, offset) => ({ offset, color: `${input.value}ff` }))
      fillWith({ angle: Number(direction.value), stops })
    }),
  )
  gradient.append(element('summary', undefined, t('渐变填充')), gradientFields)

  const fields = element('div', 'table-fields')
  fields.append(colors.element, none, gradient)
  return {
    element: fields,
    sync() {
      const { data, range } = read()
      if (!data) return
      // The top left cell of the range speaks for all of them; without a range it is the first
      // cell of the table.
      const cell = data.cells[range?.row ?? 0]?.[range?.column ?? 0]
      // A gradient outranks a plain fill, so no swatch is marked for it.
      const fill = (!cell?.fillGradient && cell?.fill) || 'none'
      colors.sync(fill)
      none.ariaPressed = String(fill === 'none' && !cell?.fillGradient)
      const { stops = [], angle } = cell?.fillGradient ?? {}
      if (stops.length < 2) return
      // Cuts off the alpha digits, which a colour input doesn't take.
      start.input.value = stops[0]!.color.slice(0, 7)
      end.input.value = stops.at(-1)!.color.slice(0, 7)
      direction.value = String(angle ?? 0)
      // An angle without an option, such as 30, leaves nothing selected, so the first direction is
      // shown.
      if (direction.selectedIndex < 0) direction.value = '0'
    },
  }
}
