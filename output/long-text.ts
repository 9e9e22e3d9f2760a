// A text that is higher than the screens: whether it goes on below them, and the way there.

import { saveStageScroll } from '../stage/stage.ts'
import { changeLive, storedLive } from './live-store.ts'
import { outputState } from './state.ts'

/** Of a screen's height: the last lines are seen again at its top. */
const stepShare = 0.72
/** Places are rounded to whole pixels. */
const leastRest = 0.01

/** What can be scrolled over viewport height, on the screen with most of it: led by another, it would skip lines. */
function scrollRange(): number {
  const { shown, desktopState, projectorReceipts } = outputState
  const heights = desktopState.visible.map(({ receiptId }) => {
    const receipt = projectorReceipts.get(receiptId)
    return receipt && receipt.frameId === shown?.frameId ? receipt.textHeight : 1
  })
  return Math.max(1, ...heights) - 1
}

export const isTextLong = (): boolean => scrollRange() > leastRest
export const goesOnBelow = (): boolean => (1 - (outputState.shown?.scroll ?? 0)) * scrollRange() > leastRest

/** All screens follow the share that is scrolled. */
export function showTextBelow(): void {
  const { shown } = outputState
  if (!shown || !goesOnBelow()) return
  const { scroll = 0 } = storedLive() ?? shown
  const scrolled = saveStageScroll(shown.frameId, Math.min(1, scroll + stepShare / scrollRange()))
  if (scrolled) changeLive(scrolled)
}
