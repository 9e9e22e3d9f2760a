// Finds imported text that runs into an object drawn over it.
import { carriesText } from '../slide-geometry.ts'
import type { Bounds, SlideObject } from '../types.ts'
import { fittedObjectText } from './fitting.ts'
import { isVerticalLayout } from './measure.ts'
import { positionedTextLines } from './place.ts'
import type { TextContext } from './text-style.ts'

/** How far the letters of a line reach up and down from its middle, as a multiple of their size. */
const letterReach = 0.37
const opaqueFill = 0.8
/** How much lower an object must begin to count as standing below the text. */
const lowerBy = 2

const isUpright = ({ hidden, rotation, flipH, flipV }: SlideObject) => !hidden && !rotation && !flipH && !flipV
const isNone = (color: string | undefined) => !color || color === 'none' || color === 'transparent'

function isPainted(object: SlideObject): boolean {
  const { fill, fillOpacity = 1, stroke, strokeWidth = 0, shape } = object
  if (!carriesText(object)) return true
  if (object.fillGradient || object.fillImage || object.fillPattern) return true
  if (!isNone(fill) && fillOpacity >= opaqueFill) return true
  return !isNone(stroke) && strokeWidth > 0 && shape !== 'line'
}

/** Where the letters of imported text are, line by line. */
export function importedLineBoxes(ctx: TextContext, object: SlideObject): Bounds[] {
  if (!object.pptxText || object.pptxVertical || object.pptxTextRotation || !object.text?.trim()) return []
  const { element, layout } = fittedObjectText(ctx, object)
  if (isVerticalLayout(layout)) return []
  const boxBottom = object.y + object.height
  return positionedTextLines(element, layout).flatMap(line => {
    const sizes = line.runs.filter(run => run.text.trim()).map(run => run.size)
    const middle = object.y + line.y + line.height / 2
    const reach = Math.max(0, ...sizes) * letterReach
    const box: Bounds = {
      left: object.x + Math.max(0, line.x),
      right: object.x + Math.min(object.width, line.x + line.width),
      top: Math.max(object.y, middle - reach),
      bottom: Math.min(boxBottom, middle + reach),
    }
    return box.right > box.left && box.bottom > box.top ? [box] : []
  })
}

function collides(line: Bounds, obstacle: Bounds): boolean {
  const across = Math.min(line.right, obstacle.right) - Math.max(line.left, obstacle.left)
  const down = Math.min(line.bottom, obstacle.bottom) - Math.max(line.top, obstacle.top)
  return across >= Math.min(30, 0.35 * (line.right - line.left)) && down >= Math.max(2, 0.22 * (line.bottom - line.top))
}

/** Whether words of the first objects stand on others among all, whichever is drawn first. */
export function coversWords(ctx: TextContext, some: readonly SlideObject[], all: readonly SlideObject[]): boolean {
  if (some.length === 0) return false
  const texts = all.filter(isUpright).map(object => ({ object, lines: importedLineBoxes(ctx, object) }))
  return texts.some(({ object, lines }) => {
    const obstacles = some.includes(object) ? texts.filter(other => other.object !== object) : []
    return obstacles.some(other => other.lines.some(obstacle => lines.some(line => collides(line, obstacle))))
  })
}

const boxOf = ({ x, y, width, height }: SlideObject): Bounds => ({
  left: x,
  right: x + width,
  top: y,
  bottom: y + height,
})

/** For each text that is run into: the height that would keep it clear. */
export function importedTextCollisions(ctx: TextContext, objects: readonly SlideObject[]): Map<SlideObject, number> {
  const candidates = objects.filter(isUpright).map(object => ({ object, lines: importedLineBoxes(ctx, object) }))
  const clearances = new Map<SlideObject, number>()
  for (const [index, { object, lines }] of candidates.entries()) {
    if (lines.length === 0) continue
    const box = boxOf(object)
    for (const { object: later, lines: laterLines } of candidates.slice(index + 1)) {
      const laterBox = boxOf(later)
      const isBelow = laterBox.top > box.top + lowerBy && laterBox.top < box.bottom
      if (!isBelow || laterBox.left >= box.right || laterBox.right <= box.left) continue
      for (const obstacle of isPainted(later) ? [laterBox] : laterLines) {
        if (!lines.some(line => collides(line, obstacle))) continue
        const clearance = obstacle.top - object.y - 1
        clearances.set(object, Math.min(clearances.get(object) ?? Infinity, clearance))
      }
    }
  }
  return clearances
}
