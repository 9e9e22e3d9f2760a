// Stores what the editor hands back, under a new revision.

import { deckDetailsKey, deckSnapshotKey } from '../../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { deckDetails } from '../../../slides/deck-details.ts'
import type { PresentationDocument } from '../../../slides/types.ts'

/**
 * Fails when the document has changed since the editor opened it. The screens go on drawing the revision that they
 * show: when the save replaces it, it stays beside the new one.
 */
export async function storeSaved(
  document: PresentationDocument,
  page: number,
  readLive: () => PresentationFrame | undefined,
): Promise<DeckDetails> {
  const deckId = document.deckId ?? crypto.randomUUID()
  const saved = { ...document, deckId, revision: crypto.randomUUID(), speaker: document.speaker || '' }
  const details = { ...deckDetails(saved), page }
  await storage.write(async access => {
    // Its files stay references: they are neither read nor sent again.
    const stored = (await access.get('presentations', deckId, { files: false })) as PresentationDocument | undefined
    if (stored?.revision !== document.revision) throw new Error(t('文档已经在别处更新，请关闭编辑器后重新打开。'))
    // The service goes on while the document is being stored.
    const live = readLive()
    if (stored && live?.deckId === deckId && live.revision === stored.revision) {
      access.put('presentations', deckSnapshotKey(deckId), stored)
    }
    // The playback assistant may have changed its list meanwhile.
    const { liveQueue = document.liveQueue, liveQueueVersion = document.liveQueueVersion } = stored ?? {}
    access.put('presentations', deckId, { ...saved, liveQueue, liveQueueVersion })
    access.put('presentations', deckDetailsKey(deckId), details)
  })
  return details
}
