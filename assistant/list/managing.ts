// The room of the saved flows, as the rest asks for it. `flow-manager` shows it.

import { type FlowEntry, flowIndexKey, lastRunKey, readFlowIndex, readLastRun } from '../../common/flow-records.ts'
import { interfaceErrorMessage } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import { feedback } from '../busy.ts'
import { closeDialog } from '../dialog.ts'
import { type FlowForm, state } from '../state.ts'
import { initialize, setFlow } from './store.ts'

/** What was asked for last: to open the room or to leave it. */
let request = {}

export async function readFlows(): Promise<void> {
  const [storedIndex, lastRun] = await Promise.all([
    storage.get('preferences', flowIndexKey),
    storage.get('preferences', lastRunKey),
  ])
  state.lastRunFlow = readLastRun(lastRun)
  const index = readFlowIndex(storedIndex)
  if (!index?.flows.length) return
  state.flows = index.flows
  if (!state.isLegacy || index.flows.some(({ id }) => id === state.owner.id)) return
  const flow = index.flows.find(({ id }) => id === index.activeId) ?? index.flows[0]!
  setFlow(flow, await storage.get('preferences', flow.id, { files: false }))
}

/** Ends when the room is open, with the flow chosen. The focus returns to the opener. */
export async function showFlows(id?: string, opener?: HTMLElement): Promise<void> {
  const own = {}
  request = own
  await initialize()
  // What is known of the flows already shows all the same.
  const failure = await readFlows().then(() => '', interfaceErrorMessage)
  if (request !== own) return
  closeDialog()
  const { managing, managerSelection, owner, carrying } = state
  change(state, {
    managing: { opener: opener ?? managing?.opener, isReturn: managing !== undefined && id === undefined },
    managerForm: undefined,
    managerSelection: id ?? (managing ? managerSelection : owner.id),
  })
  feedback(failure || carrying)
}

export function leaveFlows(): void {
  request = {}
  change(state, { managing: undefined, managerForm: undefined })
}

/** The form for a flow's name, in the open room. A new flow can begin as one of the documents. */
export function editFlowName(
  kind: FlowForm['kind'],
  source?: FlowForm['source'],
  { documents }: Pick<FlowForm, 'documents'> = {},
): void {
  feedback(state.carrying)
  state.managerForm = { kind, source, documents }
}

/** Its details stand in the room: the list that is played from, unless it is none of the saved ones. */
export const selectedFlow = (): FlowEntry | undefined =>
  state.flows.find(({ id }) => id === state.managerSelection) ?? state.flows[0]

/** In the room. What stood there of another one, or a form, is gone. */
export function selectFlow(id = state.managerSelection): void {
  change(state, { managerSelection: id, managerForm: undefined })
}
