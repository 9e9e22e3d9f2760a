// A text that is longer than the screens, and the way through it: the screens know it, whatever the console previews.

import type { LiveState } from '../common/frames/live-state.ts'
import { storedLive } from './live-store.ts'
import { screenWithMost } from './receipts.ts'
import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

type Direction = 1 | -1

const leadingScreen = (direction: Direction) => screenWithMost(outputState.shown?.frameId, direction)

export const hasMoreText = (direction: Direction): boolean => leadingScreen(direction) !== undefined

/** The other screens follow the one that scrolls. */
export function turnScreens(direction: Direction): void {
  const windowId = leadingScreen(direction)
  if (windowId !== undefined) surroundings.post({ type: 'turn', windowId, direction })
}

/** Where a turn would lead. Just after the last one nobody knows it yet: then the text comes back as it was. */
function placeAfter({ frameId, scroll = 0 }: LiveState, direction: Direction): number | undefined {
  const windowId = screenWithMost(frameId, direction)
  if (windowId === undefined) return undefined
  const { nextPlace, previousPlace } = outputState.projectorReceipts.get(windowId)!
  return (direction > 0 ? nextPlace : previousPlace) ?? scroll
}

/** A copy of the text on the screens that tells where they have come to, so that it can go on after something else. */
export function withPlace(live: LiveState): LiveState {
  // The output pages scroll the stored frame, not the console's copy.
  const stored = storedLive()
  const frame = { ...live, scroll: (stored?.frameId === live.frameId ? stored.scroll : undefined) ?? live.scroll }
  return { ...frame, turns: { 1: placeAfter(frame, 1), [-1]: placeAfter(frame, -1) } }
}

/** Something else takes its place, to which the way back may not lead. */
export function rememberPlace(live: LiveState | undefined): void {
  if (!live || live.assistantInterruption !== undefined) return
  const isLong = ([1, -1] as const).some(direction => screenWithMost(live.frameId, direction) !== undefined)
  if (isLong) outputState.leftText = withPlace(live)
}
