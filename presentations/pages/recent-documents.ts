// The documents that were opened last: they stand first wherever documents are offered.

import type { DeckDetails } from '../../common/frames/presentation.ts'
import { getLanguage } from '../../common/i18n.ts'
import { localState, readLocal } from '../../common/storage.ts'

const recentDocumentKey = 'hanxing-assistant-recent-documents-v1'
const mostRemembered = 12

/** The newest first. */
export function recentDocumentIds(): string[] {
  const ids = readLocal<unknown>(recentDocumentKey, [])
  return Array.isArray(ids) ? ids.filter(id => typeof id === 'string') : []
}

export function rememberDocument(deckId: string): void {
  const ids = recentDocumentIds()
  if (ids[0] === deckId) return
  const next = [deckId, ...ids.filter(id => id !== deckId)].slice(0, mostRemembered)
  try {
    localState.setItem(recentDocumentKey, JSON.stringify(next))
  } catch {
    // The document is then found among the others.
  }
}

/** Those opened last first, then by title with numbers as numbers; the example is last. */
export function inListOrder(decks: readonly DeckDetails[]): DeckDetails[] {
  const opened = recentDocumentIds()
  const { compare } = new Intl.Collator(getLanguage(), { numeric: true, sensitivity: 'base' })
  const place = ({ deckId }: DeckDetails) => {
    const index = opened.indexOf(deckId)
    return index < 0 ? opened.length : index
  }
  return decks.toSorted(
    (one, other) =>
      Number(one.example ?? false) - Number(other.example ?? false) ||
      place(one) - place(other) ||
      compare(one.title, other.title),
  )
}
