// The small things that everybody asks of a document's records.

import { deckDetailsKey } from '../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import { type StorageClient, storage } from '../../common/storage.ts'
import type { Slide, SlideMediaItem } from '../../slides/types.ts'

/** Nothing for a document that isn't there, and for the mark of one that was deleted while it was the last frame. */
export function readDeckDetails(value: unknown): DeckDetails | undefined {
  const details = value as Partial<DeckDetails> | null | undefined
  return typeof details?.deckId === 'string' ? (details as DeckDetails) : undefined
}

/** The details as the library has them now. */
export async function readDetails(
  deckId: string,
  reader: Pick<StorageClient, 'get'> = storage,
): Promise<DeckDetails | undefined> {
  return readDeckDetails(await reader.get('presentations', deckDetailsKey(deckId), { files: false }))
}

/** The documents that lists offer, and the keys of all records beside them. */
export async function listDocuments(): Promise<{ keys: Set<string>; documents: DeckDetails[] }> {
  const [names, records] = await Promise.all([
    storage.keys('presentations'),
    storage.all('presentations', deckDetailsKey(''), { files: false }),
  ])
  const keys = new Set(names)
  const documents = records
    .map(readDeckDetails)
    .filter(details => details !== undefined)
    .filter(({ deckId, quickUse }) => !quickUse && keys.has(deckId))
  return { keys, documents }
}

/** Of several media on a page the one with that index; the main one has 0. */
export function mediaAt(slide: Slide | undefined, index = 0): SlideMediaItem | undefined {
  return (index > 0 && slide?.additionalMedia?.[index - 1]) || (slide?.media ?? undefined)
}

/** The number of the linked page in the state's revision, 0 when there is none. */
export async function resolveSlideLink({ deckId, revision }: PresentationFrame, target: string): Promise<number> {
  if (!revision || !target) return 0
  const outline = await storage.presentationOutline(deckId, revision)
  return (outline?.slides.findIndex(({ flowPageId }) => flowPageId === target) ?? -1) + 1
}
