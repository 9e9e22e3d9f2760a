// Which list stands after a start: what is in use is remembered in one record.

import { defaultFlowKey, documentQueuePrefix, inUseKey } from '../../common/flow-records.ts'
import { serviceDay } from '../../common/service-day.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { given } from '../given.ts'
import { type InUse, state } from '../state.ts'

/** A flow is prepared for the next service, and last week's is over. */
const preparedDays = 6

/** The browser keeps it as long as the console's window is open. */
const startedKey = 'hanxing-assistant-started-v1'
export const isReload = sessionStorage.getItem(startedKey) !== null
sessionStorage.setItem(startedKey, 'yes')

function save(): void {
  try {
    localState.setItem(inUseKey, JSON.stringify(state.inUse))
  } catch {
    // The service goes on; the next start may open another list.
  }
}

function remember(fields: InUse): void {
  const next = { ...state.inUse, ...fields }
  if (JSON.stringify(next) === JSON.stringify(state.inUse)) return
  state.inUse = next
  save()
}

/** The keys of the lists that may stand now, the first one that is still there. */
export function listsAtStart(): string[] {
  const { flow, day = 0, asFlow, ...last } = readLocal<InUse>(inUseKey, {})
  const isPrepared = serviceDay() - day <= preparedDays
  // A reload, or a new start in the middle of a service, leaves everything as it was.
  const goesOn = isReload || given.screens.live() !== undefined
  state.inUse = { ...last, ...(isPrepared && { flow, day }), ...(goesOn && { asFlow }) }
  return [goesOn ? last.open : undefined, state.inUse.flow, defaultFlowKey].filter(id => id !== undefined)
}

/** The list is open. The frame that was sent last `before` moves no position. */
export function noteOpen(open: string, before: string | undefined): void {
  const sent = given.screens.sent()
  state.observedFrame = sent?.frameId === before ? sent : undefined
  remember({ open, before, asFlow: state.usingSavedFlow })
}

/** A frame was sent again as it was. The one from before the list was opened still moves no position. */
export function noteAgain(former: string | undefined, before: string | undefined): void {
  if (former === state.inUse.before) remember({ before })
}

/** The list was changed, played or chosen. A document is the list only as long as it is open. */
export function noteUse(flow: string): void {
  if (!flow.startsWith(documentQueuePrefix)) remember({ flow, day: serviceDay() })
}

/** A saved flow is the list, or one without a name that is in use like one: only the operator replaces it. */
export function usesFlow(): boolean {
  const { usingSavedFlow, inUse, owner, items, removed } = state
  return usingSavedFlow || (inUse.flow === owner.id && (items.length > 0 || removed?.owner === owner.id))
}
