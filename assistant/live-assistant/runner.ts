// Plays cues, and steps through the list.

import { type Assistant, later } from './assistant.ts'
import type { RunnerOperations } from './operations.ts'

export function createRunner(_assistant: Assistant): RunnerOperations {
  return {
    start: later,
    flowTarget: later,
    moveFlow: later,
    advanceDocument: later,
    saveCursor: later,
    matches: later,
    cuesOnAir: later,
  }
}
