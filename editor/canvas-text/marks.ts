// Caret and selected letters, laid over a text where the page draws it. The text area itself shows nothing: it stands at
// the caret, so that the words an input method proposes appear there.

import { element } from '../../common/ui-actions.ts'
import { slidePageSize } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import { pointInObject } from '../object-editor/canvas-half/hit-test.ts'
import { pagePoint, placeOnPage } from '../object-editor/canvas-half/place.ts'
import type { CanvasTextLook, ScreenPoint, TextRange } from '../types.ts'
import { caretPlace, lineAt, lineOf, offsetAt, type WrittenLine } from './lines.ts'

const lineHeight = 1.25
const lineEndWidth = 0.3
const blinkMs = 1060

export interface Marks {
  readonly frame: HTMLElement
  /** Takes the pointer wherever the text stands, also beyond its box. */
  readonly surface: HTMLElement
  show(
    look: CanvasTextLook,
    range: TextRange & { caret: number; meansEnd: boolean; composed: TextRange | undefined },
  ): void
}

export function createMarks(canvas: HTMLCanvasElement, input: HTMLTextAreaElement, slide: Slide): Marks {
  const frame = element('div', 'slide-canvas-writing')
  const surface = element('div')
  const letters = element('div')
  const caretMark = element('span', 'slide-canvas-caret')
  frame.append(surface, letters, caretMark, input)
  // Once: with every letter it would have the browser lay out the page.
  const shownScale = canvas.getBoundingClientRect().width / slidePageSize(slide).width
  const blinking = caretMark.animate(
    [{ opacity: 1 }, { opacity: 1, offset: 0.5 }, { opacity: 0, offset: 0.5 }, { opacity: 0 }],
    { duration: blinkMs, iterations: Infinity },
  )

  return {
    frame,
    surface,
    show({ frame: box, lines, size, color }, { start, end, caret, meansEnd, composed }) {
      placeOnPage(frame, box, slide)
      const place = (mark: HTMLElement, x: number, y: number, width: number, height: number) =>
        Object.assign(mark.style, {
          left: `${(x / box.width) * 100}%`,
          top: `${(y / box.height) * 100}%`,
          width: `${(width / box.width) * 100}%`,
          height: `${(height / box.height) * 100}%`,
        })

      const sizeOf = (line: WrittenLine) => Math.max(0, ...line.pieces.map(piece => piece.size)) || size
      const top = Math.min(0, ...lines.map(line => line.middle - sizeOf(line)))
      const bottom = Math.max(box.height, ...lines.map(line => line.middle + sizeOf(line)))
      place(surface, 0, top, box.width, bottom - top)

      const marksOf = (range: TextRange, name: string) =>
        lines.flatMap(line => {
          const from = Math.max(range.start, line.start)
          const to = Math.min(range.end, line.end)
          const goesOn = range.end > line.end && line.endsParagraph
          if (to < from || (to === from && !goesOn)) return []
          const [one, other] = [caretPlace(line, from).x, caretPlace(line, to).x]
          const height = sizeOf(line) * lineHeight
          const width = Math.abs(other - one) + (goesOn ? sizeOf(line) * lineEndWidth : 0)
          const mark = element('span', name)
          place(mark, Math.min(one, other), line.middle - height / 2, width, height)
          return [mark]
        })
      letters.replaceChildren(
        ...(end > start ? marksOf({ start, end }, 'slide-canvas-selected') : []),
        ...(composed ? marksOf(composed, 'slide-canvas-composed') : []),
      )

      const { x, middle, beside } = caretPlace(lineOf(lines, caret, meansEnd), caret)
      const height = (beside?.size ?? size) * lineHeight
      for (const mark of [caretMark, input]) place(mark, x, middle - height / 2, 0, height)
      caretMark.hidden = end > start
      caretMark.style.backgroundColor = beside?.color || color
      input.style.fontSize = `${(beside?.size ?? size) * shownScale}px`
      blinking.currentTime = 0
    },
  }
}

/** The place in the text that a point of the screen means, and whether it is the end of a line that goes on. */
export function placeInText(
  canvas: HTMLCanvasElement,
  slide: Slide,
  { frame, lines }: CanvasTextLook,
  point: ScreenPoint,
): { offset: number; meansEnd: boolean } {
  const { x, y } = pointInObject(frame, pagePoint(canvas, slide, point))
  const line = lineAt(lines, y + frame.height / 2)
  const offset = offsetAt(line, x + frame.width / 2)
  return { offset, meansEnd: offset > line.start }
}
