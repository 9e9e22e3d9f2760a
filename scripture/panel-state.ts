// What the panes of the scripture panel share, besides the console's own state.
import type { Book, Verse } from '../common/frames/scripture.ts'

/** The three fields above the chapter, each with a list of numbers to choose from. */
export type ReadingField = 'chapter-select' | 'start-select' | 'end-select'

export interface PanelState {
  testament: Book['testament']
  /** From here a click with Shift extends the selection. */
  anchor: Verse | undefined
  /** The field whose numbers are open. */
  activeReadingField: ReadingField | undefined
}

export const panelState: PanelState = { testament: 'new', anchor: undefined, activeReadingField: undefined }
