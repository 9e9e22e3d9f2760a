// The saved flows: opens, makes, renames and deletes them.

import { type Assistant, later } from './assistant.ts'
import type { FlowOperations } from './operations.ts'

export function createFlows(_assistant: Assistant): FlowOperations {
  return { chooseFlow: later, renameFlow: later, deleteFlow: later, recoverDocumentFlows: later }
}
