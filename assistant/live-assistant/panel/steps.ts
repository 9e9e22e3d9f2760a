// Steps through the list, which scrolls along with them.

import type { PresentationState } from '../../../common/frames/presentation.ts'
import { pressWhenFree } from '../../../common/ui-actions.ts'
import { controlsBusy, feedback, ownerId, whilePlaying } from '../busy.ts'
import { given } from '../given.ts'
import { documentPage } from '../list/cues.ts'
import { isPlayed } from '../list/documents.ts'
import { flowTarget, holdsScreens, matches } from '../list/position.ts'
import type { Playable } from '../options.ts'
import { start } from '../play/runner.ts'
import { type Direction, type OutputRetry, state } from '../state.ts'
import { revealFlowItem } from './panel.ts'

export async function playAndReveal(cue: Playable, attempt?: OutputRetry): Promise<void> {
  const owner = ownerId()
  if ((await start(cue, attempt)) && cue.id !== undefined && owner === ownerId()) revealFlowItem(cue.id)
}

/** The text on the screens goes on. Nothing else may begin before its next words are there. */
export const turnText = (direction: Direction): Promise<void> => whilePlaying(() => given.turnText(direction))

/** A text that goes on comes first: the next item would leave the rest unread. */
export async function moveFlow(direction: Direction): Promise<void> {
  if (state.retryOutput?.queued) return
  const lost = given.lostScreens()
  if (lost) {
    feedback(lost)
    return
  }
  if (given.moreText(direction)) {
    await turnText(direction)
    return
  }
  const target = flowTarget(direction)
  if (target) await playAndReveal(target)
}

/** The list's own buttons for its steps are in sight. */
export const showsSteps = (): boolean => state.tab === 'queue' && state.items.length > 0

/** A step of the operator or the clicker. It waits for the one before it. */
export function pressStep(direction: Direction): void {
  const owner = ownerId()
  pressWhenFree(controlsBusy, () => {
    if (owner === ownerId()) void moveFlow(direction)
  })
}

/** True when the list takes the step. */
export function advanceDocument(
  deck: PresentationState,
  direction: Direction,
  { fromOutput = false }: { fromOutput?: boolean } = {},
): boolean {
  const current = state.items.find(({ id }) => id === state.lastPlayed)
  if (state.isLegacy || !isPlayed(deck) || !holdsScreens() || !current) return false
  // The page that the list is sending becomes its current one.
  if (fromOutput && !state.playing && !(documentPage(current) && matches(current, deck))) return false
  pressStep(direction)
  return true
}
