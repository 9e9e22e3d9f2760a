// Steps through the list, which scrolls along with them.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { oncePerDoubleClick } from '../../common/ui-actions.ts'
import { controlsBusy, controlsFree, ownerId, reportShown } from '../busy.ts'
import { given } from '../given.ts'
import { documentPage } from '../list/cues.ts'
import { isPlayed } from '../list/documents.ts'
import { flowTarget, matches, showsContent } from '../list/position.ts'
import type { Playable } from '../options.ts'
import { start } from '../play/runner.ts'
import { type Direction, type OutputRetry, state } from '../state.ts'
import { revealFlowItem } from './panel.ts'

export async function playAndReveal(cue: Playable, attempt?: OutputRetry): Promise<void> {
  const owner = ownerId()
  if ((await start(cue, attempt)) && cue.id !== undefined && owner === ownerId()) revealFlowItem(cue.id)
}

export async function moveFlow(direction: Direction): Promise<void> {
  if (state.retryOutput?.queued) return
  // The key rests like the buttons, also where music comes next, which needs no screen.
  const lost = given.lostScreens()
  if (lost) {
    reportShown(lost)
    return
  }
  const target = flowTarget(direction)
  if (target) await playAndReveal(target)
}

/** The list's own buttons for its steps are in sight. */
export const showsSteps = (): boolean => state.tab === 'queue' && state.items.length > 0

/** A step of the operator. */
export function pressStep(direction: Direction): void {
  if (!controlsBusy()) void moveFlow(direction)
}

export const clickPrevious = oncePerDoubleClick(() => pressStep(-1))
export const clickNext = oncePerDoubleClick(() => pressStep(1))

const currentCue = () => state.items.find(({ id }) => id === state.lastPlayed)

/** The speaker can't see a disabled button: a press waits for the page on its way, and replaces nothing else. */
async function stepWhenFree(direction: Direction): Promise<void> {
  const owner = ownerId()
  await controlsFree()
  const current = currentCue()
  if (owner !== ownerId() || !showsContent() || !current) return
  if (documentPage(current) && matches(current)) await moveFlow(direction)
}

/** True when the list takes the step. */
export function advanceDocument(
  page: PresentationFrame,
  direction: Direction,
  { fromOutput = false }: { fromOutput?: boolean } = {},
): boolean {
  const current = currentCue()
  if (state.isLegacy || !isPlayed(page) || !showsContent() || !current) return false
  // The page that the list is sending becomes its current one.
  if (fromOutput && !state.playing && !(documentPage(current) && matches(current, page))) return false
  if (fromOutput) void stepWhenFree(direction)
  else pressStep(direction)
  return true
}
