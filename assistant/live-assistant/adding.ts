// Puts new cues into the list, and moves whole sections.

import { type Assistant, later } from './assistant.ts'
import type { AddingOperations } from './operations.ts'

export function createAdding(_assistant: Assistant): AddingOperations {
  return { add: later, reorderFlowSection: later }
}
