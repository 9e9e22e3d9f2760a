// What a page is called in lists.

import { fieldsOf } from '../common/unchecked.ts'

const smallestTitleSize = 20
const longestTitle = 110
/** Lower edge of the upper half of a page, in page units. */
const upperHalf = { wide: 450, standard: 600 }
/** How far apart the pieces of a name are at most, and their baselines, as shares of their size. */
const widestGap = 2
const mostRaised = 0.3
/** Letters that are only slanted count as a little larger than those of an italic font. */
const sizeTolerance = 0.06
/** In a list without a heading, its first entry is the name, without the mark before it. */
const listMark = /^[\p{Co}•●○■□▪◆◇➢✓]$/u

type Fields = Record<string, unknown>

const isSeen = ({ kind, hidden, widget, tablePart }: Fields) => kind === 'text' && !hidden && !widget && !tablePart

const textOf = ({ text }: Fields) => (typeof text === 'string' ? text.trim().replace(/\s+/g, ' ') : '')

/** Only texts of a PDF have a baseline. */
const placeOf = ({ x, y, width, pdfBaseline, style }: Fields) => ({
  start: Number(x),
  end: Number(x) + Number(width),
  baseline: Number(y) + Number(pdfBaseline),
  size: Number(fieldsOf(style).size),
})

/** How far apart two texts of one size stand on their line, as a share of it. */
function gapBetween(text: Fields = {}, next: Fields = {}): number {
  const [before, after] = [placeOf(text), placeOf(next)]
  const isOnLine =
    Math.abs(after.size - before.size) < sizeTolerance * before.size &&
    Math.abs(after.baseline - before.baseline) < mostRaised * before.size &&
    // A shadow is a text of its own.
    after.start > (before.start + before.end) / 2
  return isOnLine ? (after.start - before.end) / before.size : Infinity
}

/** A line of a PDF comes in pieces, one for each font. */
function wholeName(piece: Fields, texts: readonly Fields[]): string {
  const isListMark = (place: number) => listMark.test(textOf(texts[place] ?? {}))
  const goesOn = (place: number) =>
    gapBetween(texts[place - 1], texts[place]) < widestGap && !isListMark(place - 1) && !isListMark(place)
  let first = texts.indexOf(piece)
  let end = first + 1
  while (goesOn(first)) first--
  while (goesOn(end)) end++
  const name = texts
    .slice(first, end)
    .map((text, index, line) => (gapBetween(line[index - 1], text) > 0 ? ' ' : '') + textOf(text))
    .join('')
    .trim()
  return name.length > longestTitle ? textOf(piece) : name
}

/** An imported slide has no title of its own: the largest text of its upper half stands in. */
export function slideTitle(page: unknown): string {
  const slide = fieldsOf(page)
  if (typeof slide.title === 'string' && slide.title.trim()) return slide.title
  if (!slide.sourceMode || !Array.isArray(slide.elements)) return ''
  const bottom = slide.aspectRatio === '4:3' ? upperHalf.standard : upperHalf.wide
  const texts = slide.elements.map(fieldsOf).filter(isSeen)
  let best: { piece: Fields; size: number; y: number } = { piece: {}, size: 0, y: 0 }
  for (const piece of texts) {
    const { y } = piece
    const { size } = fieldsOf(piece.style)
    const text = textOf(piece)
    if (typeof y !== 'number' || y < 0 || y > bottom) continue
    if (typeof size !== 'number' || size < smallestTitleSize) continue
    if (text.length > longestTitle || !/\p{L}/u.test(text)) continue
    if (size > best.size || (size === best.size && y < best.y)) best = { piece, size, y }
  }
  return wholeName(best.piece, texts)
}
