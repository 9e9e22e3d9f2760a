// What the booth shows: an open document, the chosen page of it, and the one that is on the screens.

import { sameRevision } from '../../../common/deck-records.ts'
import type { LiveSlide } from '../../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { computed, followed } from '../../../common/signals.ts'
import type { PresentationOutline, PresentationOutlineSlide } from '../../../common/storage-types.ts'
import { presentationStep } from '../../../slides/sermon-outline.ts'
import type { Area } from '../area.ts'
import { samePlace } from '../selection.ts'

interface OpenDocument {
  isOpen: boolean
  /** As it was opened; it is known also after the booth has closed. */
  document: PresentationFrame | undefined
  outline: PresentationOutline | undefined
}

export interface Shown {
  readonly open: OpenDocument
  /** The chosen page. Nothing while the booth is closed or still shows the document before. */
  chosen(): PresentationFrame | undefined
  outlineOf(page: number | undefined): PresentationOutlineSlide | undefined
  /** What is on the screens, while it is a page of the document. */
  live(): LiveSlide | undefined
  /** The next line of the page on the screens, while that page and line are the chosen ones. */
  nextLine(): LiveSlide | undefined
}

export function createShown({ options, selection }: Area): Shown {
  const open = followed<OpenDocument>({ isOpen: false, document: undefined, outline: undefined })

  const chosen = computed(() => {
    const state = selection.current()
    return open.isOpen && sameRevision(open.document, state) ? state : undefined
  })

  const live = computed(() => {
    const frame = options.screens.shown()
    return frame?.kind === 'presentation' && sameRevision(frame, chosen()) ? frame : undefined
  })

  return {
    open,
    chosen,
    outlineOf: page => (page ? open.outline?.slides[page - 1] : undefined),
    live,
    nextLine() {
      const frame = live()
      if (!frame || !samePlace(frame, chosen())) return undefined
      const { step, count } = presentationStep(frame)
      return step < count ? { ...frame, step: step + 1 } : undefined
    },
  }
}
