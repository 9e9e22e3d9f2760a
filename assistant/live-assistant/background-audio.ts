// The sound that plays in the console: its button in the top bar and its panel.

import { type Assistant, later } from './assistant.ts'
import type { AudioOperations } from './operations.ts'

export function createBackgroundAudio(_assistant: Assistant): AudioOperations {
  return { renderAudio: later }
}
