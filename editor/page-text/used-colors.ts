// The colours that a document uses already, offered wherever a colour is chosen.

import { isHexColor } from '../../common/ui-actions.ts'
import type { PresentationDocument, Slide, SlideObject, TextFields } from '../../slides/types.ts'
import { session } from '../given.ts'

/**
 * The cap counts distinct colours after lower-casing, and usedColors stops as soon as it is
 * reached.
 */
const mostColors = 16

interface Colored {
  color?: string
  highlight?: string
}

type Colors = Generator<string | undefined>

/**
 * Absent colours come out as undefined here and in the generators below. The isHexColor test in
 * usedColors drops them, so no generator has to check.
 */
function* styleColors(style: Colored | undefined): Colors {
  yield style?.color
  yield style?.highlight
}

function* paragraphColors({ paragraphs = [] }: TextFields): Colors {
  for (const { style, runs } of paragraphs) {
    yield* styleColors(style)
    for (const run of runs) yield* styleColors(run.style)
  }
}

function* objectColors(object: SlideObject): Colors {
  yield* styleColors(object.style)
  yield object.fill
  yield object.stroke
  if (object.tableData) {
    const { border, cells } = object.tableData
    yield border?.color
    for (const cell of cells.flat()) {
      yield cell.fill
      yield cell.stroke
      yield* styleColors(cell.style)
      for (const { color } of cell.fillGradient?.stops ?? []) yield color
    }
  }
  yield* paragraphColors(object)
}

/**
 * The order of the yields matters once the cap is near, because colours of titles, body and
 * background get their places before those of the objects.
 */
function* pageColors(slide: Slide): Colors {
  yield* styleColors(slide.titleStyle)
  yield* styleColors(slide.bodyStyle)
  yield slide.backgroundColor
  yield slide.sourceBackground
  for (const run of [...(slide.titleRuns ?? []), ...(slide.bodyRuns ?? [])]) yield* styleColors(run)
  for (const object of [...(slide.elements ?? []), ...(slide.overlays ?? [])]) yield* objectColors(object)
}

function usedColors({ slides }: PresentationDocument, current: Slide | undefined): string[] {
  const found = new Set<string>()
  // The current page is moved to the front by identity and the others keep their order: with p0 p1
  // p2 and p1 current, the walk is p1 p0 p2.
  const pages = current ? [current, ...slides.filter(slide => slide !== current)] : slides
  for (const page of pages) {
    for (const color of pageColors(page)) {
      if (isHexColor(color)) found.add(color.toLowerCase())
      // The set grows by one at most in each round, so the comparison can't skip past the cap.
      // Returning here also ends the lazy generators, and the remaining pages are not walked.
      if (found.size === mostColors) return [...found]
    }
  }
  return [...found]
}

/** At most 16, those of the current page first. */
export const usedSlideTextColors = (): string[] => (session.model ? usedColors(session.model, session.slide()) : [])
