// What the rail remembers of each group while a document is open: the page last chosen in it, and how far its pages
// were scrolled.

import type { Editor, PageOperations } from '../types.ts'
import { groupOf } from './page-label.ts'

export interface PageChoices extends Pick<PageOperations, 'storedGroupPage'> {
  /** The current page is the chosen one of its group. */
  remember(): void
  readonly scroll: Map<string, number>
  forget(): void
}

export function createPageChoices({ session }: Editor): PageChoices {
  const chosen = new Map<string, string | undefined>()
  const scroll = new Map<string, number>()
  return {
    scroll,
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
    },
  }
}
