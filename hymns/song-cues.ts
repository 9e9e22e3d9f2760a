// The names and speaker display notes that the operator has given to a song's sections, as they are stored.
import type { LyricSection } from '../common/frames/hymn.ts'
import { localState, readLocal } from '../common/storage.ts'

export interface CueEntry {
  cueLabel: string
  stageNote: string
}

/** `source` is the signature of the words that the entries were given to. */
interface CueRecord {
  source: string
  entries: CueEntry[]
}

const cuesKey = (songId: string): string => `hanxing-lyric-cues-v1:${songId}`

/** Stored records hold it, so its form must never change. */
export const linesSignature = (sections: readonly LyricSection[]): string =>
  JSON.stringify(sections.map(({ lines }) => lines))

export function saveCues(songId: string, source: string, entries: CueEntry[]): void {
  localState.setItem(cuesKey(songId), JSON.stringify({ source, entries } satisfies CueRecord))
}

/** Nothing while a line differs from the words that the entries were given to. */
export function readCues(songId: string, source: string): CueEntry[] | undefined {
  const record = readLocal<Partial<CueRecord>>(cuesKey(songId), {})
  return record.source === source && Array.isArray(record.entries) ? record.entries : undefined
}

/** Corrected words keep the names and notes, unless sections have come or gone. */
export function carryCues(songId: string, former: readonly LyricSection[], corrected: readonly LyricSection[]): void {
  const entries = readCues(songId, linesSignature(former))
  if (entries && former.length === corrected.length) saveCues(songId, linesSignature(corrected), entries)
}
