// Reads the whole state of the editor, to compare it, to keep it as a step, and to bring its pages back.

import { copyRecord } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import type { EditorDraft, Signature } from '../types.ts'
import { readOutline } from './fields.ts'
import { createPageMemory, signatureText } from './page-memory.ts'

export interface States {
  /** With `anew` every page is read, not only those known to have changed. */
  snapshot(anew?: boolean): Signature
  draftOf(signature: Signature): EditorDraft
  /** Pages that are as they were keep their object, and with it their thumbnail. */
  restoredPages(signature: Signature): Slide[]
  touched(slide: Slide): void
}

export function createStates(): States {
  const memory = createPageMemory()
  return {
    snapshot(anew = false) {
      const { slides = [], ...document } = session.model ?? {}
      const outline = readOutline()
      const current = slides[session.index]
      return {
        document: signatureText([document, session.deckFields.read(), outline.text.trim() ? outline : null]),
        pages: slides.map(slide => memory.read(slide, anew || slide === current)),
      }
    },
    draftOf({ pages }) {
      const { model, index, selectedGroup, quickMode, quickFlow, recoveryKey, deckFields } = session
      const { slides: _, ...document } = model!
      return {
        key: recoveryKey,
        // Pages that didn't change are the same copies in every step.
        model: { ...copyRecord(document), slides: pages.map(({ copy }) => copy) },
        page: index + 1,
        groupId: selectedGroup,
        quick: quickMode,
        ...(quickFlow && { quickFlow }),
        ...deckFields.read(),
        updated: Date.now(),
        outline: readOutline(),
      }
    },
    restoredPages({ pages }) {
      const present = new Map(session.model?.slides.map(slide => [slide.flowPageId, slide]))
      return pages.map(page => {
        const slide = present.get(page.copy.flowPageId)
        return slide && memory.read(slide).text === page.text ? slide : memory.restore(page)
      })
    },
    touched: memory.touched,
  }
}
