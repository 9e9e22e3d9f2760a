// Where the letters of a page's title or body are drawn.

import { pageLetters } from '../../slides/slide-objects.ts'
import { richFont } from '../../slides/slide-text.ts'
import type { Slide } from '../../slides/types.ts'
import { type DrawnLine, letterContext, writtenLines } from '../canvas-text/lines.ts'
import type { CanvasTextLook, PageTextField } from '../types.ts'

/**
 * The share of the free room that lies left of a line. In a width of 400 a line of 100 starts at
 * 0, 150 or 300.
 */
const shareBefore = { left: 0, center: 0.5, right: 1 }

/** Nothing where the page has no room for it. */
export function pageTextLook(slide: Slide, field: PageTextField): CanvasTextLook | undefined {
  const letters = pageLetters(slide, field)
  if (!letters) return undefined
  const { region, block } = letters
  const { width, size, color, align } = region
  const { lineHeight } = block
  const share = shareBefore[align]
  const canvasFont = richFont(block, {})
  const context = letterContext()
  // Must be set before the lines are measured below, as measureText uses the font of the context.
  context.font = canvasFont
  const lines = block.lines.map((text, index): DrawnLine => {
    const rich = block.richLines?.[index]
    // A line without rich runs becomes a single run in the font of the block, measured here.
    const runs = rich?.runs ?? [{ text, width: context.measureText(text).width, canvasFont }]
    const lineWidth = rich?.width ?? runs[0]!.width
    return {
      runs: runs.map(run => ({ ...run, size })),
      x: (width - lineWidth) * share + (rich?.inset ?? 0) * (1 - share),
      middle: (index + 0.5) * lineHeight,
      isRightToLeft: block.directions[index] === 'rtl',
    }
  })
  // Stands in for an empty text: a line without runs, halfway down the region and placed by the
  // alignment.
  const first = { runs: [], x: width * share, middle: region.height / 2, isRightToLeft: false }
  return {
    frame: region,
    lines: writtenLines(slide[field], {
      lines: lines.length ? lines : [first],
      list: slide[`${field}Style`]?.list,
      lineHeight: lineHeight || size * region.lineHeight,
    }),
    size,
    color,
  }
}
