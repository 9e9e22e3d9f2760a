// The two saved lists of the same-screen passages: the draft that waits for the push, and the queue last
// set on the screens. Both hold positions in the verse list of one edition.

import type { BibleEdition, Verse, VerseRange } from '../../common/frames/scripture.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { scripturePreferenceKey } from '../bible-versions.ts'
import { rangesOf } from '../ranges.ts'

const draftKey = 'hanxing-same-screen-draft-v1'
const queueKey = 'hanxing-draft-queue-v1'

interface SavedDraft {
  revision: number | string
  ranges: VerseRange[]
}

const isUsable = (verses: readonly Verse[]) => (range: VerseRange) =>
  rangesOf(range).length > 0 && verses[range.from] !== undefined && verses[range.to] !== undefined

/** The draft of the last run, unless the edition's text was replaced since. */
export function readSameScreenDraft(edition: BibleEdition, verses: readonly Verse[]): VerseRange[] | undefined {
  const saved = readLocal<Partial<SavedDraft> | null>(scripturePreferenceKey(draftKey, edition), null)
  if (saved?.revision !== edition.revision || !Array.isArray(saved.ranges)) return undefined
  return saved.ranges.length && saved.ranges.every(isUsable(verses)) ? saved.ranges : undefined
}

/** Nothing when no list was ever saved. */
export function readDraftQueue(edition: BibleEdition, verses: readonly Verse[]): VerseRange[] | undefined {
  const saved = readLocal<unknown>(scripturePreferenceKey(queueKey, edition), null)
  return Array.isArray(saved) ? saved.filter(isUsable(verses)) : undefined
}

/** Fails when the preference cannot be saved. */
export function storeSameScreenDraft(edition: BibleEdition | undefined, ranges: VerseRange[] | undefined): void {
  const key = scripturePreferenceKey(draftKey, edition)
  if (!ranges) localState.removeItem(key)
  else localState.setItem(key, JSON.stringify({ revision: edition?.revision, ranges }))
}

/** Fails when the preference cannot be saved. */
export function storeDraftQueue(edition: BibleEdition | undefined, ranges: VerseRange[]): void {
  localState.setItem(scripturePreferenceKey(queueKey, edition), JSON.stringify(ranges))
}
