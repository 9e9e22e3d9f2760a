// The position in the list: where the service stands, what the screens show of it, and where the next step leads.

import { type Cue, lastRunKey, readListRecord, withCursor } from '../../common/flow-records.ts'
import { type Frame, uncovered } from '../../common/frames/live-state.ts'
import { interfaceErrorMessage } from '../../common/i18n.ts'
import { serviceDay } from '../../common/service-day.ts'
import { change } from '../../common/signals.ts'
import { pageKeys } from '../../presentations/pages.ts'
import { controlsBusy, feedback, guarded, ownerId } from '../busy.ts'
import { given } from '../given.ts'
import { type Direction, state } from '../state.ts'
import { isBackground } from './cues.ts'
import { leavePicture, noteEnd, noteStep, ownPicture } from './in-use.ts'
import { writeInTurn } from './store.ts'
import { matchesFrame, pickLive, type Reference, targetFrom } from './targets.ts'

/** Stores the position. It has moved already, also when it can't be stored: else the next step would be this one. */
async function storeCursor(cursor: string | undefined, id: string): Promise<void> {
  await writeInTurn(async access => {
    const stored = await access.get('preferences', id, { files: false })
    if (stored === undefined) return
    access.put('preferences', id, withCursor(readListRecord(stored), cursor))
    if (cursor !== undefined) access.put('preferences', lastRunKey, { id })
  })
}

/** Moves the position of the list, then stores it. A failure is told, and answers false. */
export async function saveCursor({ id: cursor, kind }: Pick<Cue, 'id' | 'kind'>, id: string): Promise<boolean> {
  noteStep(id)
  if (id === state.owner.id) {
    change(state, { lastPlayed: cursor, playedCueIds: { ...state.playedCueIds, [kind]: cursor } })
  }
  try {
    await storeCursor(cursor, id)
    state.lastRunFlow = id
    return true
  } catch (error) {
    feedback(interfaceErrorMessage(error))
    return false
  }
}

/** The next step begins the list anew. What nobody sees of it by then moves it no more when it comes back. */
export async function forgetPosition(): Promise<void> {
  if (state.lastPlayed === undefined) return
  const isLeft = !given.screens.shown() && state.items.some(isOnScreens)
  change(state, { lastPlayed: undefined, playedCueIds: {} })
  if (isLeft) leavePicture()
  await guarded(() => storeCursor(undefined, ownerId()))
}

/** The service is at it, unless another frame is given. */
export const matches = (cue: Cue, frame: Frame | undefined = given.screens.live()): boolean =>
  matchesFrame(cue, frame, pageKeys(), given.audio.state())

function isOnScreens(cue: Cue): boolean {
  const picture = ownPicture()
  return picture !== undefined && cue.kind !== 'audio' && !isBackground(cue) && matches(cue, picture)
}

/** The list stands at the one of these that the screens show. It stays where it is while that fits as well. */
export async function standAtShown(cues: readonly Cue[]): Promise<void> {
  const position = state.items.findIndex(({ id }) => id === state.lastPlayed)
  // A sound leaves the picture before it on the screens.
  const current = state.items.slice(0, position + 1).findLast(cue => !isBackground(cue))
  if (current && isOnScreens(current)) return
  const shown = cues.filter(isOnScreens)
  // What stands twice was sent because it is due.
  const next = targetFrom(state, 1)?.id
  const cue = shown.find(({ id }) => id === next) ?? pickLive(shown, state.playedCueIds)[0]
  if (cue) await saveCursor(cue, ownerId())
}

/** The cues of the list that are on the screens or sound in the console, one of each kind. */
export function liveCues(): Set<string> {
  const frame = given.screens.shown()
  const audio = given.audio.state()
  const keys = pageKeys()
  const matching = state.items.filter(cue => matchesFrame(cue, frame, keys, audio))
  return new Set(pickLive(matching, state.playedCueIds).map(({ id }) => id))
}

/**
 * What the next or the last step would play. The list goes on from what is interrupted, not from what interrupts it,
 * and from the line that was sent last, also after the windows have been away.
 */
export const flowTarget = (direction: Direction): Cue | undefined => targetFrom(state, direction, reference())

const reference = (): Reference => ({
  shown: uncovered(state.returnState?.original ?? given.screens.sent()),
  lastPage: given.lastPage(),
  pageKeys: pageKeys(),
})

/** A list that stands at its end begins anew, unless people still see that. */
export async function leaveEnd(): Promise<void> {
  const last = state.items.find(({ id }) => id === state.lastPlayed)
  const shown = uncovered(given.screens.shown())
  const isSeen = last !== undefined && shown !== undefined && matches(last, shown)
  if (!isSeen && !flowTarget(1)) await forgetPosition()
}

let day = serviceDay()

/** A console that was left open over night goes on as after a new start. */
export function followDay(): void {
  if (serviceDay() === day || controlsBusy()) return
  day = serviceDay()
  noteEnd()
  change(state, { lastPlayed: undefined, playedCueIds: {}, isOpenedByBooth: true })
}

/** Another list would take something from people, also while the screens are black or away. */
export function holdsScreens(): boolean {
  const frame = given.sessionActive() ? ownPicture() : undefined
  return frame !== undefined && frame.kind !== 'black'
}

/** People see something. */
export function showsContent(): boolean {
  const frame = given.screens.shown()
  return frame !== undefined && frame.kind !== 'black'
}
