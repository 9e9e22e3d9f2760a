// The pinned items.

import { type Assistant, later } from './assistant.ts'
import type { ShortcutOperations } from './operations.ts'

export function createShortcuts(_assistant: Assistant): ShortcutOperations {
  return { writeShortcuts: later, addShortcut: later, removeShortcut: later, moveShortcut: later }
}
