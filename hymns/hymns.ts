// The hymn library: the workspace, its records and its catalogs.

import type { HymnFormat, HymnFrame, LyricSection, ScorePage } from '../common/frames/hymn.ts'
import { $ } from '../common/ui-actions.ts'

export interface HymnWorkspaceOptions {
  loadScore(
    page: ScorePage,
    title: string,
    index: number,
    options?: { signal?: AbortSignal; revision?: string; retry?: boolean; localOnly?: boolean },
  ): Promise<HTMLElement>
  addHymn(destination: unknown): Promise<void>
  onChange(): void
  onFeedback(message: string): void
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

export interface HymnWorkspace {
  search(text: string, selectFirst?: boolean): void
  open(): Promise<void>
  current(): HymnFrame | undefined
  /** With `liveSnapshot` the state is the frame on air and is shown as it is. False when the song is gone. */
  restore(state: SavedHymn, searchQuery?: string, options?: { liveSnapshot?: boolean }): Promise<boolean>
  assistantSearch(query: string, format: HymnFormat, limit: number): Promise<HymnCue[]>
  slideCatalog(material: SongMaterial): Promise<SongCatalog>
  /** One song, or none when it no longer has the material. */
  slideMatches(query: { songId: string }, material: SongMaterial): Promise<SongMatch[]>
}

export function createHymnWorkspace(_options: HymnWorkspaceOptions): HymnWorkspace {
  return {
    search() {},
    async open() {
      // Those of the scripture mode say nothing about songs.
      for (const count of ['#book-count', '#selection-count']) $(count).textContent = ''
    },
    current: () => undefined,
    restore: async () => false,
    assistantSearch: async () => [],
    slideCatalog: async () => ({ songs: [], books: [] }),
    slideMatches: async () => [],
  }
}
