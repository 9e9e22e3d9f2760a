// The assistant's section in the workbench: its controls and its status line.

import { type Assistant, later } from './assistant.ts'
import type { PanelOperations } from './operations.ts'

export function createPanel(_assistant: Assistant): PanelOperations {
  return { feedback: later, revealFlowItem: later, selectedCue: later }
}
