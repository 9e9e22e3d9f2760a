// Breaks the text of one paragraph into lines. Neighbours of one run on one line stay one piece, measured and
// drawn together: letters that join or move closer need their neighbours.
import { characterEnds } from './characters.ts'
import type { FullTextStyle, TextContext } from './text-style.ts'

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

/** Latin letters are about half as wide as they are high. */
const narrowLetter = 0.5
/** Uneven text can lead the estimates astray; halving always arrives. */
const maxEstimates = 5
/** Sums of widths are a little off, and text may be exactly as wide as its box. */
const roundingError = 1e-6

export function createLineFlow(ctx: TextContext, wraps: boolean, startLine: (isFirst: boolean) => TextLine) {
  let line = startLine(true)
  const lines = [line]
  /** A marker alone is never left behind on its line. */
  let holdsText = false
  /** What follows goes to the next line. */
  let isFull = false
  let tokensInLastLine = 0

  function breakLine(): void {
    line = startLine(false)
    lines.push(line)
    holdsText = false
    isFull = false
  }

  function place(text: string, advance: number, { style, canvasFont, lineHeight }: RunLook): void {
    line.runs.push({ ...style, text, advance, canvasFont })
    line.width += advance
    line.height = Math.max(line.height, lineHeight)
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
   * Adds text of one run that may break after each of its tokens. Where the line is full, white space between
   * words goes away if asked; a token that is too wide for a whole line is broken between its characters.
   */
  function addText(
    text: string,
    tokenEnds: readonly number[],
    look: RunLook,
    { dropsSpaces = false }: { dropsSpaces?: boolean } = {},
  ): void {
    let ends = tokenEnds
    let first = 0
    while (first < ends.length) {
      const start = ends[first - 1] ?? 0
      let { next, advance } = isFull ? { next: first, advance: 0 } : measureFitting(text, ends, first, look.style.size)
      if (next === first) {
        const token = text.slice(start, ends[first])
        if (dropsSpaces && !token.trim()) {
          // Only text that follows may open a new line, or a space at the end would leave an empty one.
          isFull = holdsText
          first += 1
          continue
        }
        if (holdsText) {
          breakLine()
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
      place(text.slice(start, ends[next - 1]), advance, look)
      holdsText = true
      isFull = next < ends.length
      if (isFull) tokensInLastLine = next - first
      first = next
    }
  }

  return {
    lines,
    line: () => line,
    breakLine,
    addText,
    /** A list marker or a bullet. */
    addMarker: place,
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
