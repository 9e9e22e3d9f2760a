// The box that names a step which didn't reach every screen.

import { type Assistant, later } from './assistant.ts'
import type { RecoveryOperations } from './operations.ts'

export function createRecovery(_assistant: Assistant): RecoveryOperations {
  return { outputRecovery: later }
}
