// Writing on the canvas: what the text area is given.

import type { Placement, Slide, SlideObject } from '../../slides/types.ts'
import type { WrittenLine } from '../canvas-text/lines.ts'
import type { PageTextField, ScreenPoint } from './inspector.ts'

/** In code units, as a text field counts them. */
export interface TextRange {
  start: number
  end: number
}

/** Letters that were last selected in a text, on the canvas or in its field. */
export interface SelectedLetters extends TextRange {
  slide: Slide
  text: SlideObject | PageTextField
}

/** Where a text is drawn. */
export interface CanvasTextLook {
  /** Its box on the page, turned as the letters are. */
  frame: Placement
  lines: readonly WrittenLine[]
  /** Where no letter stands yet. */
  size: number
  color: string
}

/** A text of the page or of an object, as the text area knows it. */
export interface CanvasText {
  readonly label: string
  readonly maxLength?: number
  read(): string
  write(text: string): void
  look(): CanvasTextLook
  selected(letters: TextRange): void
  /** The answer puts the text back as it is now. */
  keep(): () => void
  /** After a step of the history, if the text is still there. */
  openAgain(choose: (text: string) => TextRange): void
  openMenu(input: HTMLTextAreaElement, point: ScreenPoint): void
  ended(): void
}
