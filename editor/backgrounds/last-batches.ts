// What the last batch of backgrounds and the last one of styles have changed, while they can be taken back.

import { $, writeHidden } from '../../common/ui-actions.ts'
import type { BackgroundChange, StyleChange } from '../types.ts'

interface LastBatches {
  backgrounds: readonly BackgroundChange[]
  styles: readonly StyleChange[]
}

export const lastBatches: LastBatches = { backgrounds: [], styles: [] }

export function syncBatchUndo(): void {
  writeHidden($('#slide-background-batch-undo'), !lastBatches.backgrounds.length)
  writeHidden($('#slide-style-undo'), !lastBatches.styles.length)
}

/** The pages have been replaced, or another document is open: nothing of them can be taken back. */
export function forgetBatches(): void {
  lastBatches.backgrounds = lastBatches.styles = []
  syncBatchUndo()
  // What they offer to take back is gone.
  for (const kind of ['background-batch', 'style']) $(`#slide-${kind}-status`).textContent = ''
}
