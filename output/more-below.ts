// A text that goes on below the edge of the screens, and the way on: the screens know it, whatever the console previews.

import { screenWithMost } from './receipts.ts'
import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

const screenWithMore = () => screenWithMost(outputState.shown?.frameId)

export const hasMoreBelow = (): boolean => screenWithMore() !== undefined

/** The other screens follow the one that scrolls. */
export function showMoreBelow(): void {
  const windowId = screenWithMore()
  if (windowId !== undefined) surroundings.post({ type: 'turn', windowId })
}
