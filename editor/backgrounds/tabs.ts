// Where a background comes from: a colour, a picture or a film. One of the three shows.

import { $ } from '../../common/ui-actions.ts'
import type { BackgroundTab, Editor } from '../types.ts'
import { hasMotionLibrary } from './motion.ts'

export interface BackgroundTabs {
  showBackgroundTab(tab: BackgroundTab): void
}

export function createBackgroundTabs({ session }: Editor, chosen: (tab: BackgroundTab) => void): BackgroundTabs {
  const list = $('#slide-background-tabs')
  const tabs: Readonly<Record<BackgroundTab, HTMLElement>> = {
    solid: $('#slide-background-solid-tab'),
    image: $('#slide-background-image-tab'),
    motion: $('#slide-background-motion-tab'),
  }
  tabs.motion.hidden = !hasMotionLibrary()
  const shown = Object.values(tabs).filter(({ hidden }) => !hidden)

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
      chosen(name)
    })
  }

  list.addEventListener('keydown', event => {
    const from = shown.indexOf(event.target as HTMLElement)
    if (from < 0 || event.isComposing || !session.isReady()) return
    const forward = getComputedStyle(list).direction === 'rtl' ? -1 : 1
    const targets = new Map([
      ['ArrowRight', from + forward],
      ['ArrowLeft', from - forward],
      ['Home', 0],
      ['End', -1],
    ])
    const target = targets.get(event.key)
    if (target === undefined) return
    event.preventDefault()
    const next = shown.at(target % shown.length)!
    next.click()
    next.focus({ preventScroll: true })
  })

  return { showBackgroundTab }
}
