// Finds pages of older versions in the list, and brings them up to date.

import { type Assistant, later } from './assistant.ts'
import type { FlowUpdateOperations } from './operations.ts'

export function createFlowUpdates(_assistant: Assistant): FlowUpdateOperations {
  return { hasFlowUpdate: later, checkSavedFlowDocuments: later, showFlowUpdates: later }
}
