// One page from the editor as a presentation of its own, without the document that it came from.

import { deckDetailsKey } from '../../common/deck-records.ts'
import type { PresentationState } from '../../common/frames/presentation.ts'
import type { StorageTransaction } from '../../common/storage.ts'
import { revealMetadata } from '../../slides/sermon-outline.ts'
import type { PresentationDocument, Slide } from '../../slides/types.ts'

export interface QuickSlide {
  cue: { kind: 'presentation'; title: string; state: PresentationState }
  /** Stores the page inside the caller's transaction. */
  writeAssets(access: StorageTransaction): void
}

export function quickSlideSnapshot(slide: Slide, title: string): QuickSlide {
  const ids = { deckId: crypto.randomUUID(), revision: crypto.randomUUID() }
  const document: PresentationDocument = { ...ids, title, aspectRatio: slide.aspectRatio, slides: [slide] }
  const state: PresentationState = {
    kind: 'presentation',
    quickUse: true,
    ...ids,
    title,
    page: 1,
    pages: 1,
    ...revealMetadata(document),
  }
  return {
    cue: { kind: 'presentation', title, state },
    writeAssets(access) {
      access.put('presentations', ids.deckId, document)
      access.put('presentations', deckDetailsKey(ids.deckId), state)
    },
  }
}
