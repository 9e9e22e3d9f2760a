// Reads a stored page so that it can be drawn at once: with its pictures and fonts, but without its films and
// sounds, which may be a thousand times as large.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { storage } from '../../common/storage.ts'
import { readSlide } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'

const isFilmOrSound = ({ type }: { type: string }): boolean => /^(video|audio)\//.test(type)

/** Films and sounds stay references until `readPageMedia` brings them. Nothing when the revision or page is gone. */
export async function readStoredPage({
  deckId,
  revision,
  page,
}: Pick<PresentationFrame, 'deckId' | 'revision' | 'page'>): Promise<Slide | undefined> {
  if (!revision) return undefined
  const stored = await storage.presentationPage(deckId, revision, page, { files: false })
  return readSlide(await storage.files(stored, asset => !isFilmOrSound(asset)))
}

/** The record, or a part of it, with its films and sounds as well. */
export const readPageMedia = <T>(record: T): Promise<T> => storage.files(record)
