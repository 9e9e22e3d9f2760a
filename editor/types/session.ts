// The open document with its steps, drafts and ends: what all tools read and change, and how.

import type { SlideStyle } from '../../slides/slide-style.ts'
import type { PresentationDocument, Slide } from '../../slides/types.ts'
import type { QuickFlow } from '../surroundings.ts'
import type { SelectedLetters } from './canvas-text.ts'
import type { FormatTarget, PageTextField } from './inspector.ts'
import type { RemovedPage } from './pages.ts'

export type DeckField = 'title' | 'speaker' | 'chapter'
type DeckTexts = Record<DeckField, string>

export interface DeckFields {
  readonly inputs: Readonly<Record<DeckField, { readonly input: HTMLInputElement }>>
  /** As typed. */
  read(): DeckTexts
  write(texts: DeckTexts): void
}

/** Writes drafts one after another, so that the last one stands in the end. */
export interface DraftQueue {
  /** Writes the draft once nothing newer has come for a moment, or after some seconds of changes. */
  schedule(draft: EditorDraft): void
  /** Takes the place of an older one that has not begun. */
  write(draft: EditorDraft): void
  /** Forgets what has not begun. */
  cancel(): void
  /** The newest draft, until it is stored. */
  unsaved(): EditorDraft | undefined
  /** Ends when every write that has begun is over, well or not. */
  settled(): Promise<void>
}

/** The fields of the outline panel as they stand. */
export interface OutlineDraft {
  title: string
  text: string
  mode: 'reveal' | 'detail'
  overview: boolean
}

/** One step of the history, and the record that outlives a crash. */
export interface EditorDraft {
  key: string
  model: PresentationDocument
  /** Counted from 1. */
  page: number
  groupId: string
  quick: boolean
  quickFlow?: QuickFlow
  /** The document fields as typed. */
  title: string
  speaker: string
  chapter: string
  /** Milliseconds since 1970. */
  updated: number
  outline: OutlineDraft
}

/** A page as it was when it was last read. Whoever changes the page gets a new one; nobody changes this. */
export interface KeptPage {
  readonly text: string
  readonly copy: Slide
}

/** What two states of the editor are compared by. */
export interface Signature {
  /** The document without its pages, the document fields and the outline. */
  readonly document: string
  readonly pages: readonly KeptPage[]
}

interface SessionState {
  /** The open document, changed in place. Read it at every event and keep it nowhere. */
  model: PresentationDocument | undefined
  /** The position of the current page: look it up again after every reordering. */
  index: number
  /** Empty for the pages without a group. */
  selectedGroup: string
  /** The pages of the selected group show in place of the canvas. */
  viewingGroupPages: boolean
  readonly busy: boolean
  quickMode: boolean
  quickOpener: HTMLElement | undefined
  quickFlow: QuickFlow | undefined
  /** The last one comes back first. */
  removedPages: RemovedPage[]
  /** How the document stood when it was opened; nothing after a recovery, which always counts as a change. */
  initialSnapshot: Signature | undefined
  /** How the page stood when quick use last sent it. */
  quickSubmission: Signature | undefined
  /** The key of the open document's draft. */
  recoveryKey: string
  /** Outlives the document. */
  copiedStyle: SlideStyle | undefined
  /** The page text that is selected on the canvas. */
  selectedBaseField: PageTextField | undefined
  /** Of a text on the current page. */
  selectedLetters: SelectedLetters | undefined
  /** Read it; `setFormatTarget` changes it. */
  formatTarget: FormatTarget
}

export interface EditorSession extends SessionState {
  /** The fields for name, speaker and chapter. */
  readonly deckFields: DeckFields
  readonly drafts: DraftQueue
  /** The current page. */
  slide(): Slide | undefined
  /** A document is open and nothing runs. */
  isReady(): boolean
  /**
   * One undo step for a discrete command: ends text editing on the canvas, records, runs the action with its
   * rendering, records again. False, and nothing has run, when not ready. The focus stays in the editor.
   */
  change(action: () => void): boolean
  /** After a change in place inside a page. Only needed for another page than the current one. */
  touched(slide?: Slide): void
  /** Runs a long operation while every control rests. Records before and after it, and gives the focus back. */
  whileBusy<T>(run: () => Promise<T>): Promise<T>
  /**
   * Records a step if anything changed. Rests while a pointer is held down, so that one drag is one step. A command runs
   * in `change`; only one that must leave the text open that is being written on the canvas calls this instead, before
   * and after. What is typed or dragged is recorded without a call.
   */
  captureCheckpoint(): void
  travelHistory(delta: 1 | -1): void
  /** Forgets all steps, and what was told of their drafts: the next one recorded is the first. */
  startHistory(): void
  /** With `anew` every page is read, not only those known to have changed. */
  snapshot(anew?: boolean): Signature
  editorState(): EditorDraft
  /** What was typed becomes a step without waiting for a pause. */
  typingEnded(): void
  /** Copies the fields for speaker and chapter into the document and onto its first page. */
  syncSpeaker(): void
  /**
   * The outcome of a command, in the editor's status line; the next command takes it away. An open panel that would
   * lie under that line has a place of its own.
   */
  report(message: string, place?: HTMLElement): void
  /** Focuses the control if it can take the focus, else the canvas or the current card: the editor always hears keys. */
  focus(control?: Element | null): void
}

export interface EditOptions {
  copy?: boolean
  recovered?: boolean
  quick?: boolean
  /** Takes the focus when quick use ends. */
  opener?: HTMLElement | null | undefined
  flow?: QuickFlow | undefined
  /** Opens exactly the given page, not the overview of its group. */
  editCurrentPage?: boolean
}
