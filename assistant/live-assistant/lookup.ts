// Finds passages while a service runs.

import { type Assistant, later } from './assistant.ts'
import type { LookupOperations } from './operations.ts'

export function createLookup(_assistant: Assistant): LookupOperations {
  return { openScripture: later, enterLookup: later, leaveLookup: later }
}
