// The last frames that were on the screens, as they are kept for the next start.

import type { Frame } from '../../common/frames/live-state.ts'
import type { VerseRange } from '../../common/frames/scripture.ts'
import { t } from '../../common/i18n.ts'
import { followed } from '../../common/signals.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { setFeedback } from '../../common/ui-actions.ts'
import { panelState } from '../../scripture/console.ts'
import { type RecentEntry, readRecentEntries, recentEntryOf, withRecentEntry, writtenEntries } from './entries.ts'

const recentKey = 'hanxing-recent-v1'

const recent = followed<{ entries: readonly RecentEntry[] }>({
  entries: readRecentEntries(readLocal<unknown>(recentKey, [])),
})

export const recentEntries = (): readonly RecentEntry[] => recent.entries

/** Fails when they can't be stored. */
function keep(entries: readonly RecentEntry[]): void {
  localState.setItem(recentKey, JSON.stringify(writtenEntries(entries)))
  recent.entries = entries
}

/** Answers whether the list can be relied on: false when the frame can't be remembered. */
export function rememberRecent(state: Frame, cleared = false): boolean {
  if (state.kind === 'video' || state.kind === 'countdown') return true
  const entry = recentEntryOf(state, cleared)
  if (!entry) return false
  try {
    keep(withRecentEntry(recent.entries, entry))
    return true
  } catch {
    setFeedback(t('无法保存最近投影记录，请检查浏览器的本地存储。'))
    return false
  }
}

/** Remembers passages of the active edition that leave the screens as a queue. */
export function rememberQueue(ranges: VerseRange[], cleared: boolean): boolean {
  const { bibleEdition } = panelState
  return rememberRecent(
    {
      kind: 'scripture',
      ranges,
      queue: true,
      bibleVersion: bibleEdition?.id,
      scriptureRevision: bibleEdition?.revision,
    },
    cleared,
  )
}

/** A document left the library, so nothing can reopen it. */
export function forgetRecentDocument(deckId: string): void {
  const kept = recent.entries.filter(entry => entry.kind !== 'presentation' || entry.deckId !== deckId)
  try {
    keep(kept)
  } catch {
    // Reopening the entry then says that the document is gone.
  }
}
