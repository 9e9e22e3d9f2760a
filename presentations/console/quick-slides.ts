// One page from the editor as a presentation of its own, without the document that it came from.

import { deckDetailsKey } from '../../common/deck-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { StorageTransaction } from '../../common/storage.ts'
import { deckDetails } from '../../slides/deck-details.ts'
import type { Slide } from '../../slides/types.ts'

export interface QuickSlide {
  cue: { kind: 'presentation'; title: string; state: PresentationFrame }
  /** Stores the page inside the caller's transaction. */
  writeAssets(access: StorageTransaction): void
}

export function quickSlideSnapshot(slide: Slide, title: string): QuickSlide {
  const deckId = crypto.randomUUID()
  const document = { deckId, revision: crypto.randomUUID(), title, aspectRatio: slide.aspectRatio, slides: [slide] }
  const state: PresentationFrame = { ...deckDetails(document), quickUse: true }
  return {
    cue: { kind: 'presentation', title, state },
    writeAssets(access) {
      access.put('presentations', deckId, document)
      access.put('presentations', deckDetailsKey(deckId), state)
    },
  }
}
