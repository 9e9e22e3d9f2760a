// The hymn library: the workspace, its records and its catalogs.

import type { HymnFormat, HymnFrame } from '../common/frames/hymn.ts'
import { $ } from '../common/ui-actions.ts'
import type { HymnCue, HymnWorkspaceOptions, SavedHymn, SongCatalog, SongMatch, SongMaterial } from './hymns/area.ts'

export type {
  HymnCue,
  HymnWorkspaceOptions,
  SavedHymn,
  SongCatalog,
  SongMatch,
  SongMaterial,
} from './hymns/area.ts'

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
