// The coloured cells of a table, on whole device pixels: side by side, their soft edges would show as thin lines.
import type { SlideObject } from '../types.ts'
import type { DrawingContext } from './context.ts'
import { hasPlainFill } from './fill.ts'

const straight = 0.000001

/** Fills the plain cells and answers what is left to draw of the table. */
export function fillTableCells(ctx: DrawingContext, parts: readonly SlideObject[]): readonly SlideObject[] {
  const { a, b, c, d, e, f } = ctx.getTransform()
  if (Math.abs(b) > straight || Math.abs(c) > straight) return parts
  const snapX = (x: number) => (Math.round(a * x + e + straight) - e) / a
  const snapY = (y: number) => (Math.round(d * y + f + straight) - f) / d
  return parts.map(part => {
    if (part.tablePart || part.hidden || !hasPlainFill(part)) return part
    const left = snapX(part.x)
    const top = snapY(part.y)
    ctx.fillStyle = part.fill!
    ctx.fillRect(left, top, snapX(part.x + part.width) - left, snapY(part.y + part.height) - top)
    return { ...part, fill: undefined }
  })
}
