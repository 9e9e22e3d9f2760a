// The debounced autosave of drafts. They are written one after another, so that the last one stands in the end.

import { storage } from '../../common/storage.ts'
import type { DraftQueue, EditorDraft } from '../types.ts'

const quietMs = 800
/** Somebody who types without a pause has a draft all the same. */
const longestWaitMs = 5000

export function createDraftQueue(written: (draft: EditorDraft, isStored: boolean) => void): DraftQueue {
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: EditorDraft | undefined
  let running: Promise<void> | undefined
  let scheduledSince: number | undefined
  let unsaved: EditorDraft | undefined

  async function run(): Promise<void> {
    while (waiting) {
      const draft = waiting
      waiting = undefined
      const isStored = await storage
        .write(access => access.put('editorDrafts', draft.key, draft))
        .then(
          () => true,
          () => false,
        )
      if (isStored && unsaved === draft) unsaved = undefined
      written(draft, isStored)
    }
    running = undefined
  }

  function unschedule(): void {
    clearTimeout(timer)
    scheduledSince = undefined
  }

  const queue: DraftQueue = {
    schedule(draft) {
      clearTimeout(timer)
      unsaved = draft
      scheduledSince ??= performance.now()
      const longest = scheduledSince + longestWaitMs - performance.now()
      timer = setTimeout(() => queue.write(draft), Math.min(quietMs, longest))
    },
    write(draft) {
      unschedule()
      unsaved = draft
      waiting = draft
      running ??= run()
    },
    cancel() {
      unschedule()
      unsaved = waiting = undefined
    },
    unsaved: () => unsaved,
    async settled() {
      await running
    },
  }
  return queue
}
