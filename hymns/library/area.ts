// What the parts of the hymn library share: the workspace's state, and what each may ask of the others.

import type { HymnFormat, HymnFrame, LyricSection, ScorePage } from '../../common/frames/hymn.ts'
import type { FeedbackState } from '../../common/ui-actions.ts'
import type { Song } from '../records.ts'
import type { HymnState } from './state.ts'

export interface HymnWorkspaceOptions {
  /** The element of one score page. */
  loadScore(
    page: ScorePage,
    title: string,
    index: number,
    options?: { signal?: AbortSignal; revision?: string; retry?: boolean; localOnly?: boolean },
  ): Promise<HTMLElement>
  /** Hands the current song to the playback assistant. */
  addHymn(destination: unknown): Promise<void>
  /** Shows the message in the console's general line. A success goes by itself. */
  onFeedback(message: string, state?: FeedbackState): void
}

/** A frame or an entry of the recent list. Older ones may name no song, only its hymnal. */
export type SavedHymn = Partial<Omit<HymnFrame, 'kind'>> & { bookId?: string }

/** A song for the playback assistant. */
export interface HymnCue {
  kind: 'hymn'
  title: string
  state: HymnFrame
}

/** What slides are made from. */
export type SongMaterial = 'lyrics' | 'score'

/** The songs that have the material, and their hymnals. */
export interface SongCatalog {
  /** `pages` counts the slides that the song gives. */
  songs: { id: string; bookId: string; title: string; pages: number }[]
  books: { id: string; title: string }[]
}

export interface SongMatch {
  title: string
  /** The hymnal's name. */
  book: string
  format: HymnFormat
  sections: LyricSection[] | ScorePage[]
}

/** What the parts do for each other. */
export interface HymnCalls {
  /**
   * Reads hymnals and library anew, and ends when the newest load is shown. Never fails: what could not be read is
   * told in the library pane.
   */
  load(): Promise<void>
  /** Waits for the catalog, and starts its first load when nobody has. */
  loaded(): Promise<void>

  /** Draws both panes. Does nothing in another mode. */
  render(): void

  /** Makes the song the selection, in the format or the nearest one that it has. `keepBook` leaves the hymnal. */
  select(song: Song, format?: HymnFormat, options?: { keepBook?: boolean }): void
  /** The same for what comes back by itself: a choice that the operator has made meanwhile stays. */
  reselect: HymnCalls['select']
  /** Selects the song in the format, in which newly selected songs then show as well. */
  preferFormat(song: Song, format: HymnFormat): void
  /** The selected song has another record: shows that one in the same way. */
  replaceSelected(song: Song): void
  /** It comes back with the next start of the page. */
  saveSelection(): void
  /** Nothing is selected any more. The caller draws. */
  deselect(): void
  /** Leaves the chosen hymnal as it is when there is none with the id. */
  setChosenBook(id: string): void
  /** Opens a hymnal's list, with nothing selected. */
  browseBook(id: string): void
  collectionLabel(id: string): string
  /** Empties the search, here and in the console's search box. The caller draws. */
  clearQuery(): void
  toggleFavorite(song: Song): void

  /** The personal hymn dialog: to add a hymn, or to rename the one given. */
  showCustomForm(song?: Song): void
  /** Asks whether to delete the personal hymn. */
  confirmDeletion(song: Song): void
}

interface HymnArea extends Readonly<HymnCalls> {
  readonly options: HymnWorkspaceOptions
  readonly state: HymnState
}

/** A part is given what it needs of the others, and no more. */
export type Given<Names extends keyof HymnArea> = Pick<HymnArea, Names>
