// The selected page survives a restart.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { deliveredMs, localState, readLocal, saveLater } from '../../common/storage.ts'
import { readDeckDetails } from '../pages.ts'
import type { Selection } from './selection.ts'

const activeDeckKey = 'hanxing-presentation-draft'

/** Selects the page of the last run, and keeps every later one. */
export function keepSelection(selection: Selection): void {
  function save(): void {
    const state = selection.current()
    try {
      if (state) localState.setItem(activeDeckKey, JSON.stringify(state))
      else localState.removeItem(activeDeckKey)
    } catch {
      // Not saved: the selection lasts until the page is closed.
    }
  }
  const saved: PresentationFrame | undefined = readDeckDetails(readLocal<unknown>(activeDeckKey, undefined))
  if (saved) selection.select(saved)
  selection.follow(() => saveLater(save, deliveredMs))
}
