// The room of the saved flows.

import { type Assistant, later } from './assistant.ts'
import type { ManagerOperations } from './operations.ts'

export function createFlowManager(_assistant: Assistant): ManagerOperations {
  return { showFlows: later, closeFlowWorkspace: later, renderFlowWorkspace: later, editFlowName: later }
}
