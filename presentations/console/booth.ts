// The slide booth: the pages of one document, the chosen one large, and the button that sends it to the screens.

import type { Area, Booth } from './area.ts'

export function createBooth(_area: Area): Booth {
  return {
    async open() {},
    close() {},
    isOpen: () => false,
    pick() {},
    updateControls() {},
    followLiveProgress() {},
    pageHasMedia: () => undefined,
    scene: () => undefined,
    resetScene() {},
  }
}
