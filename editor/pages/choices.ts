// What the rail remembers while a document is open: of each group the page last chosen in it and how far its pages were
// scrolled, and which pages have come in since the last choice.

import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { groupOf } from './page-label.ts'

const chosen = new Map<string, string | undefined>()

/** How far the pages of each group were scrolled. */
export const scrolled = new Map<string, number>()
/** The ids of the pages that have come in since the operator last chose a page or a group. */
export const inserted = new Set<string>()

/** The current page is the chosen one of its group. */
export function rememberChoice(): void {
  const slide = session.slide()
  if (slide) chosen.set(groupOf(slide), slide.flowPageId)
}

/** The page that was last chosen in the group, else its first. */
export function storedGroupPage(id: string): Slide | undefined {
  const pages = session.model?.slides.filter(slide => groupOf(slide) === id) ?? []
  return pages.find(({ flowPageId }) => flowPageId === chosen.get(id)) ?? pages[0]
}

export function forgetChoices(): void {
  chosen.clear()
  scrolled.clear()
  inserted.clear()
}
