// Where a background comes from: a colour, a picture or a film. One of the three shows.

import { $, moveAlong } from '../../common/ui-actions.ts'
import type { BackgroundTab, Editor } from '../types.ts'
import { hasMotionLibrary } from './motion.ts'

export interface BackgroundTabs {
  showBackgroundTab(tab: BackgroundTab): void
}

export function createBackgroundTabs({ session }: Editor, chosen: () => void): BackgroundTabs {
  const tabs: Readonly<Record<BackgroundTab, HTMLElement>> = {
    solid: $('#slide-background-solid-tab'),
    image: $('#slide-background-image-tab'),
    motion: $('#slide-background-motion-tab'),
  }
  tabs.motion.hidden = !hasMotionLibrary()

  function showBackgroundTab(name: BackgroundTab): void {
    for (const tab of Object.values(tabs)) {
      const isChosen = tab === tabs[name]
      tab.ariaSelected = String(isChosen)
      tab.tabIndex = isChosen ? 0 : -1
      $(`#${tab.getAttribute('aria-controls')}`).hidden = !isChosen
    }
  }

  for (const [name, tab] of Object.entries(tabs) as [BackgroundTab, HTMLElement][]) {
    tab.addEventListener('click', () => {
      if (!session.isReady()) return
      showBackgroundTab(name)
      chosen()
    })
  }
  moveAlong($('#slide-background-tabs'))

  return { showBackgroundTab }
}
