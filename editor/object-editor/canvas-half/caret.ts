// Finds the letter that was hit in a text area, by laying its text out as the browser does.

import { tokenEnds } from '../../../slides/slide-text.ts'
import type { ScreenPoint } from '../../types.ts'
import type { PagePoint } from './place.ts'

interface Row {
  text: string
  /** In the whole text. */
  start: number
}

type Measure = (text: string) => number

/** The rows of a text that breaks between words, and inside those that are too wide for a row. */
export function textRows(text: string, room: number, measure: Measure): Row[] {
  let row: Row = { text: '', start: 0 }
  const rows = [row]
  let end = 0
  const words = tokenEnds(text).map((next, index, ends) => text.slice(ends[index - 1] ?? 0, next))
  for (const piece of words.flatMap(word => (measure(word) > room ? [...word] : [word]))) {
    const start = end
    end += piece.length
    const isLineEnd = piece === '\n'
    if (isLineEnd || (row.text && measure(row.text + piece.trimEnd()) > room)) {
      row = { text: '', start: isLineEnd ? end : start }
      rows.push(row)
    }
    if (!isLineEnd) row.text += piece
  }
  return rows
}

/** The caret stands before the first character whose middle is right of the point. */
export function caretInRow({ text, start }: Row, x: number, measure: Measure): number {
  let end = 0
  let before = 0
  for (const character of text) {
    const after = measure(text.slice(0, end + character.length))
    if ((before + after) / 2 > x) break
    before = after
    end += character.length
  }
  return start + end
}

/** The point in a text area's own box. One that is turned reports the upright box around it. */
function pointInside(input: HTMLTextAreaElement, { clientX, clientY }: ScreenPoint): PagePoint {
  const { left, top, width, height } = input.getBoundingClientRect()
  const angle = ((Number.parseFloat(getComputedStyle(input).rotate) || 0) * Math.PI) / 180
  const dx = clientX - (left + width / 2)
  const dy = clientY - (top + height / 2)
  return {
    x: dx * Math.cos(angle) + dy * Math.sin(angle) + input.offsetWidth / 2 - input.clientLeft,
    y: dy * Math.cos(angle) - dx * Math.sin(angle) + input.offsetHeight / 2 - input.clientTop,
  }
}

const shareBefore: Readonly<Record<string, number>> = { center: 0.5, right: 1, end: 1 }

export function placeCanvasCaret(input: HTMLTextAreaElement, point?: ScreenPoint): void {
  const context = document.createElement('canvas').getContext('2d')
  if (!point || !context) return
  const { fontStyle, fontWeight, fontSize, fontFamily, textAlign, ...style } = getComputedStyle(input)
  context.font = `${fontStyle} ${fontWeight} ${fontSize} ${fontFamily}`
  const measure: Measure = text => context.measureText(text).width
  const pixels = (value: string) => Number.parseFloat(value) || 0
  const paddingLeft = pixels(style.paddingLeft)
  const lineHeight = pixels(style.lineHeight) || pixels(fontSize) * 1.2
  const room = Math.max(1, input.clientWidth - paddingLeft - pixels(style.paddingRight))

  const { x, y } = pointInside(input, point)
  const rows = textRows(input.value, room, measure)
  const index = Math.floor((y - pixels(style.paddingTop) + input.scrollTop) / lineHeight)
  const row = rows[Math.max(0, Math.min(index, rows.length - 1))]!
  const indent = (room - measure(row.text)) * (shareBefore[textAlign] ?? 0)
  const caret = caretInRow(row, x - paddingLeft - indent + input.scrollLeft, measure)
  input.setSelectionRange(caret, caret)
}
