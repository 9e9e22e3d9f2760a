// Speaker and chapter belong to the document, and stand on its first page alone.

import type { PresentationDocument, Slide } from '../../slides/types.ts'

const names = ['speaker', 'chapter'] as const

/** Answers the pages that look different now. */
export function writeSpeaker(model: PresentationDocument, texts: { speaker: string; chapter: string }): Slide[] {
  for (const name of names) model[name] = texts[name].trim()
  return model.slides.filter((slide, position) => {
    let isChanged = false
    for (const name of names) {
      const text = position === 0 ? model[name] : ''
      if ((slide[name] ?? '') === text) continue
      isChanged = true
      if (text) slide[name] = text
      else delete slide[name]
    }
    return isChanged
  })
}
