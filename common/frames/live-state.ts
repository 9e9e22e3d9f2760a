// The live state: the one record that says what is on the screens. The console writes it into the
// origin's local storage, every output window reads it there.
import type { HymnFrame } from './hymn.ts'
import type { CountdownFrame, VideoFrame } from './media.ts'
import type { PresentationFrame } from './presentation.ts'
import type { ScriptureFrame } from './scripture.ts'

export interface BlackFrame {
  kind: 'black'
  /** What the operator has taken off the screens for a moment, to bring it back. */
  covered?: LiveState
}

export interface QuickPageFrame {
  kind: 'quick-page'
  title: string
  text: string
  /** Key of a picture among the media files. */
  imageId?: string
  label?: string
  cueId?: string
}

/** The page that a passage covers for a while: the speaker display keeps its notes. */
interface CoveredPage {
  kind: 'presentation'
  deckId: string
  revision: string
  page: number
  step: number
  title: string
}

export interface FrameMarks {
  title?: string
  /** Fraction of the text's scroll range. */
  scroll?: number
  screenTest?: true
  assistantInterruption?: string
  stagePrompter?: CoveredPage
}

export type FrameContent =
  BlackFrame | ScriptureFrame | HymnFrame | PresentationFrame | QuickPageFrame | VideoFrame | CountdownFrame

/** What a sender hands over; publishing gives it its frame id. */
export type Frame = FrameContent & FrameMarks
export type LiveState = Frame & { frameId: string }
/** A page of a document, on the screens. */
export type LiveSlide = LiveState & PresentationFrame

/** What a moment of black covers goes on when it has passed. */
export const uncovered = <Shown extends Frame>(frame: Shown | undefined): Shown | LiveState | undefined =>
  frame?.kind === 'black' && frame.covered ? frame.covered : frame
