// The ways out of the room of the saved flows.

import { drawNow } from '../../common/signals.ts'
import { focusFirst } from '../../common/ui-actions.ts'
import { closeDialog } from '../dialog.ts'
import { chooseFlow, type FlowCreation } from '../list/flows.ts'
import { leaveFlows } from '../list/managing.ts'
import { state } from '../state.ts'

/** Where the focus goes when the opener can't take it. */
const waysBack = ['#assistant-flows', '#workbench-toggle', '#console-view-workbench']

export function closeFlowWorkspace(restoreFocus = true): void {
  const { managing } = state
  leaveFlows()
  if (!managing) return
  drawNow()
  if (restoreFocus) focusFirst(managing.opener, ...waysBack.map(way => document.querySelector(way)))
}

/** Answers whether the flow is the list now. */
export async function openFlow(id: string, creation?: FlowCreation): Promise<boolean> {
  if (!(await chooseFlow(id, creation))) return false
  closeDialog()
  closeFlowWorkspace()
  return true
}
