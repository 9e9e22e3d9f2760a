// The draft of a page that closes before it could be stored as usual. The next start puts it among the others.

import { localState, readLocal, storage } from '../../common/storage.ts'
import type { EditorDraft } from '../types.ts'
import { readDraftHead } from './records.ts'

const lateDraftKey = 'hanxing-editor-draft-v1'

/** A page that closes can wait for a preference, and for no other save. False when the draft can't be kept. */
export function keepLateDraft(draft: EditorDraft): boolean {
  const text = storage.textOf(draft)
  if (!text) return false
  try {
    localState.setItem(lateDraftKey, text)
    return true
  } catch {
    return false
  }
}

/** Puts the one that was kept among the others. */
export async function takeLateDraft(): Promise<void> {
  const draft = readLocal<unknown>(lateDraftKey, undefined)
  if (draft === undefined) return
  const head = readDraftHead(draft)
  if (head) {
    await storage.write(async access => {
      // The disk may have been full at the last start, and somebody has gone on from an older draft since.
      const stored = readDraftHead(await access.get('editorDrafts', head.key, { files: false }))
      if (!stored || stored.updated < head.updated) access.put('editorDrafts', head.key, draft)
    })
  }
  localState.removeItem(lateDraftKey)
}
