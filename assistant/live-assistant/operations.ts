// The calls between the parts of the assistant, by the module that answers them.

import type {
  Cue,
  CueContent,
  CueMarks,
  FlowEntry,
  FlowIndex,
  PinnableContent,
  Shortcut,
  ShortcutKind,
} from '../../common/flow-records.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import type { DeckDetails, PresentationState } from '../../common/frames/presentation.ts'
import type { DeliveryResult } from '../../common/screens.ts'
import type { StorageTransaction } from '../../common/storage.ts'
import type { FlowSection, Span } from './play-order.ts'
import type { Origin, OutputRetry, Owner, View } from './state.ts'

export type Direction = 1 | -1
/** Something to play, from a list or not. */
export type Playable = CueContent & { id?: string }
type Version = Pick<PresentationState, 'deckId' | 'revision'>
type WriteAssets = (access: StorageTransaction) => void | Promise<void>

export interface BusyOperations {
  /** Nothing that changes lists or screens may begin. */
  controlsBusy(): boolean
  /** A write begins or has ended. The focus comes back to where it was. */
  setBusy(saving: boolean): void
  /** Whatever an operator's action fails with is told in the status line. Answers whether it ended well. */
  guarded(action: () => unknown): Promise<boolean>
  /** The key of the list that is open. Kept by an action before it waits. */
  ownerId(): string
}

export interface StoreOperations {
  /** Reads the first list, once. Ends when it is there or could not be read, and never fails. */
  initialize(): Promise<void>
  /** Makes the list the one that the assistant works on. */
  setFlow(owner: Owner, record: unknown): void
  /** The only way to change the list. `change` gets a copy and answers the new list; what it throws refuses. */
  mutate(change: (list: Cue[]) => Cue[], expectedOwner?: string, writeAssets?: WriteAssets): Promise<true>
}

export interface FlowCreation {
  name: string
  copy?: boolean
  sourceId?: string
  /** The source was played last, and may be missing in the index. */
  fromLast?: boolean
  includeTemporary?: boolean
  document?: PresentationState
}

export interface FlowOperations {
  /** Opens the flow, or makes a new one under this key. Nothing while the assistant is busy. */
  chooseFlow(id: string, creation?: FlowCreation): Promise<true | undefined>
  renameFlow(id: string, name: string): Promise<void>
  /** Takes the entry as the operator has confirmed it. */
  deleteFlow(entry: FlowEntry): Promise<void>
  /** The first index: what earlier versions kept for documents comes into it. Nothing when there is nothing. */
  recoverDocumentFlows(): Promise<FlowIndex | undefined>
}

export interface AddOptions {
  position?: 'selected-or-end' | 'next' | 'end' | 'selected'
  selectedId?: string
  writeAssets?: WriteAssets
  temporary?: boolean
}

export interface AddingOperations {
  /** Answers the new cue, or for a hymn the one that was there. Nothing when the operator has declined. */
  add(cue: CueContent & CueMarks, expectedOwner?: string, options?: AddOptions): Promise<Cue | undefined>
  /** `from` and `target` are positions in the list: a section, or one cue. */
  reorderFlowSection(from: Span, target: Span | undefined, after: boolean): Promise<void>
}

export interface ShortcutOperations {
  /** Those that search and filter leave; all while they are managed. */
  listedShortcuts(): Shortcut[]
  /** False when something else was being written or started. */
  writeShortcuts(update: (items: Shortcut[]) => Shortcut[]): Promise<boolean>
  addShortcut(source: PinnableContent, options?: { quiet?: boolean }): Promise<boolean>
  removeShortcut(item: Shortcut): Promise<void>
  moveShortcut(item: Shortcut, delta: Direction): Promise<void>
}

export interface DocumentOperations {
  /** The play order of this version of the document is the list. */
  sameDocument(deck: Version | undefined): boolean
  /** The list holds pages of this version of the document. */
  queuedDocument(deck: Version | undefined): boolean
  /** The booth has opened the document; without one what it shows may have changed. */
  documentContext(deck?: PresentationState): void
  /** The operator has chosen the document as the source; what is on the screens stays. */
  chooseDocument(deck: PresentationState): Promise<boolean>
  activateDocument(deck: PresentationState | undefined, options?: { explicit?: boolean }): Promise<boolean>
  /** Begins what `documentContext` had to put off, once nothing stands in its way. */
  activateRequested(): void
  prepareDocument(deck: PresentationState): Promise<void>
  addDocumentToFlow(deck: PresentationState, expectedOwner: string, anchorId?: string): Promise<Cue[]>
  documentAddedMessage(deck: PresentationState, cues: readonly Cue[]): string
  /** Every stored document that can be played from. */
  listLocalDocuments(): Promise<DeckDetails[]>
  recentDocumentIds(): string[]
  rememberDocument(deckId: string): void
}

export interface FlowUpdateOperations {
  hasFlowUpdate(document: Version | undefined): boolean
  checkSavedFlowDocuments(): Promise<void>
  /** `back` leads to where the operator came from: without it to the flow manager, with null nowhere. */
  showFlowUpdates(back?: (() => void) | null, options?: { afterApply?: () => void; deckId?: string }): Promise<void>
}

export interface RunnerOperations {
  /** True when every screen shows it, or it plays in the background. `follow` scrolls the list to it. */
  start(cue: Playable, options?: { follow?: boolean; attempt?: OutputRetry }): Promise<boolean>
  /** What the next or the last step would play. */
  flowTarget(direction: Direction): Cue | undefined
  moveFlow(direction: Direction): Promise<void>
  advanceDocument(deck: PresentationState, direction: Direction, options?: { fromOutput?: boolean }): boolean
  /** Moves the position of the list, then stores it. A failure is told, and answers false. */
  saveCursor(cue: Pick<Cue, 'id' | 'kind'>, id: string): Promise<boolean>
  /** The frame is the live one unless another is given. */
  matches(cue: Cue, frame?: LiveState): boolean
  /** The cues of the list that are on the screens or sound in the console, one of each kind. */
  cuesOnAir(): Set<string>
}

export interface FollowOperations {
  /** Every screen that counts shows the live frame, which this delivery has sent. */
  isComplete(result: DeliveryResult): boolean
  /** The screens that lack the live frame don't count until they answer again. */
  waiveMissing(): void
  sync(force?: boolean): void
}

export interface ReturnOperations {
  goBack(resumeMedia: boolean): Promise<void>
  /** What the way back leads to. */
  returnLabel(): string
  /** The frame to return to has media that were playing. */
  returnsToMedia(): boolean
}

export interface UndoOperations {
  undoInsertion(): Promise<void>
  /** For messages about another item: the button stands beside them, and would take out one that they don't name. */
  forgetInsertion(): void
  undoRemoval(): Promise<void>
  /** Whether each is offered, and can be taken. */
  undoState(isBusy: boolean): { insertion: 'hidden' | 'disabled' | 'enabled'; removal: boolean }
}

export interface RecoveryOperations {
  /** Builds the box for a step that didn't reach every screen. Answers what redraws it. */
  outputRecovery(host: HTMLElement): Draw
}

export interface PanelOperations {
  /**
   * The status line, and its likes in dialogs and rooms that cover it. An empty message clears it. `elsewhere` is for
   * what the section itself tells in another place.
   */
  feedback(message?: string, elsewhere?: string): void
  /** Scrolls the list to the cue and answers its row, or that of its section. */
  revealFlowItem(itemId: string, options?: { expand?: boolean }): HTMLElement | undefined
  selectedCue(): Cue | undefined
}

export interface ViewOperations {
  switchTab(view: View): void
  leaveBrowse(): void
  setShortcutManagement(on: boolean): void
  /** Sets the filter of the pinned items. */
  filterShortcuts(filter: 'all' | ShortcutKind): void
}

export interface PreviewOperations {
  /** Chooses the entry and shows it in the preview. */
  pickItem(entry: Cue): void
  closeCuePreview(): void
  /** Its controls follow the state. */
  renderPreview(isBusy: boolean): void
}

/** Redraws a part. What all parts ask for is worked out once and handed to each. */
export type Draw = (now: {
  isBusy: boolean
  /** What the next step would play. */
  next: Cue | undefined
}) => void

export interface RefreshOperations {
  /** Everybody asks for it after a change. Requests of one turn are joined. */
  render(): void
  /** For who needs the new rows at once. */
  renderNow(): void
}

export interface AudioOperations {
  renderAudio(): void
}

export interface LookupOperations {
  openScripture(): void
  /** The view begins: field, results and picker are as at first. */
  enterLookup(): void
  /** What is pending must not answer any more. */
  leaveLookup(): void
}

export interface DialogOperations {
  /** The one dialog of the assistant, emptied and shown. */
  openDialog(title: string, options?: { documentPicker?: boolean }): HTMLDialogElement
  /** A question in it. `consent` says yes; the button beside it only closes the dialog. */
  openQuestion(title: string, text: string, consent: HTMLButtonElement): HTMLDialogElement
}

export interface SectionRowOptions {
  /** The list that holds the section. */
  queue: readonly Cue[]
  /** The cue at the position of the list. */
  position?: string
  nextId?: string
  /** The sections before and after it. With them it can be moved. */
  neighbors?: [FlowSection | undefined, FlowSection | undefined]
  inWorkbench: boolean
}

export interface RowOperations {
  row(cue: Cue, index: number, options: { nextId?: string; inSection: boolean }): HTMLElement
  /** `rerender` draws the list anew. */
  deckRow(
    section: FlowSection,
    flowId: string,
    childRows: () => HTMLElement[],
    rerender: () => void,
    options: SectionRowOptions,
  ): HTMLElement
  deckExpanded(flowId: string, section: FlowSection): boolean
  setDeckExpanded(flowId: string, section: FlowSection, expanded: boolean): void
  scriptureRow(result: Cue, index: number): HTMLElement
  shortcutRow(item: Shortcut, position: number, count: number): HTMLElement
  showClearShortcuts(): void
}

export interface LibraryOperations {
  /** From the list, or from the pinned items and then with their kind. */
  openLibrary(origin: Origin, kind?: ShortcutKind): void
  /** The view has changed: what the library holds is let go. */
  closeLibrary(): void
  /** Buttons and hint follow the state. */
  renderLibrary(): void
}

export interface ReadinessOperations {
  /** Checks the service in the background when something has changed that its report stands on. */
  scheduleReadiness(): void
  showReadiness(): void
}

export interface ManagerOperations {
  /** Ends when the manager is open, with the flow chosen. The focus returns to the opener. */
  showFlows(id?: string, opener?: HTMLElement): Promise<void>
  closeFlowWorkspace(restoreFocus?: boolean): void
  renderFlowWorkspace(options?: { focus?: boolean }): void
  /** The form for a flow's name, in the open manager. A new flow can begin as one of the documents. */
  editFlowName(
    kind: 'new' | 'copy' | 'last' | 'rename' | 'document',
    source?: FlowEntry,
    options?: { documents?: DeckDetails[] },
  ): void
}

export interface PickerOperations {
  showDocumentSources(): Promise<void>
}

export type Operations = BusyOperations &
  StoreOperations &
  FlowOperations &
  AddingOperations &
  ShortcutOperations &
  DocumentOperations &
  FlowUpdateOperations &
  RunnerOperations &
  FollowOperations &
  ReturnOperations &
  UndoOperations &
  RecoveryOperations &
  PanelOperations &
  ViewOperations &
  PreviewOperations &
  RefreshOperations &
  AudioOperations &
  LookupOperations &
  DialogOperations &
  RowOperations &
  LibraryOperations &
  ReadinessOperations &
  ManagerOperations &
  PickerOperations
