// Breaks the text of one paragraph into lines. Neighbours of one run on one line stay one piece, measured and
// drawn together: letters that join or move closer need their neighbours.
import { characterEnds } from './characters.ts'
import type { FullTextStyle, TextContext } from './text-style.ts'
import { tokenEnds } from './tokens.ts'

export interface LineRun extends FullTextStyle {
  text: string
  advance: number
  canvasFont: string
}

export interface TextLine {
  /** In drawing order. */
  runs: LineRun[]
  /** From the left inset of its column. */
  start: number
  /** The room from `start` on. */
  limit: number
  width: number
  height: number
  align: 'left' | 'center' | 'right'
  direction?: 'ltr' | 'rtl'
  before: number
  after: number
}

/** What the pieces of one run have in common. */
export interface RunLook {
  style: FullTextStyle
  canvasFont: string
  lineHeight: number
}

interface Piece {
  text: string
  advance: number
  look: RunLook
}

/** Latin letters are about half as wide as they are high. */
const narrowLetter = 0.5
/** Uneven text can lead the estimates astray; halving always arrives. */
const maxEstimates = 5
/** Sums of widths are a little off, and text may be exactly as wide as its box. */
const roundingError = 1e-6

export function createLineFlow(ctx: TextContext, wraps: boolean, startLine: (isFirst: boolean) => TextLine) {
  let line = startLine(true)
  const lines = [line]
  /** Of the runs of the line. */
  let looks: RunLook[] = []
  let markers = 0
  /** A marker alone is never left behind on its line. */
  let holdsText = false
  /** What follows goes to the next line. */
  let isFull = false
  let tokensInLastLine = 0

  function breakLine(): void {
    line = startLine(false)
    lines.push(line)
    looks = []
    markers = 0
    holdsText = false
    isFull = false
  }

  function place(text: string, advance: number, look: RunLook): void {
    const { style, canvasFont, lineHeight } = look
    line.runs.push({ ...style, text, advance, canvasFont })
    looks.push(look)
    line.width += advance
    line.height = Math.max(line.height, lineHeight)
  }

  function takeLast(): Piece {
    const { text, advance } = line.runs.pop()!
    const look = looks.pop()!
    line.width -= advance
    line.height = Math.max(0, ...looks.map(({ lineHeight }) => lineHeight))
    return { text, advance, look }
  }

  /** How wide the beginning of a piece is, whatever font is set for the text that comes next. */
  function startWidth({ text, advance, look }: Piece, length: number): number {
    if (length === 0) return 0
    const { font } = ctx
    ctx.font = look.canvasFont
    const share = ctx.measureText(text.slice(0, length)).width / ctx.measureText(text).width
    ctx.font = font
    return advance * share
  }

  /** Takes the beginning of a word from the end of the line, when the next run goes on with it. */
  function takeWordStart(next: string): Piece[] {
    const written = line.runs.slice(markers).map(run => run.text)
    const { length } = written.join('')
    const start = tokenEnds(written.join('') + next).findLast(end => end <= length) ?? 0
    const word: Piece[] = []
    let missing = start > 0 ? length - start : 0
    while (missing > 0) {
      const piece = takeLast()
      const { text, advance, look } = piece
      const kept = Math.max(0, text.length - missing)
      const width = startWidth(piece, kept)
      if (kept > 0) place(text.slice(0, kept), width, look)
      word.unshift({ text: text.slice(kept), advance: advance - width, look })
      missing -= text.length - kept
    }
    return word
  }

  /**
   * White space at the end of a full line takes no room, or it would push the words of the line aside. In a line
   * that reads from the right it would be drawn in their place.
   */
  const hangsSpaces = () => line.direction !== 'rtl'

  /** Ends the line between two runs. */
  function wrapBefore(next: string): void {
    const word = takeWordStart(next)
    if (hangsSpaces() && /\s$/.test(line.runs.at(-1)!.text)) {
      const piece = takeLast()
      place(piece.text, startWidth(piece, piece.text.trimEnd().length), piece.look)
    }
    breakLine()
    for (const { text, advance, look } of word) place(text, advance, look)
    holdsText = word.length > 0
  }

  /** How many tokens after `first` the line can take, and how wide they are together. */
  function measureFitting(text: string, ends: readonly number[], first: number, size: number) {
    const start = ends[first - 1] ?? 0
    const widthUpTo = (next: number) => ctx.measureText(text.slice(start, ends[next - 1])).width
    if (!wraps) return { next: ends.length, advance: widthUpTo(ends.length) }

    const room = line.limit - line.width
    let fitting = { next: first, advance: 0 }
    let tooMany = ends.length + 1
    let estimate = tokensInLastLine || Math.floor(room / (size * narrowLetter))
    for (let tries = 0; fitting.next + 1 < tooMany; tries++) {
      const next = Math.min(Math.max(first + estimate, fitting.next + 1), tooMany - 1)
      const advance = widthUpTo(next)
      if (advance > room + roundingError) tooMany = next
      else fitting = { next, advance }
      estimate =
        tries < maxEstimates
          ? Math.floor((room / advance) * (next - first)) || 0
          : Math.floor((fitting.next + tooMany) / 2) - first
    }
    return fitting
  }

  /**
   * Adds text of one run that may break after each of its tokens. Where the line is full, white space hangs over;
   * a token that is too wide for a whole line is broken between its characters.
   */
  function addText(text: string, look: RunLook): void {
    let ends = wraps ? tokenEnds(text) : [text.length]
    let first = 0
    while (first < ends.length) {
      const start = ends[first - 1] ?? 0
      let { next, advance } = isFull ? { next: first, advance: 0 } : measureFitting(text, ends, first, look.style.size)
      if (next === first) {
        const token = text.slice(start, ends[first])
        if (!token.trim()) {
          // Only text that follows may open a new line, or a space at the end would leave an empty one.
          isFull = holdsText
          if (holdsText && hangsSpaces()) line.runs.at(-1)!.text += token
          first += 1
          continue
        }
        if (holdsText) {
          if (first === 0 && !isFull) wrapBefore(token)
          else breakLine()
          continue
        }
        const characters = characterEnds(token)
        if (characters.length > 1) {
          ends = [...ends.slice(0, first), ...characters.map(end => start + end), ...ends.slice(first + 1)]
          continue
        }
        next = first + 1
        advance = ctx.measureText(token).width
      }
      const placed = text.slice(start, ends[next - 1])
      isFull = next < ends.length
      if (isFull) {
        tokensInLastLine = next - first
        const words = placed.trimEnd()
        if (words.length < placed.length && hangsSpaces()) advance = ctx.measureText(words).width
      }
      place(placed, advance, look)
      holdsText = true
      first = next
    }
  }

  return {
    lines,
    line: () => line,
    breakLine,
    addText,
    /** A list marker or a bullet. */
    addMarker(text: string, advance: number, look: RunLook): void {
      place(text, advance, look)
      markers += 1
    },
    /** A gap of its own width; false when the line has no room for it. */
    addGap(text: string, advance: number, look: RunLook): boolean {
      if (wraps && (isFull || line.width + advance > line.limit)) return false
      place(text, advance, look)
      holdsText = true
      return true
    },
  }
}

export type LineFlow = ReturnType<typeof createLineFlow>
