// Finds passages for a typed or spoken request: by their place, else by their words.

import type { Verse, VerseRange } from '../common/frames/scripture.ts'
import { books, normalizeText, parseReference, spokenReference } from './scripture.ts'

export interface FoundRange extends VerseRange {
  /** The search keys of the words that were found in the text. */
  highlights?: string[]
}

const maxRanges = 30

/** Chapter and verses without a book. */
const barePlace = /^([0-9]+)(?:\s*:\s*|\s+)([0-9]+)(?:\s*[-–—至到]\s*([0-9]+))?$/

function findPlaces(query: string): FoundRange[] | undefined {
  const [, chapter, first, last] = barePlace.exec(query) ?? []
  if (!chapter) return undefined
  const place = `${chapter}:${first}${last ? `-${last}` : ''}`
  return books
    .flatMap(({ id }) => {
      const found = parseReference(`${id} ${place}`)
      return found?.start ? [{ from: found.start.index, to: found.end.index }] : []
    })
    .slice(0, maxRanges)
}

/** The best matches first: the whole verse, its beginning, a part of it, then all the words anywhere. */
function findWords(query: string, verses: readonly Verse[]): FoundRange[] {
  const key = normalizeText(query)
  // Every verse contains an empty key.
  if (!key) return []
  const terms = query.split(/\s+/).map(normalizeText).filter(Boolean)
  const exact: FoundRange[] = []
  const starts: FoundRange[] = []
  const contains: FoundRange[] = []
  const allWords: FoundRange[] = []
  for (const { index, key: text } of verses) {
    const position = text.indexOf(key)
    const isWhole = position >= 0
    if (!isWhole && (terms.length < 2 || !terms.every(term => text.includes(term)))) continue
    const bucket = !isWhole ? allWords : text === key ? exact : position === 0 ? starts : contains
    if (bucket.length < maxRanges) bucket.push({ from: index, to: index, highlights: isWhole ? [key] : terms })
  }
  return [...exact, ...starts, ...contains, ...allWords].slice(0, maxRanges)
}

/** Up to 30 passages of the installed edition, whose verses are given. Fails for a reference that leads nowhere. */
export function findScriptureRanges(typed: string, verses: readonly Verse[]): FoundRange[] {
  // A place without its book and the words around a place are read before any search key is made.
  const query = typed.replace(/\p{Cf}/gu, '')
  const request = spokenReference(query).trim()
  const places = findPlaces(request)
  if (places) return places
  const found = parseReference(request)
  if (found?.error !== undefined) throw new Error(found.error)
  return found?.start ? [{ from: found.start.index, to: found.end.index }] : findWords(query, verses)
}
