// Where a background comes from: a colour, a picture or a film. One of the three shows.

import { $, moveAlong } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import type { BackgroundTab } from '../types.ts'
import { hasMotionLibrary, loadMotionList } from './motion.ts'

const findTabs = (): Record<BackgroundTab, HTMLElement> => ({
  solid: $('#slide-background-solid-tab'),
  image: $('#slide-background-image-tab'),
  motion: $('#slide-background-motion-tab'),
})

/**
 * A film counts only where there is a motion library. Without one, a slide with film and picture
 * opens on 'image', and one with a film alone on 'solid'.
 */
export function backgroundTabFor({ backgroundVideo, backgroundImage }: Slide): BackgroundTab {
  if (backgroundVideo && hasMotionLibrary()) return 'motion'
  return backgroundImage ? 'image' : 'solid'
}

export function showBackgroundTab(name: BackgroundTab): void {
  const tabs = findTabs()
  for (const tab of Object.values(tabs)) {
    const isChosen = tab === tabs[name]
    tab.ariaSelected = String(isChosen)
    // Only the chosen tab can be reached with the Tab key, so the row is a single stop.
    tab.tabIndex = isChosen ? 0 : -1
    // Each tab names its panel in aria-controls, so tab and panel are shown or hidden together.
    $(`#${tab.getAttribute('aria-controls')}`).hidden = !isChosen
  }
}

export function setupBackgroundTabs(): void {
  const tabs = findTabs()
  tabs.motion.hidden = !hasMotionLibrary()

  for (const [name, tab] of Object.entries(tabs) as [BackgroundTab, HTMLElement][]) {
    tab.addEventListener('click', () => {
      // Until the session is ready a click changes neither tab nor panel.
      if (!session.isReady()) return
      showBackgroundTab(name)
      loadMotionList()
    })
  }
  moveAlong($('#slide-background-tabs'))
}
