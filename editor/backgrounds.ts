// The background of a page: a colour, a picture, a film, and the shading over it; for one page or for many.

import { type BackgroundOperations, type Editor, later } from './types.ts'

export function createBackgrounds({ session }: Editor): BackgroundOperations {
  return {
    syncBackground: later,
    showBackgroundTab: later,
    backgroundTabFor: () => 'solid',
    resetBackgroundPanel: later,
    supersedeBackground: later,
    loadMotionList: later,
    forgetBatches() {
      session.styleUndo = []
      session.backgroundBatchUndo = []
    },
    backgroundPreviewSource: later,
  }
}
