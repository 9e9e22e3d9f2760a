// What the screens show. It changes with the answers of the output windows, not with what was sent.

import { frameReceiptCount } from './receipts.ts'
import { outputState } from './state.ts'

/** After each answer of a window, and each time that one has come or gone. */
export function updateShown(): void {
  const { live, desktopState, projectorReceipts } = outputState
  const hasWindow = desktopState.visible.some(({ receiptId }) => projectorReceipts.has(receiptId))
  if (frameReceiptCount(live?.frameId)) outputState.shown = live
  else if (!live || !hasWindow) outputState.shown = undefined
}
