// The rows of the assistant's lists.

import { type Assistant, later } from './assistant.ts'
import type { RowOperations } from './operations.ts'

/**
 * Gives back the set of row operations, with every one of them bound to the same imported `later`.
 */
export function createRows(_assistant: Assistant): RowOperations {
  return {
    row: later,
    deckRow: later,
    deckExpanded: later,
    setDeckExpanded: later,
    scriptureRow: later,
    shortcutRow: later,
    showClearShortcuts: later,
  }
}
