// Creates the parts of the assistant and ties them together.

import { createAdding } from './adding.ts'
import { type Assistant, createBusy } from './assistant.ts'
import { createBackgroundAudio } from './background-audio.ts'
import { createDialog } from './dialog.ts'
import { createDocumentPicker } from './document-picker.ts'
import { createDocuments } from './documents.ts'
import { createFlowManager } from './flow-manager.ts'
import { createFlowUpdates } from './flow-updates.ts'
import { createFlows } from './flows.ts'
import { createFollower } from './follow.ts'
import { createLibrary } from './library.ts'
import { createLookup } from './lookup.ts'
import type { Operations } from './operations.ts'
import type { AssistantOptions } from './options.ts'
import { createPanel } from './panel.ts'
import { createPreview } from './preview.ts'
import { createReadiness } from './readiness.ts'
import { createRecovery } from './recovery-box.ts'
import { createRefresh } from './refresh.ts'
import { createReturn } from './return.ts'
import { createRows } from './rows.ts'
import { createRunner } from './runner.ts'
import { createShortcuts } from './shortcuts.ts'
import { createState } from './state.ts'
import { createStore } from './store.ts'
import { createUndo } from './undo.ts'
import { createViews } from './views.ts'

/** The parts know each other only through the assistant's operations, which stand when all are created. */
export function createParts(options: AssistantOptions): Assistant {
  // `operations` starts empty and is handed to the creators like this. They may keep the
  // reference, but must not call an operation, or take one out of it, while they are being
  // created: it would still be undefined. `createPanel`, for example, uses them only inside its
  // listeners and returned methods.
  const assistant: Assistant = { options, state: createState(), operations: {} as Operations }
  // The creators run from top to bottom. If two of them returned the same name, the later one
  // would silently replace the earlier, so each name should come from one creator only.
  const operations: Operations = {
    ...createBusy(assistant),
    ...createStore(assistant),
    ...createFlows(assistant),
    ...createAdding(assistant),
    ...createShortcuts(assistant),
    ...createDocuments(assistant),
    ...createFlowUpdates(assistant),
    ...createRunner(assistant),
    ...createFollower(assistant),
    ...createReturn(assistant),
    ...createUndo(assistant),
    ...createRecovery(assistant),
    ...createPanel(assistant),
    ...createViews(assistant),
    ...createPreview(assistant),
    ...createRefresh(assistant),
    ...createBackgroundAudio(assistant),
    ...createLookup(assistant),
    ...createDialog(),
    ...createRows(assistant),
    ...createLibrary(assistant),
    ...createReadiness(assistant),
    ...createFlowManager(assistant),
    ...createDocumentPicker(assistant),
  }
  // Fills the very object that the creators already hold. Assigning a new object to
  // `assistant.operations` instead would leave those that took `operations` out of the assistant,
  // as `createPanel` does, with the empty one.
  Object.assign(assistant.operations, operations)
  return assistant
}
