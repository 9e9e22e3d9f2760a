// The documents that were opened last: they stand first wherever documents are offered.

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
