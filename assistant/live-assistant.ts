// The playback assistant: the cues of a whole service in one list, and what the console asks of it.

import type { Cue, CueContent, CueMarks } from '../common/flow-records.ts'
import type { DeckDetails, PresentationFrame } from '../common/frames/presentation.ts'
import { t } from '../common/i18n.ts'
import { type StorageTransaction, storage } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import type { QuickAction, QuickFlow } from '../editor/surroundings.ts'
import { controlsBusy, feedback, ownerId } from './busy.ts'
import { closeFlowWorkspace } from './flow-manager/leaving.ts'
import { type AddOptions, add } from './list/adding.ts'
import { filterShortcuts, selectedCue, switchTab } from './list/choice.ts'
import { documentContext, prepareDocument } from './list/documents.ts'
import { flowWith } from './list/flows.ts'
import { hasFlowUpdate } from './list/outdated.ts'
import { flowTarget, leaveEnd } from './list/position.ts'
import { addShortcut } from './list/shortcuts.ts'
import { initialize } from './list/store.ts'
import { openScripture } from './lookup/lookup.ts'
import type { AssistantOptions, HymnCue, ScriptureCue } from './options.ts'
import { revealFlowItem, revealPlace } from './panel/panel.ts'
import { advanceDocument, pressStep } from './panel/steps.ts'
import { endService } from './play/follow.ts'
import { start } from './play/runner.ts'
import { focusView } from './row-focus.ts'
import { setupParts } from './setup.ts'
import { type Direction, state } from './state.ts'

export { isBackground } from './list/cues.ts'
export * from './options.ts'

export interface LiveAssistant {
  /** Ends when the first list is there, or could not be read. Never fails. */
  readonly ready: Promise<void>
  /** The way back from what is shown for a moment. */
  readonly returnPanel: HTMLElement
  /** Where the console shows the film that it plays in the background. */
  readonly audioDock: HTMLElement
  /** The session on the screens has ended. */
  end(): void
  /** No window is left that showed the end of the list: it begins anew. */
  leaveEnd(): void
  /** A copy of the list. */
  items(): Cue[]
  /** What the next step would play. */
  next(): Cue | undefined
  add(cue: CueContent & CueMarks, expectedOwner?: string, options?: AddOptions): Promise<Cue | undefined>
  /** Before a page goes onto the screens. Refused when its document would take the place of the list that is used. */
  prepareDocument(state: PresentationFrame): Promise<void>
  /** True when the assistant's own cue list takes the step. */
  advanceDocument(state: PresentationFrame, direction: Direction, options?: { fromOutput?: boolean }): boolean
  /** Shows the passage for a moment. True when every screen has it. */
  projectScripture(cue: ScriptureCue): Promise<boolean>
  projectScripturePreview(): void
  closeFlowWorkspace(restoreFocus?: boolean): void
  /** `flow` is the list, anything else the pinned items. */
  addHymn(cue: HymnCue, destination: unknown): Promise<void>
  /**
   * The booth has opened the document, by itself if `isAutomatic`; without one only what it is asked about may have
   * changed.
   */
  context(deck?: DeckDetails, isAutomatic?: boolean): void
  /** The service holds pages of an older version of the document. */
  hasFlowUpdate(document: Pick<PresentationFrame, 'deckId' | 'revision'>): boolean
  /** The name of the newest flow that plays pages of the document. */
  flowWith(deckId: string): Promise<string | undefined>
  /** `writeAssets` stores the page's own document together with what the action changes. */
  applyQuickSlide(
    action: QuickAction,
    cue: { kind: 'presentation'; title: string; state: PresentationFrame },
    writeAssets: (access: StorageTransaction) => void | Promise<void>,
    flow?: QuickFlow,
  ): Promise<boolean>
  openScripture(): void
  /** For the keyboard to go on from the view that is open. */
  focusView(): void
  /** Where the service is: the cue of the list that was played last. */
  place(): string | undefined
  /** Scrolls the list there. */
  revealPlace(): void
  /** To the next or the last cue of the list. */
  moveStep(direction: Direction): void
}

export function setupLiveAssistant(options: AssistantOptions): LiveAssistant {
  setupParts(options)
  const ready = initialize()

  const busyError = () => new Error(t('正在执行，请稍候。'))
  const switchedError = () => new Error(t('文档已切换，请重新操作。'))

  return {
    ready,
    returnPanel: $('#assistant-return-panel'),
    audioDock: $('#assistant-audio-dock'),
    end: () => void endService(),
    leaveEnd: () => void leaveEnd(),
    items: () => structuredClone([...state.items]),
    next: () => flowTarget(1),
    add,
    prepareDocument,
    advanceDocument,
    async projectScripture(cue) {
      options.openWorkbench()
      await ready
      return start({ ...cue, id: crypto.randomUUID() })
    },
    projectScripturePreview() {
      const passage = state.tab === 'scripture' ? selectedCue() : undefined
      if (!passage || $('#assistant-cue-preview').hidden) return
      void start(passage)
    },
    closeFlowWorkspace,
    async addHymn(cue, destination) {
      const owner = ownerId()
      await ready
      if (controlsBusy()) throw busyError()
      // Whoever fills the list from the library goes on there: a step button would take the place of its tabs.
      const isFilling = state.tab === 'add'
      if (destination !== 'flow') {
        if (!isFilling) switchTab('shortcuts')
        filterShortcuts('hymn')
        await addShortcut(cue)
        return
      }
      if (!isFilling) switchTab('queue')
      const added = await add(cue, owner, { position: 'end', temporary: false })
      if (added) revealFlowItem(added.id, { expand: true })
    },
    context: documentContext,
    hasFlowUpdate,
    flowWith,
    async applyQuickSlide(action, cue, writeAssets, flow) {
      const { owner = ownerId(), anchor } = flow ?? {}
      feedback()
      await ready
      if (action !== 'project') {
        const position = action === 'queue' ? 'next' : 'selected'
        await add(cue, owner, { position, selectedId: anchor, writeAssets })
        return true
      }
      if (owner !== ownerId()) throw switchedError()
      if (controlsBusy()) throw busyError()
      await storage.write(writeAssets)
      if (owner !== ownerId()) throw switchedError()
      return start({ ...cue, id: crypto.randomUUID() })
    },
    openScripture,
    focusView,
    place: () => state.lastPlayed,
    revealPlace,
    moveStep: pressStep,
  }
}
