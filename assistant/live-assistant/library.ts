// The contents that can be put into a list or pinned.

import { type Assistant, later } from './assistant.ts'
import type { LibraryOperations } from './operations.ts'

export function createLibrary(_assistant: Assistant): LibraryOperations {
  return { openLibrary: later, closeLibrary: later, renderLibrary: later }
}
