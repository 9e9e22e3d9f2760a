// The names and speaker display notes that the operator has given to a song's sections, as they are stored.
import type { LyricSection } from '../common/frames/hymn.ts'
import { localState, readLocal } from '../common/storage.ts'

export interface SectionNotes {
  cueLabel: string
  stageNote: string
}

/** `source` is the signature of the words that the entries were given to. */
interface NotesRecord {
  source: string
  entries: SectionNotes[]
}

/** Where the operator's credits of a song are stored. */
export const creditsKey = (songId: string): string => `hanxing-hymn-credits-v1:${songId}`

const notesKey = (songId: string): string => `hanxing-lyric-cues-v1:${songId}`

/** Stored records hold it, so its form must never change. */
export const linesSignature = (sections: readonly LyricSection[]): string =>
  JSON.stringify(sections.map(({ lines }) => lines))

export function saveSectionNotes(songId: string, source: string, entries: SectionNotes[]): void {
  localState.setItem(notesKey(songId), JSON.stringify({ source, entries } satisfies NotesRecord))
}

/** Nothing while a line differs from the words that the entries were given to. */
export function readSectionNotes(songId: string, source: string): SectionNotes[] | undefined {
  const record = readLocal<Partial<NotesRecord>>(notesKey(songId), {})
  return record.source === source && Array.isArray(record.entries) ? record.entries : undefined
}

/** Corrected words keep the names and notes, unless sections have come or gone. */
export function carrySectionNotes(
  songId: string,
  former: readonly LyricSection[],
  corrected: readonly LyricSection[],
): void {
  const entries = readSectionNotes(songId, linesSignature(former))
  if (entries && former.length === corrected.length) saveSectionNotes(songId, linesSignature(corrected), entries)
}
