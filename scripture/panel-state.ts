// The state of the scripture panel: the edition with its verses, the reading selection, the passages that wait
// for the screens, and what the preview shows of them.
import type { BibleEdition, Book, ScripturePassage, Verse, VerseRange } from '../common/frames/scripture.ts'
import { followed } from '../common/signals.ts'

/** The three fields above the chapter, each with a list of numbers to choose from. */
export type ReadingField = 'chapter-select' | 'start-select' | 'end-select'

interface PassagePreview {
  ranges: VerseRange[]
  groups: Verse[][]
  queue: boolean
  pattern: string
  /** A passage of another edition, or one with its own text, shown in place of the selection. */
  snapshot?: ScripturePassage
  scriptureZoom: number
  preferredScriptureZoom?: number
}

export interface PanelState {
  bibleEdition: BibleEdition | undefined
  /** The flat verse list of the edition, empty until it is loaded. */
  verses: Verse[]
  selection: { start: Verse; end: Verse } | undefined
  currentBook: string
  chapter: number
  queuedRanges: VerseRange[]
  sameScreenDraft: VerseRange[] | undefined
  preview: PassagePreview
  testament: Book['testament']
  /** From here a click with Shift extends the selection. */
  anchor: Verse | undefined
  /** The field whose numbers are open. */
  activeReadingField: ReadingField | undefined
  /** What the search box looks for; without it the library pane shows the books. */
  query: string
  /** Replaced each time that the first chosen verse is to come to the top of the chapter. */
  revealed: object
}

const preview = followed<PassagePreview>({
  ranges: [],
  groups: [],
  queue: false,
  pattern: 'prism',
  snapshot: undefined,
  scriptureZoom: 100,
  preferredScriptureZoom: undefined,
})

export const panelState = followed<PanelState>({
  bibleEdition: undefined,
  verses: [],
  selection: undefined,
  currentBook: 'JOH',
  chapter: 3,
  queuedRanges: [],
  sameScreenDraft: undefined,
  preview,
  testament: 'new',
  anchor: undefined,
  activeReadingField: undefined,
  query: '',
  revealed: {},
})
