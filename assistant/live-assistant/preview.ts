// The preview of the chosen entry.

import { type Assistant, later } from './assistant.ts'
import type { PreviewOperations } from './operations.ts'

export function createPreview(_assistant: Assistant): PreviewOperations {
  return { pickItem: later, closeCuePreview: later }
}
