// The part of a verse that shows the words that were looked for.

import { normalizeText } from '../../../scripture/scripture.ts'

/** Shown before the first word that was found. */
const leadLength = 12

interface Piece {
  text: string
  isFound: boolean
}

interface Slice {
  start: number
  end: number
}

/** For each character of the search key, the character of the text that it comes from. */
function keySources(text: string): Slice[] {
  let start = 0
  return [...text].flatMap(character => {
    const source = { start, end: start + character.length }
    start = source.end
    return Array.from({ length: normalizeText(character).length }, () => source)
  })
}

/** The verse from shortly before the first of the terms, which are written as search keys. */
export function excerpt(text: string, terms: readonly string[] = []): Piece[] {
  const key = normalizeText(text)
  const sources = keySources(text)
  const found = terms
    .flatMap(term => {
      const index = term ? key.indexOf(term) : -1
      const [first, last] = [sources[index], sources[index + term.length - 1]]
      return first && last ? { start: first.start, end: last.end } : []
    })
    .sort((one, other) => one.start - other.start || other.end - one.end)

  let position = Math.max(0, (found[0]?.start ?? 0) - leadLength)
  const pieces: Piece[] = [{ text: position ? '…' : '', isFound: false }]
  for (const { start, end } of found) {
    if (start < position) continue
    pieces.push({ text: text.slice(position, start), isFound: false }, { text: text.slice(start, end), isFound: true })
    position = end
  }
  pieces.push({ text: text.slice(position), isFound: false })
  return pieces.filter(piece => piece.text)
}
