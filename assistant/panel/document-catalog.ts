// The stored documents in the order in which they are offered.

import type { DeckDetails } from '../../common/frames/presentation.ts'
import { normalize } from '../list/cues.ts'

const mostRecent = 3

export interface CatalogEntry {
  deck: DeckDetails
  /** As the search compares it. */
  title: string
}

export interface Catalog {
  /** All of them, sorted by title. */
  entries: CatalogEntry[]
  current?: CatalogEntry
  recent: CatalogEntry[]
  others: CatalogEntry[]
}

interface CatalogOptions {
  language: string
  /** The document that is played from. */
  currentId?: string
  /** The newest first; an id may stand there more than once. */
  history: readonly string[]
}

export function createCatalog(
  documents: readonly DeckDetails[],
  { language, currentId, history }: CatalogOptions,
): Catalog {
  const { compare } = new Intl.Collator(language, { numeric: true, sensitivity: 'base' })
  const entries = documents
    .toSorted((first, second) => compare(first.title, second.title))
    .map(deck => ({ deck, title: normalize(deck.title) }))
  const find = (id: string | undefined) => entries.find(({ deck }) => deck.deckId === id)
  const current = find(currentId)
  const recent = [...new Set(history)]
    .flatMap(id => find(id) ?? [])
    .filter(entry => entry !== current)
    .slice(0, mostRecent)
  const others = entries.filter(entry => entry !== current && !recent.includes(entry))
  return { entries, current, recent, others }
}

/** Titles that begin with the text come first. */
export function findDocuments(entries: readonly CatalogEntry[], text: string): CatalogEntry[] {
  const found = entries.filter(({ title }) => title.includes(text))
  const isFirst = ({ title }: CatalogEntry) => title.startsWith(text)
  return [...found.filter(isFirst), ...found.filter(entry => !isFirst(entry))]
}
