// The coloured bands behind the words of a line.
import { isHexColor } from '../../common/ui-actions.ts'
import type { DrawingContext } from './context.ts'

interface MarkedRun {
  highlight?: string
  width: number
  /** As high is its band. */
  size: number
}

/** From `x` on; `topOf` tells where the band of a size begins. To be drawn before the words of the line. */
export function drawHighlights(
  ctx: DrawingContext,
  x: number,
  runs: readonly MarkedRun[],
  topOf: (size: number) => number,
): void {
  let left = x
  for (const [index, { highlight, width, size }] of runs.entries()) {
    if (isHexColor(highlight)) {
      // Side by side, two bands of one colour would let the page shine through between them.
      const overlap = runs[index + 1]?.highlight === highlight ? 1 : 0
      ctx.fillStyle = highlight
      ctx.fillRect(left, topOf(size), width + overlap, size)
    }
    left += width
  }
}
