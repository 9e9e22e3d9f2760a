// What lists and panels know of a document without loading it. Pages store it, and so does the host for cloud copies.
import { groupNavigation } from '../common/deck-records.ts'
import type { DeckDetails } from '../common/frames/presentation.ts'
import { revealMetadata } from './sermon-outline/counts.ts'
import type { PresentationDocument } from './types.ts'

export type StoredDocument = PresentationDocument & { deckId: string; revision: string }

export function deckDetails(document: StoredDocument): DeckDetails {
  const { deckId, revision, title, slides, sourceHash, importSource } = document
  return {
    kind: 'presentation',
    deckId,
    revision,
    title,
    page: 1,
    pages: slides.length,
    sourceHash,
    imported: Boolean(importSource),
    groups: groupNavigation(document),
    ...revealMetadata(document),
  }
}
