// Chooses the document that the list is to play.

import { type Assistant, later } from './assistant.ts'
import type { PickerOperations } from './operations.ts'

export function createDocumentPicker(_assistant: Assistant): PickerOperations {
  return { showDocumentSources: later }
}
