// The lines of a text as the page draws them, and the places between their letters.

import { characterEnds, listMarker } from '../../slides/slide-text.ts'
import type { ListStyle } from '../../slides/types.ts'

interface DrawnRun {
  text: string
  width: number
  canvasFont: string
  size: number
  color?: string | undefined
  letterSpacing?: number | undefined
}

/** In the box of its text. */
export interface DrawnLine {
  runs: readonly DrawnRun[]
  x: number
  /** The height at which the middle of its letters stands. */
  middle: number
  isRightToLeft: boolean
}

interface Piece extends DrawnRun {
  left: number
}

export interface WrittenLine {
  pieces: readonly Piece[]
  x: number
  middle: number
  isRightToLeft: boolean
  /** Places in the whole text: before its first letter, and behind the last one with the spaces that aren't drawn. */
  start: number
  end: number
  endsParagraph: boolean
}

export interface DrawnText {
  lines: readonly DrawnLine[]
  list?: ListStyle | undefined
  lineHeight: number
}

function placePieces({ runs, x, isRightToLeft }: DrawnLine): Piece[] {
  let left = x
  const pieces: Piece[] = []
  for (const run of isRightToLeft ? runs.toReversed() : runs) {
    pieces.push({ ...run, left })
    left += run.width
  }
  return isRightToLeft ? pieces.reverse() : pieces
}

/** Finds each drawn line in the text. Drawing leaves out spaces at its ends, and adds the markers of lists. */
export function writtenLines(text: string, { lines: drawn, list, lineHeight }: DrawnText): WrittenLine[] {
  const lines: WrittenLine[] = []
  let next = 0
  let isNewParagraph = true
  let markers = 0

  function add(line: Pick<WrittenLine, 'pieces' | 'x' | 'middle' | 'isRightToLeft'>): void {
    const shown = line.pieces.map(piece => piece.text).join('')
    const found = shown ? text.indexOf(shown, next) : next
    const start = found < 0 ? next + /^\s*/.exec(text.slice(next))![0].length : found
    const shownEnd = Math.min(text.length, start + shown.length)
    const end = shownEnd + /^[^\S\n]*/.exec(text.slice(shownEnd))![0].length
    isNewParagraph = text[end] === '\n'
    next = isNewParagraph ? end + 1 : shownEnd
    lines.push({ ...line, start, end, endsParagraph: isNewParagraph || end === text.length })
  }

  for (const line of drawn) {
    const { x, middle, isRightToLeft } = line
    let pieces = placePieces(line)
    const marker = listMarker(list, markers)
    if (isNewParagraph && marker && pieces[0]?.text === marker) {
      markers += 1
      // Where letters read from the right the room after the marker is a piece of its own.
      pieces = pieces.slice(isRightToLeft && pieces[1]?.text === ' ' ? 2 : 1)
    }
    add({ pieces, x: pieces[0]?.left ?? x, middle, isRightToLeft })
  }
  // Empty lines at the end of a page's text aren't drawn, but somebody is about to fill them.
  while (isNewParagraph && lines.length) {
    const { x, middle, isRightToLeft } = lines.at(-1)!
    add({ pieces: [], x, middle: middle + lineHeight, isRightToLeft })
  }
  return lines
}

let context: CanvasRenderingContext2D | undefined

/** Measures letters as the page does. */
export function letterContext(): CanvasRenderingContext2D {
  context ??= document.createElement('canvas').getContext('2d')!
  return context
}

/** How far the place before a letter lies from where its piece begins. */
function widthUpTo({ text, width, canvasFont, letterSpacing = 0 }: Piece, length: number): number {
  const context = letterContext()
  context.font = canvasFont
  context.letterSpacing = `${letterSpacing}px`
  const measure = (end: number) => context.measureText(text.slice(0, end)).width
  const [whole, words] = [measure(text.length), measure(text.trimEnd().length)]
  // Spaces at the end of a full line hang over it. Other pieces may have been drawn wider or narrower.
  const measured = Math.abs(width - whole) <= Math.abs(width - words) ? whole : words
  return measured ? (measure(length) / measured) * width : measure(length)
}

export interface CaretPlace {
  x: number
  middle: number
  /** The letter beside it, which is as large and has its colour. */
  beside: DrawnRun | undefined
}

export function caretPlace(line: WrittenLine, offset: number): CaretPlace {
  const { pieces, middle, isRightToLeft } = line
  const sideOf = (piece: Piece, width: number) => piece.left + (isRightToLeft ? piece.width - width : width)
  let start = line.start
  for (const piece of pieces) {
    const inside = Math.max(0, offset - start)
    if (inside <= piece.text.length) return { x: sideOf(piece, widthUpTo(piece, inside)), middle, beside: piece }
    start += piece.text.length
  }
  const beside = pieces.at(-1)
  if (!beside) return { x: line.x, middle, beside }
  // Spaces at the end take room as soon as a word follows them.
  const context = letterContext()
  context.font = beside.canvasFont
  const spaces = (offset - start) * context.measureText(' ').width
  return { x: sideOf(beside, beside.width) + (isRightToLeft ? -spaces : spaces), middle, beside }
}

/** The place between the two letters that a point of the line lies between. */
export function offsetAt(line: WrittenLine, x: number): number {
  const shown = line.pieces.map(({ text }) => text).join('')
  const offsets = [line.start, ...characterEnds(shown).map(end => line.start + end)]
  if (line.endsParagraph) offsets.push(line.end)
  const distance = (offset: number) => Math.abs(caretPlace(line, offset).x - x)
  let nearest = line.start
  let least = Infinity
  for (const offset of offsets) {
    const away = distance(offset)
    if (away < least) {
      least = away
      nearest = offset
    }
  }
  return nearest
}

export const lineAt = (lines: readonly WrittenLine[], y: number): WrittenLine => {
  const distance = ({ middle }: WrittenLine) => Math.abs(middle - y)
  return lines.reduce((nearest, line) => (distance(line) < distance(nearest) ? line : nearest))
}

/** Where a word goes on in the next line, its place belongs to that one, unless the line's end was meant. */
export function lineOf(lines: readonly WrittenLine[], offset: number, meansEnd = false): WrittenLine {
  const fits = ({ start, end }: WrittenLine) => start <= offset && offset <= end
  // Spaces that a line doesn't show at its start belong to the line that follows them.
  return (meansEnd ? lines.find(fits) : lines.findLast(fits)) ?? lines.find(({ end }) => offset <= end) ?? lines.at(-1)!
}
