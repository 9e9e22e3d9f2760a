// The records of the hymn library, and what tells the operator's own hymnals. What frames carry of songs lies in
// common/frames/hymn.
import type { LyricSection, ScorePage } from '../common/frames/hymn.ts'

/** Keys of stored score pictures, one for each page. */
export interface HymnScores {
  numbered: string[]
  staff: string[]
}

/** A song as the library stores it; one with the id of a built-in song takes that song's place. */
export interface HymnSong {
  /** The hymnal, a colon and the number. */
  id: string
  /** Another one after every change. */
  revision: string
  book: string
  /** Digits, with 短歌 before them in the appendix of the hymnal `new`. */
  number: string
  title: string
  /** Printing and source. */
  source: string
  lyrics: LyricSection[]
  scores: HymnScores
}

/** A song of the hymnals that ship with the program: made anew by every page, never stored. */
export interface BuiltInSong extends HymnSong {
  /** The title printed on the score, where it differs. */
  scoreTitle?: string
  /** Who wrote it, a line each. */
  credits?: string
  /** The song's numbered score. */
  sourcePages: ScorePage[]
  lyricsFromScore: boolean
  lyricsReviewed: boolean
  /** What the words were compared with. */
  lyricsOnlineSource?: string
  lyricsMayBeIncomplete: boolean
}

/** A song of the catalog, wherever it comes from. */
export interface Song extends HymnSong, Partial<Omit<BuiltInSong, keyof HymnSong>> {
  /** Made for a saved frame whose song the catalog lacks: it can only be shown. */
  snapshotOnly?: true
}

/** A local edit of one format of a song. Its id is the song's with a colon and the format. */
export interface HymnOverride {
  id: string
  revision: string
  sections: LyricSection[] | ScorePage[]
}

/** A hymnal that the operator made. */
export interface UserHymnal {
  id: string
  title: string
}

export const userBookPrefix = 'user-hymnal-'

/** Hymnals that the operator fills song by song: nobody gives a number twice there. */
export const isPersonalBook = (id: string): boolean => id === 'custom' || id.startsWith(userBookPrefix)
