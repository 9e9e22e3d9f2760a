// The captions for the live stream: what a display of the role `broadcast` shows.

import { contrastingTextColor } from '../../common/ui-actions.ts'
import { outputCopy } from '../../stage/stage.ts'
import { broadcastBackground, broadcastBackgroundKey, followSetting, read } from './settings.ts'
import { createParts, createRender, type RoleRender, refreshMs } from './text-display.ts'

export function createCaptionsDisplay(stage: HTMLElement): RoleRender {
  const parts = createParts('broadcast')
  const { section } = parts
  const paint = (setting: unknown) => {
    const color = broadcastBackground(setting)
    // The four surfaces lie over one another, so a single opaque one would spoil a transparent
    // background.
    for (const surface of [document.documentElement, document.body, stage, section]) surface.style.background = color
    const isTransparent = color === 'transparent'
    section.toggleAttribute('data-transparent', isTransparent)
    // With no known colour behind the words there is nothing to contrast with, so the inline
    // colour is cleared and the stylesheet decides.
    section.style.color = isTransparent ? '' : contrastingTextColor(color)
  }
  const paintStored = () => paint(read(broadcastBackgroundKey, {}))
  paintStored()
  // Picks up a stored change that no message announced. Nothing stops this timer, so the display
  // is meant to last as long as its page.
  setInterval(paintStored, refreshMs)
  followSetting(broadcastBackgroundKey, paint)

  return createRender(stage, parts, live => outputCopy(live, 'broadcast'))
}
