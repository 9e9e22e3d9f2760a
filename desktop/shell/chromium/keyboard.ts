// The browser gives the keyboard to each window that it opens, restores or makes full screen. The operator types in the
// first one, so that gets it back, or else the picture that covers it: Escape puts that away.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Dialogs } from './dialogs.ts'
import type { Screens } from './screens.ts'
import type { ChromiumWindow } from './window.ts'

/** Cinnamon passes over the first request now and then. */
const secondRequestMs = 200

export interface KeyboardOptions {
  windows: ReadonlySet<ChromiumWindow>
  screens: Screens
  dialogs: Dialogs
}

/** To be called when the browser has changed a window's place or state. */
export function createKeyboard({ windows, screens, dialogs }: KeyboardOptions): (changed: ChromiumWindow) => void {
  const displayOf = (window: ChromiumWindow) => screens.getDisplayMatching(window.getBounds()).id
  const isSeen = (window: ChromiumWindow) => window.isVisible() && !window.isMinimized()

  /** With the keyboard the first one would come before the picture that covers it. */
  function inFrontOf(first: ChromiumWindow): ChromiumWindow | undefined {
    const others = [...windows].filter(window => window !== first && isSeen(window) && window.isFullScreen())
    return others.find(window => displayOf(window) === displayOf(first))
  }

  /** The picture that stood over the console before: the operator may have brought the console in front of it since. */
  let lastCover: ChromiumWindow | undefined

  async function handBack(changed?: ChromiumWindow): Promise<void> {
    const [first] = windows
    // Of one that is put away the desktop itself hands the keyboard on, perhaps to another program.
    if (!first || changed === first || changed?.isMinimized()) return
    for (const pauseMs of [0, secondRequestMs]) {
      await sleep(pauseMs)
      // One that is open would disappear behind the window.
      await dialogs.closed()
      if (!isSeen(first)) continue
      const cover = inFrontOf(first)
      if (!cover) {
        if (changed) first.focus()
      } else if (changed ? cover === changed : cover !== lastCover) {
        cover.focus()
      }
    }
    lastCover = inFrontOf(first)
  }

  // Mirrored displays may bring the console beneath a picture that stays where it is, also when they are mirrored again.
  screens.on('display-removed', () => handBack())
  screens.on('display-added', () => {
    lastCover = undefined
  })
  return handBack
}
