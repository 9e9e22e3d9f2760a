// The hymn library: the workspace, its records and its catalogs.

import type { HymnFrame, LyricSection, ScorePage } from '../common/frames/hymn.ts'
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

export interface HymnWorkspace {
  search(text: string, selectFirst?: boolean): void
  open(): void
  current(): HymnFrame | undefined
  /** False when the song is no longer in the library. */
  restore(entry: { songId: string; songRevision?: string; sections?: LyricSection[] | ScorePage[] }): boolean
}

export function createHymnWorkspace(_options: HymnWorkspaceOptions): HymnWorkspace {
  return {
    search() {},
    open() {
      // Those of the scripture mode say nothing about songs.
      for (const count of ['#book-count', '#selection-count']) $(count).textContent = ''
    },
    current: () => undefined,
    restore: () => false,
  }
}
