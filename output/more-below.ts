// A text that goes on below the edge of the screens, and the way on: the screens know it, whatever the console previews.

import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

function screenWithMore(): string | undefined {
  const { shown, desktopState, projectorReceipts } = outputState
  if (!shown) return undefined
  return desktopState.visible.find(({ receiptId }) => {
    const receipt = projectorReceipts.get(receiptId)
    return receipt?.hasMore === true && receipt.frameId === shown.frameId
  })?.receiptId
}

export const hasMoreBelow = (): boolean => screenWithMore() !== undefined

/** The other screens follow the one that scrolls. */
export function showMoreBelow(): void {
  const windowId = screenWithMore()
  if (windowId !== undefined) surroundings.post({ type: 'turn', windowId })
}
