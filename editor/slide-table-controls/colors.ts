// The colours that fills and borders are chosen from.
import { t } from '../../common/i18n.ts'
import { captionedField, colorSwatches, element, isHexColor } from '../../common/ui-actions.ts'

/**
 * Swatches of the document's colours and of a basic set, followed by a field for any other colour.
 * A choice in either goes to the same callback, and sync shows the current colour in both.
 */
const documentColorLimit = 12
const basicColors = [
  ...['#ffffff', '#f0f0f0', '#bfbfbf', '#8c8c8c', '#434343', '#20252d'],
  ...['#e6f4ff', '#91caff', '#1677ff', '#1d39c4', '#d9f7be', '#389e0d'],
  ...['#fff1b8', '#d48806', '#ffe7ba', '#d46b08', '#ffccc7', '#cf1322'],
  ...['#b5f5ec', '#08979c', '#efdbff', '#722ed1', '#ffd6e7', '#c41d7f'],
]

export function colorField(caption: string, value: string, commit?: (color: string) => void) {
  const input = element('input')
  input.type = 'color'
  input.value = value
  // The change event comes when a colour is settled, not at each move in the picker. Without
  // commit the field merely holds a value for its owner to read.
  input.addEventListener('change', () => commit?.(input.value))
  return { input, field: captionedField(caption, input) }
}

export interface ColorOptions {
  element: HTMLElement
  /** Marks the colour in use, and shows `shown` in the field of free colours. */
  sync(color: string | undefined, shown?: string): void
}

export function colorOptions(
  documentColors: readonly string[],
  firstColor: string,
  choose: (color: string) => void,
): ColorOptions {
  const own = documentColors.slice(0, documentColorLimit)
  // A document without colours gets no empty section.
  const sections = [
    ...(own.length ? [colorSwatches(t('文稿颜色'), own, choose)] : []),
    colorSwatches(t('基础色'), basicColors, choose),
  ]
  const more = colorField(t('更多颜色'), firstColor, choose)
  const options = element('div', 'table-colors')
  options.append(...sections.map(({ section }) => section), more.field)
  return {
    element: options,
    sync(color, shown = color) {
      for (const { press } of sections) press(color)
      // A colour input turns what isn't a hex colour, such as none, into black, so it then keeps
      // its former value.
      if (isHexColor(shown)) more.input.value = shown
    },
  }
}
