// Writes drafts one after another, so that the last one stands in the end.

import { storage } from '../../common/storage.ts'
import type { DraftQueue, EditorDraft } from '../types.ts'

const quietMs = 800

export function createDraftQueue(written: (draft: EditorDraft, isStored: boolean) => void): DraftQueue {
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: { draft: EditorDraft; isSilent: boolean } | undefined
  let running: Promise<void> | undefined

  async function run(): Promise<void> {
    while (waiting) {
      const { draft, isSilent } = waiting
      waiting = undefined
      const isStored = await storage
        .write(access => access.put('editorDrafts', draft.key, draft))
        .then(
          () => true,
          () => false,
        )
      if (!isSilent || !isStored) written(draft, isStored)
    }
    running = undefined
  }

  const queue: DraftQueue = {
    schedule(draft) {
      clearTimeout(timer)
      timer = setTimeout(() => queue.write(draft), quietMs)
    },
    write(draft, isSilent = false) {
      clearTimeout(timer)
      waiting = { draft, isSilent }
      running ??= run()
    },
    cancel() {
      clearTimeout(timer)
      waiting = undefined
    },
    async settled() {
      await running
    },
  }
  return queue
}
