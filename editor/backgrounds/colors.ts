// Plain backgrounds: the five tones of the themes, and a colour of the operator's own.

import { t } from '../../common/i18n.ts'
import { $, button, element } from '../../common/ui-actions.ts'
import { enhanceTextColor } from '../../common/widgets/kit.ts'
import { readSlideBackgroundColor, solidSlideTone, themes } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { supersedeBackground } from './loading.ts'
import { backgroundSelectionIcon } from './picture-button.ts'
import { replaceBackground, showBackground } from './source.ts'

/** The page's own field for the theme does the rest. */
function selectBuiltInBackground(value: string): void {
  const theme = $<HTMLSelectElement>('#slide-theme')
  if (!session.isReady()) return
  theme.value = value
  // Setting a value from code fires no event, so the field's listeners would miss the choice;
  // bubbling also reaches those on its ancestors.
  theme.dispatchEvent(new Event('input', { bubbles: true }))
}

export function syncColors(slide: Slide): void {
  const custom = $<HTMLInputElement>('#slide-background-custom-color')
  const { background } = solidSlideTone(slide)
  if (custom.value !== background) custom.value = background
  // A picture or a valid colour of the page's own takes precedence over its theme: a green page
  // with the colour #123456 has no tile pressed.
  const isPlain = !slide.backgroundImage && !readSlideBackgroundColor(slide.backgroundColor)
  for (const tile of $('#slide-background-colors').querySelectorAll('button')) {
    tile.ariaPressed = String(isPlain && tile.dataset.theme === slide.theme)
  }
}

export function setupBackgroundColors(): void {
  const custom = $<HTMLInputElement>('#slide-background-custom-color')

  enhanceTextColor(custom, t('自定义颜色'))

  // The tiles mirror the options of the theme field, which must be filled before this runs. Each
  // value also has to be a key of themes, or reading its background throws.
  const colorButtons = [...$<HTMLSelectElement>('#slide-theme').options].map(({ value, label }) => {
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
    // A value that isn't accepted as a colour leaves the page as it is, and so does an imported
    // page or a session that isn't ready.
    if (!slide || slide.sourceMode || !session.isReady() || !backgroundColor) return
    // Called before the new colour is set, in the same order as when a background is removed.
    supersedeBackground()
    replaceBackground(slide, { backgroundColor })
    showBackground()
  })
}
