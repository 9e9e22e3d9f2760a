// A cache for each page: its text to compare by, and a copy to go back to. Both are made anew only when the page has
// changed, so that a step of the history costs one page and not the whole document.

import { copyRecord } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import type { KeptPage } from '../types.ts'

/** Numbers for files: they never change, so two states are equal when they hold the same file objects. */
const fileNumbers = new WeakMap<Blob, number>()
let lastFileNumber = 0

function fileNumber(file: Blob): number {
  const known = fileNumbers.get(file)
  if (known) return known
  lastFileNumber += 1
  fileNumbers.set(file, lastFileNumber)
  return lastFileNumber
}

/** The record as text, in which every file stands as a number of its own. */
export const signatureText = (record: unknown): string =>
  JSON.stringify(record, (_, value) => (value instanceof Blob ? { attachmentId: fileNumber(value) } : value))

interface Memory {
  page: KeptPage
  /** The fields as they stood: most changes put a new value into one. */
  fields: Slide
}

/** Asked of every page several times a second, so it makes no lists. */
function hasSameFields(slide: Slide, fields: Slide): boolean {
  let names = 0
  for (const name in slide) {
    if (slide[name as keyof Slide] !== fields[name as keyof Slide]) return false
    names += 1
  }
  for (const _ in fields) names -= 1
  return names === 0
}

export interface PageMemory {
  /** With `anew` the page is read whatever is known of it. */
  read(slide: Slide, anew?: boolean): KeptPage
  /** The page was changed in place. */
  touched(slide: Slide): void
  /** A page of its own that is like the kept one. */
  restore(page: KeptPage): Slide
}

export function createPageMemory(): PageMemory {
  const memories = new WeakMap<Slide, Memory>()
  const changed = new WeakSet<Slide>()

  const remember = (slide: Slide, page: KeptPage) => memories.set(slide, { page, fields: { ...slide } })

  return {
    read(slide, anew = false) {
      const known = memories.get(slide)
      if (known && !anew && !changed.has(slide) && hasSameFields(slide, known.fields)) return known.page
      changed.delete(slide)
      const text = signatureText(slide)
      const page = known?.page.text === text ? known.page : { text, copy: copyRecord(slide) }
      remember(slide, page)
      return page
    },
    touched: slide => void changed.add(slide),
    restore(page) {
      const slide = copyRecord(page.copy)
      remember(slide, page)
      return slide
    },
  }
}
