// Brings the section in line with the state.

import { type Assistant, later } from './assistant.ts'
import type { RefreshOperations } from './operations.ts'

export function createRefresh(_assistant: Assistant): RefreshOperations {
  return { render: later, renderNow: later }
}
