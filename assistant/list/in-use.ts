// What belongs to this service, and what a former one has left behind: which list stands after a start, and which picture
// on the screens is nothing to it. Both are remembered in one record.

import { samePage } from '../../common/deck-records.ts'
import { defaultFlowKey, documentQueuePrefix, inUseKey } from '../../common/flow-records.ts'
import { type Frame, type LiveState, uncovered } from '../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { keepDay, lengthenDay, serviceDay } from '../../common/service-day.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { isRecord, type Unchecked } from '../../common/unchecked.ts'
import { given } from '../given.ts'
import { type InUse, state } from '../state.ts'

/** A flow is prepared for the next service, and last week's is over. */
const preparedDays = 6

/** The browser keeps it as long as the console's window is open. */
const startedKey = 'hanxing-assistant-started-v1'
export const isReload = sessionStorage.getItem(startedKey) !== null
sessionStorage.setItem(startedKey, 'yes')
// Before anybody asks for the day.
keepDay(readLocal<Partial<InUse>>(inUseKey, {}).longDay)

function save(): void {
  try {
    localState.setItem(inUseKey, JSON.stringify(state.inUse))
  } catch {
    // The service goes on; the next start may open another list.
  }
}

function remember(fields: Partial<InUse>): void {
  const next = { ...state.inUse, ...fields }
  if (JSON.stringify(next) === JSON.stringify(state.inUse)) return
  state.inUse = next
  save()
}

const isFlow = ({ id }: InUse['lists'][number]) => !id.startsWith(documentQueuePrefix)

/** What is on the screens now is nothing to the list any more, also when it comes back. */
export function leavePicture(): void {
  remember({ left: uncovered(given.screens.sent())?.frameId })
}

/** The service is over: by hand, with its day, or before this start. */
export function noteEnd(): void {
  leavePicture()
  const longDay = lengthenDay(false)
  const today = serviceDay()
  remember({ lists: state.inUse.lists.filter(list => isFlow(list) && today - list.day <= preparedDays), longDay })
}

/** What this service has on the screens, also under black. */
export function ownPicture(): LiveState | undefined {
  const picture = uncovered(given.screens.live())
  return picture?.frameId === state.inUse.left ? undefined : picture
}

/** The former frame is back, as another one. */
export function noteAgain(former: Frame & { frameId?: string }, again: LiveState | undefined): void {
  const { left } = state.inUse
  if (left !== undefined && uncovered(former)?.frameId === left) remember({ left: uncovered(again)?.frameId })
}

/** The page is sent by hand: it is no longer the former service's, even if that one has left the same. */
export function takeUp(page: PresentationFrame): void {
  const picture = uncovered(given.screens.sent())
  if (picture?.kind === 'presentation' && samePage(picture, page)) remember({ left: undefined })
}

const isSound = ({ open = '', lists }: Unchecked<InUse>) =>
  typeof open === 'string' && Array.isArray(lists) && lists.every(list => isRecord(list) && typeof list.id === 'string')

/**
 * The keys of the lists that may stand now, the first one that is still there. Asked before the screens answer: what
 * they still show may be of yesterday.
 */
export function listsAtStart(): string[] {
  const { flow, day = 0, ...stored } = readLocal<Partial<InUse> & { flow?: string; day?: number }>(inUseKey, {})
  // Earlier versions of the program have remembered one flow alone.
  state.inUse = { lists: flow ? [{ id: flow, day }] : [], ...stored }
  // A damaged record must keep no list from being read.
  if (!isSound(state.inUse)) state.inUse = { lists: [] }
  if (given.screens.live() === undefined) {
    noteEnd()
    // A reload leaves everything as it was, and so does a new start in the middle of a service.
    if (!isReload) remember({ open: undefined, asFlow: undefined })
  }
  const { open, lists } = state.inUse
  return [open, ...lists.filter(isFlow).map(({ id }) => id), defaultFlowKey].filter(id => id !== undefined)
}

export function noteOpen(open: string): void {
  remember({ open, asFlow: state.usingSavedFlow })
}

/** The list was changed or chosen. */
export function noteUse(id: string): void {
  remember({ lists: [{ id, day: serviceDay() }, ...state.inUse.lists.filter(list => list.id !== id)] })
}

/** The list was played. A service that goes on over the end of its day stays on it. */
export function noteStep(id: string): void {
  noteUse(id)
  remember({ longDay: lengthenDay(true) })
}

/** It has taken the place of a deleted flow: nobody has chosen it. */
export function noteSubstitute(id: string): void {
  const { lists } = state.inUse
  if (!lists.some(list => list.id === id)) remember({ lists: [...lists, { id, day: serviceDay() }] })
}

/** This service has played from the list, and from no other one since. */
export const isPlayedLast = (id: string): boolean =>
  state.lastRunFlow === id && state.inUse.lists.some(list => list.id === id)

/** A saved flow is the list, or one without a name that is in use like one: only the operator replaces it. */
export function usesFlow(): boolean {
  const { usingSavedFlow, inUse, owner, items, removed } = state
  const isInUse = inUse.lists.some(list => list.id === owner.id && isFlow(list))
  return usingSavedFlow || (isInUse && (items.length > 0 || removed?.owner === owner.id))
}
