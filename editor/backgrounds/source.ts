// What a page shows behind its text: one colour, picture or film at a time.

import { followed } from '../../common/signals.ts'
import { clearSlideBackgroundAsset } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { syncTextFormat } from '../page-text/format-state.ts'
import type { PageBackground } from '../types.ts'

export type BackgroundSource = Omit<PageBackground, 'theme' | 'backgroundGradient'>

/** Theme and shading stay: they show again when nothing else covers them, or with the next picture. */
export function replaceBackground(slide: Slide, source: BackgroundSource = {}): void {
  clearSlideBackgroundAsset(slide)
  delete slide.backgroundColor
  Object.assign(slide, source)
}

/** Each background that the current page has got: its panel follows. */
export const background = followed({ shown: {} })

/** After every change of the current page's background. Text being written on the canvas goes on. */
export function showBackground(): void {
  background.shown = {}
  syncTextFormat()
  refreshPreview()
}
