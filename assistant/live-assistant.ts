// The playback assistant: the cues of a whole service in one list, and what the console asks of it.

import type { Cue, CueContent, CueMarks } from '../common/flow-records.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import { t } from '../common/i18n.ts'
import { type StorageTransaction, storage } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import type { QuickAction, QuickFlow } from '../editor/surroundings.ts'
import { createAdding } from './live-assistant/adding.ts'
import { type Assistant, createBusy } from './live-assistant/assistant.ts'
import { createBackgroundAudio } from './live-assistant/background-audio.ts'
import { createBoothButtons } from './live-assistant/booth.ts'
import { createDialog } from './live-assistant/dialog.ts'
import { createDocumentPicker } from './live-assistant/document-picker.ts'
import { createDocuments } from './live-assistant/documents.ts'
import { createFlowManager } from './live-assistant/flow-manager.ts'
import { createFlowUpdates } from './live-assistant/flow-updates.ts'
import { createFlows } from './live-assistant/flows.ts'
import { createFollower } from './live-assistant/follow.ts'
import { createLibrary } from './live-assistant/library.ts'
import { createLookup } from './live-assistant/lookup.ts'
import type { AddOptions, Direction, Operations } from './live-assistant/operations.ts'
import type { AssistantOptions, HymnCue, ScriptureCue } from './live-assistant/options.ts'
import { createPanel } from './live-assistant/panel.ts'
import { createPreview } from './live-assistant/preview.ts'
import { createReadiness } from './live-assistant/readiness.ts'
import { createRecovery } from './live-assistant/recovery-box.ts'
import { createRefresh } from './live-assistant/refresh.ts'
import { createReturn } from './live-assistant/return.ts'
import { createRows } from './live-assistant/rows.ts'
import { createRunner } from './live-assistant/runner.ts'
import { createShortcuts } from './live-assistant/shortcuts.ts'
import { createState } from './live-assistant/state.ts'
import { createStore } from './live-assistant/store.ts'
import { createUndo } from './live-assistant/undo.ts'
import { createViews } from './live-assistant/views.ts'

export type * from './live-assistant/options.ts'

const syncMs = 500

export interface LiveAssistant {
  /** Ends when the first list is there, or could not be read. Never fails. */
  readonly ready: Promise<void>
  /** The way back from what is shown for a moment. */
  readonly returnPanel: HTMLElement
  /** Where the console shows the film that it plays in the background. */
  readonly audioDock: HTMLElement
  sync(force?: boolean): void
  /** The session on the screens has ended. */
  end(): void
  /** A copy of the list. */
  items(): Cue[]
  add(cue: CueContent & CueMarks, expectedOwner?: string, options?: AddOptions): Promise<Cue | undefined>
  /** Before a page goes onto the screens. Fails when the list belongs to another document. */
  prepareDocument(state: PresentationState): Promise<void>
  /** True when the assistant's own cue list takes the step. */
  advanceDocument(state: PresentationState, direction: Direction, options?: { fromOutput?: boolean }): boolean
  /** Shows the passage for a moment. True when every screen has it. */
  projectScripture(cue: ScriptureCue): Promise<boolean>
  projectScripturePreview(): void
  closeFlowWorkspace(restoreFocus?: boolean): void
  /** `flow` is the list, anything else the pinned items. */
  addHymn(cue: HymnCue, destination: unknown): Promise<void>
  /** The operator has opened the document; without one only what it is asked about may have changed. */
  context(deck?: PresentationState): void
  /** The service holds pages of an older version of the document. */
  hasFlowUpdate(document: Pick<PresentationState, 'deckId' | 'revision'>): boolean
  /** `writeAssets` stores the page's own document together with what the action changes. */
  applyQuickSlide(
    action: QuickAction,
    cue: { kind: 'presentation'; title: string; state: PresentationState },
    writeAssets: (access: StorageTransaction) => void | Promise<void>,
    flow?: QuickFlow,
  ): Promise<boolean>
  openScripture(): void
  /** Presses the button of the section, if it can be pressed. */
  moveStep(direction: Direction): void
}

/** The parts know each other only through the assistant's operations, which stand when all are created. */
function createParts(options: AssistantOptions): Assistant {
  const assistant: Assistant = { options, state: createState(), operations: {} as Operations }
  const operations: Operations = {
    ...createBusy(assistant),
    ...createStore(assistant),
    ...createFlows(assistant),
    ...createAdding(assistant),
    ...createShortcuts(assistant),
    ...createDocuments(assistant),
    ...createFlowUpdates(assistant),
    ...createBoothButtons(assistant),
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
    ...createDialog(assistant),
    ...createRows(assistant),
    ...createLibrary(assistant),
    ...createReadiness(assistant),
    ...createFlowManager(assistant),
    ...createDocumentPicker(assistant),
  }
  Object.assign(assistant.operations, operations)
  return assistant
}

export function setupLiveAssistant(options: AssistantOptions): LiveAssistant {
  const { state, operations } = createParts(options)
  const ready = operations.initialize()
  setInterval(() => operations.sync(), syncMs)

  const busyError = () => new Error(t('正在执行，请稍候。'))
  const switchedError = () => new Error(t('文档已切换，请重新操作。'))

  return {
    ready,
    returnPanel: $('#assistant-return-panel'),
    audioDock: $('#assistant-audio-dock'),
    sync: operations.sync,
    end() {
      state.returnState = undefined
      state.retryOutput = undefined
      operations.render()
    },
    items: () => structuredClone(state.items),
    add: operations.add,
    prepareDocument: operations.prepareDocument,
    advanceDocument: operations.advanceDocument,
    async projectScripture(cue) {
      options.openWorkbench()
      await ready
      return operations.start({ ...cue, id: crypto.randomUUID() })
    },
    projectScripturePreview() {
      const passage = state.tab === 'scripture' ? operations.selectedCue() : undefined
      if (!passage || $('#assistant-cue-preview').hidden || operations.controlsBusy()) return
      void operations.start(passage)
    },
    closeFlowWorkspace: operations.closeFlowWorkspace,
    async addHymn(cue, destination) {
      const owner = operations.ownerId()
      await ready
      if (operations.controlsBusy()) throw busyError()
      if (destination !== 'flow') {
        operations.switchTab('shortcuts')
        operations.filterShortcuts('hymn')
        await operations.addShortcut(cue)
        return
      }
      operations.switchTab('queue')
      const added = await operations.add(cue, owner, { position: 'end', temporary: false })
      if (added) operations.revealFlowItem(added.id, { expand: true })
    },
    context: operations.documentContext,
    hasFlowUpdate: operations.hasFlowUpdate,
    async applyQuickSlide(action, cue, writeAssets, flow) {
      const { owner = operations.ownerId(), anchor } = flow ?? {}
      operations.feedback()
      await ready
      if (action !== 'project') {
        const position = action === 'queue' ? 'next' : 'selected'
        await operations.add(cue, owner, { position, selectedId: anchor, writeAssets })
        return true
      }
      if (owner !== operations.ownerId()) throw switchedError()
      if (operations.controlsBusy()) throw busyError()
      await storage.write(writeAssets)
      if (owner !== operations.ownerId()) throw switchedError()
      return operations.start({ ...cue, id: crypto.randomUUID() })
    },
    openScripture: operations.openScripture,
    moveStep: direction => $(direction > 0 ? '#assistant-next' : '#assistant-previous').click(),
  }
}
