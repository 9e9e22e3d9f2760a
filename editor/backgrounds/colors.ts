// Plain backgrounds: the five tones of the themes, and a colour of the operator's own.

import { t } from '../../common/i18n.ts'
import { $, button, element } from '../../common/ui-actions.ts'
import { enhanceTextColor } from '../../common/widgets/kit.ts'
import { readSlideBackgroundColor, solidSlideTone, themes } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import type { Editor } from '../types.ts'
import { backgroundSelectionIcon } from './picture-button.ts'
import { replaceBackground, showBackground } from './source.ts'

export interface BackgroundColors {
  syncColors(slide: Slide): void
}

export function createBackgroundColors(editor: Editor): BackgroundColors {
  const { session } = editor
  const theme = $<HTMLSelectElement>('#slide-theme')
  const custom = $<HTMLInputElement>('#slide-background-custom-color')
  enhanceTextColor(custom, t('自定义颜色'))

  /** The page's own field for the theme does the rest. */
  function selectBuiltInBackground(value: string): void {
    if (!session.isReady()) return
    theme.value = value
    theme.dispatchEvent(new Event('input', { bubbles: true }))
  }

  const colorButtons = [...theme.options].map(({ value, label }) => {
    const tile = button('', () => selectBuiltInBackground(value))
    tile.dataset.theme = value
    tile.title = label
    const swatch = element('span', 'slide-background-swatch')
    swatch.style.setProperty('--swatch', themes[value]!.background)
    tile.append(swatch, element('span', undefined, label), backgroundSelectionIcon())
    return tile
  })
  $('#slide-background-colors').append(...colorButtons)

  custom.addEventListener('input', () => {
    const slide = session.slide()
    const backgroundColor = readSlideBackgroundColor(custom.value)
    if (!slide || slide.sourceMode || !session.isReady() || !backgroundColor) return
    editor.operations.supersedeBackground()
    replaceBackground(slide, { backgroundColor })
    showBackground(editor)
  })

  return {
    syncColors(slide) {
      const { background } = solidSlideTone(slide)
      if (custom.value !== background) custom.value = background
      const isPlain = !slide.backgroundImage && !readSlideBackgroundColor(slide.backgroundColor)
      for (const tile of colorButtons) tile.ariaPressed = String(isPlain && tile.dataset.theme === slide.theme)
    },
  }
}
