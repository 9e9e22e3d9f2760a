// Writes what somebody types into an object.

import { contrastingTextColor, isHexColor } from '../../../common/ui-actions.ts'
import { slideTone } from '../../../slides/slide-objects.ts'
import { addedTextColor } from '../../../slides/slide-style.ts'
import { writeObjectText } from '../../../slides/slide-text.ts'
import type { Slide, SlideObject } from '../../../slides/types.ts'

/** On the fill of the shape, or where it has none on the page with its picture. */
function readableColor({ fill }: SlideObject, slide: Slide): string {
  if (isHexColor(fill)) return contrastingTextColor(fill)
  return slide.sourceMode ? addedTextColor(slide) : slideTone(slide).text
}

/** The first words in a shape can be read there, unless a colour was chosen for them. */
export function writeWords(object: SlideObject, text: string, slide: Slide): void {
  const isFirst = object.kind === 'shape' && !object.text && !object.style?.color
  if (isFirst) object.style = { ...object.style, color: readableColor(object, slide) }
  writeObjectText(object, text)
}
