// The views of the section, and the ways between them.

import { type Assistant, later } from './assistant.ts'
import type { ViewOperations } from './operations.ts'

export function createViews(_assistant: Assistant): ViewOperations {
  return { switchTab: later, leaveBrowse: later, setShortcutManagement: later, filterShortcuts: later }
}
