// The colours of letters and of what lies behind them, in one panel with two tabs.
import { t } from '../../common/i18n.ts'
import {
  actionIcon,
  button,
  captionedField,
  colorSwatches,
  element,
  isHexColor,
  namedGroup,
} from '../../common/ui-actions.ts'
import type { FormatState } from './format-state.ts'

/**
 * The modes are also names of fields: `getState()[mode]` reads the colour that belongs to the open
 * tab, so renaming one means renaming both.
 */
type ColorMode = 'color' | 'highlight'

const basicColors = [
  ...['#ffffff', '#ffccc7', '#ffe7ba', '#fff1b8', '#d9f7be', '#b5f5ec', '#d6e4ff', '#efdbff'],
  ...['#d9d9d9', '#ff7875', '#ffc069', '#ffd666', '#95de64', '#5cdbd3', '#85a5ff', '#b37feb'],
  ...['#20253b', '#cf1322', '#d46b08', '#d48806', '#389e0d', '#08979c', '#1677ff', '#531dab'],
]
/**
 * Stands in for a current colour that isn't a hex value, such as 'none' or a missing one, which a
 * colour input can't show.
 */
const firstColor = '#1677ff'

export interface ColorPanelOptions {
  getState(): FormatState
  getColors(): readonly string[]
  choose(changes: { color: string } | { highlight: string }): void
  /** The panel has another height now. */
  resized(): void
}

export function createColorPanel({ getState, getColors, choose, resized }: ColorPanelOptions) {
  const panel = namedGroup('slide-format-colors', t('文字颜色和高亮'))
  panel.id = 'slide-text-colors'
  // Kept outside `render`, so the panel comes back with the tab that was used last.
  let mode: ColorMode = 'color'

  const chooseColor = (color: string) => choose(mode === 'color' ? { color } : { highlight: color })

  function tab(value: ColorMode, label: string): HTMLButtonElement {
    const made = button(label, () => {
      mode = value
      // Rendering replaces the pressed tab by a new button and its focus would be lost, so the new
      // one is looked up by its pressed state. `resized` comes last, when the footer already has
      // or lacks its extra button.
      render()
      panel.querySelector<HTMLElement>('.segmented > [aria-pressed="true"]')?.focus({ preventScroll: true })
      resized()
    })
    made.ariaPressed = String(value === mode)
    return made
  }

  function render(): void {
    const current = getState()[mode]
    const tabs = element('div', 'segmented')
    tabs.append(tab('color', t('字体颜色')), tab('highlight', t('高亮')))

    const ownColors = getColors()
    const sections = [
      ...(ownColors.length ? [colorSwatches(t('文稿颜色'), ownColors, chooseColor)] : []),
      colorSwatches(t('基础色'), basicColors, chooseColor),
    ]
    for (const { press } of sections) press(current)

    const more = element('input')
    more.type = 'color'
    more.value = isHexColor(current) ? current : firstColor
    // `change` comes when the picker's value is settled. `input` would fire during the search for
    // a colour, and the toolbar closes this panel at the first choice.
    more.addEventListener('change', () => chooseColor(more.value))
    const footer = element('footer')
    if (mode === 'highlight') {
      // No highlight is a value of its own, the word 'none', and not a missing field.
      const none = button(t('无高亮'), () => chooseColor('none'))
      footer.append(actionIcon(none, 'minus'))
    }
    footer.append(captionedField(t('更多颜色'), more))
    panel.replaceChildren(tabs, ...sections.map(({ section }) => section), footer)
  }

  return { panel, render }
}
