// Checks before a service whether everything can be played.

import { type Assistant, later } from './assistant.ts'
import type { ReadinessOperations } from './operations.ts'

export function createReadiness(_assistant: Assistant): ReadinessOperations {
  return { scheduleReadiness: later, showReadiness: later }
}
