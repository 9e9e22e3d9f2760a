// The records of scripture that every area shares: verses, editions and the frame that shows them.
import type { TextAppearance } from './text-appearance.ts'

type LanguageTag = 'zh-CN' | 'zh-TW' | 'en' | 'ko'

/** One row of an edition; the order of the fields is fixed, since frames are compared as JSON text. */
export interface Verse {
  id: string
  chapter: number
  number: number
  text: string
  /** Position in the edition's flat verse list. */
  index: number
  /** The text as the search compares it. */
  key: string
  bibleVersion: string
  scriptureRevision: number | string
  bookName: string
  language: LanguageTag
  /** Only on a row that carries several verse numbers. */
  endNumber?: number
  /** What the verse is called in place of its numbers. No edition sets it. */
  label?: string
}

/** One book of the canon with the verses of an edition. */
export interface Book {
  id: string
  /** Full and short name in simplified Chinese. */
  name: string
  short: string
  testament: 'old' | 'new'
  /** What people type for the book, besides its names in the other languages. */
  aliases: readonly string[]
  /** By chapter number, in ascending order. */
  chapters: Map<number, Verse[]>
}

/** Inclusive positions in the flat verse list of one edition and revision. */
export interface VerseRange {
  from: number
  to: number
}

export interface BibleEdition {
  id: string
  title: string
  language: LanguageTag
  file: string
  sha256: string
  revision: number | string
  /** Its rows only stand in for a text that was not found. */
  sample?: boolean
}

export type VerseLayout = 'per-verse' | 'continuous'
export type ComparisonLayout = 'stacked' | 'columns'

export interface ScriptureTranslation {
  version: string
  language: LanguageTag
  groups: Verse[][]
}

/** One or several passages, as cues, the preview and the theme passage keep them. */
export interface ScripturePassage {
  title?: string
  ranges?: VerseRange[]
  groups?: Verse[][]
  queue?: boolean
  bibleVersion?: string
  /** Absent means 6, the stamp of the first edition. */
  scriptureRevision?: number | string
  pattern?: string
  textZoom?: number
  scriptureStyle?: TextAppearance | null
  scriptureVerseLayout?: VerseLayout
  scriptureTranslations?: ScriptureTranslation[]
  scriptureComparisonLayout?: ComparisonLayout
  manualEditId?: string
  sermonTopicId?: string
  scroll?: number
}

export interface ScriptureFrame extends ScripturePassage {
  kind: 'scripture'
}
