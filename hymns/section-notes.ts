// The names and speaker display notes that the operator has given to a song's sections, as they are stored.
import type { LyricSection } from '../common/frames/hymn.ts'
import { localState, readLocal } from '../common/storage.ts'
import { carryNotes } from './lyrics.ts'

export interface SectionNotes {
  cueLabel: string
  stageNote: string
}

/** `source` is the signature of the words that the entries were given to. */
interface NotesRecord {
  source: string
  entries: SectionNotes[]
  /** Sections whose words were corrected since. Who has joined two by mistake parts them again. */
  former?: LyricSection[]
}

/** Where the operator's credits of a song are stored. */
export const creditsKey = (songId: string): string => `hanxing-hymn-credits-v1:${songId}`

const notesKey = (songId: string): string => `hanxing-lyric-cues-v1:${songId}`

/** Stored records hold it, so its form must never change. */
export const linesSignature = (sections: readonly LyricSection[]): string =>
  JSON.stringify(sections.map(({ lines }) => lines))

export function saveSectionNotes(
  songId: string,
  source: string,
  entries: SectionNotes[],
  former?: LyricSection[],
): void {
  localState.setItem(notesKey(songId), JSON.stringify({ source, entries, former } satisfies NotesRecord))
}

const readRecord = (songId: string) => readLocal<Partial<NotesRecord>>(notesKey(songId), {})

/** Nothing while a line differs from the words that the entries were given to. */
export function readSectionNotes(songId: string, source: string): SectionNotes[] | undefined {
  const record = readRecord(songId)
  return record.source === source && Array.isArray(record.entries) ? record.entries : undefined
}

/** Corrected words keep the names and notes. */
export function carrySectionNotes(
  songId: string,
  former: readonly LyricSection[],
  corrected: readonly LyricSection[],
): void {
  const entries = readSectionNotes(songId, linesSignature(former))
  if (!entries) return
  const noted = former.map((section, index) => ({ ...section, ...entries[index] }))
  const { sections, gone } = carryNotes(noted, corrected, readRecord(songId).former)
  const carried = sections.map(({ cueLabel = '', stageNote = '' }) => ({ cueLabel, stageNote }))
  saveSectionNotes(songId, linesSignature(corrected), carried, gone)
}
