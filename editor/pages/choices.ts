// What the rail remembers while a document is open: of each group the page last chosen in it and how far its pages were
// scrolled, and which pages have come in since the last choice.

import type { Editor, PageOperations } from '../types.ts'
import { groupOf } from './page-label.ts'

export interface PageChoices extends Pick<PageOperations, 'storedGroupPage'> {
  /** The current page is the chosen one of its group. */
  remember(): void
  readonly scroll: Map<string, number>
  /** The ids of the pages that have come in since the operator last chose a page or a group. */
  readonly inserted: Set<string>
  forget(): void
}

export function createPageChoices({ session }: Editor): PageChoices {
  const chosen = new Map<string, string | undefined>()
  const scroll = new Map<string, number>()
  const inserted = new Set<string>()
  return {
    scroll,
    inserted,
    remember() {
      const slide = session.slide()
      if (slide) chosen.set(groupOf(slide), slide.flowPageId)
    },
    storedGroupPage(id) {
      const pages = session.model?.slides.filter(slide => groupOf(slide) === id) ?? []
      return pages.find(({ flowPageId }) => flowPageId === chosen.get(id)) ?? pages[0]
    },
    forget() {
      chosen.clear()
      scroll.clear()
      inserted.clear()
    },
  }
}
