// The way back from what was shown for a moment.

import { type Assistant, later } from './assistant.ts'
import type { ReturnOperations } from './operations.ts'

export function createReturn(_assistant: Assistant): ReturnOperations {
  return { goBack: later, returnLabel: later, returnsToMedia: later }
}
