// The one dialog of the assistant.

import { type Assistant, later } from './assistant.ts'
import type { DialogOperations } from './operations.ts'

export function createDialog(_assistant: Assistant): DialogOperations {
  return { openDialog: later }
}
