// The assistant's buttons in the slide booth.

import { type Assistant, later } from './assistant.ts'
import type { BoothOperations } from './operations.ts'

export function createBoothButtons(_assistant: Assistant): BoothOperations {
  return { updateBoothFlowButton: later }
}
