// The gradient and pattern fills of imported objects and pages.
import type { ImportedGradient, ImportedPattern } from '../background-types.ts'
import type { PaintContext } from './shading.ts'

const stopLimit = 64

const isFraction = (value: unknown) => typeof value === 'number' && value >= 0 && value <= 1

function isStop(stop: { offset?: unknown; color?: unknown } | null | undefined): boolean {
  const { offset, color } = stop ?? {}
  return isFraction(offset) && typeof color === 'string' && /^#[\da-f]{8}$/i.test(color)
}

export function validImportedGradient(value: unknown): value is ImportedGradient {
  const { angle, radial, stops } = (value ?? {}) as { [Key in keyof ImportedGradient]?: unknown }
  const isPlaced =
    radial === undefined
      ? Number.isFinite(angle)
      : Array.isArray(radial) && radial.length === 2 && radial.every(isFraction)
  return isPlaced && Array.isArray(stops) && stops.length >= 2 && stops.length <= stopLimit && stops.every(isStop)
}

/** A paint for the box that keeps its angle, or its circle, whatever the box's shape. */
export function importedGradientPaint(
  context: PaintContext,
  { angle = 0, radial, stops }: ImportedGradient,
  x: number,
  y: number,
  width: number,
  height: number,
): CanvasGradient {
  let paint: CanvasGradient
  if (radial) {
    const centerX = x + width * radial[0]
    const centerY = y + height * radial[1]
    const radius = Math.hypot(Math.max(centerX - x, x + width - centerX), Math.max(centerY - y, y + height - centerY))
    paint = context.createRadialGradient(centerX, centerY, 0, centerX, centerY, radius)
  } else {
    const radians = (angle * Math.PI) / 180
    const [alongX, alongY] = [Math.cos(radians), Math.sin(radians)]
    const half = (Math.abs(alongX * width) + Math.abs(alongY * height)) / 2
    const [centerX, centerY] = [x + width / 2, y + height / 2]
    paint = context.createLinearGradient(
      centerX - half * alongX,
      centerY - half * alongY,
      centerX + half * alongX,
      centerY + half * alongY,
    )
  }
  for (const { offset, color } of stops) paint.addColorStop(offset, color)
  return paint
}

export function drawImportedGradient(
  context: PaintContext,
  gradient: ImportedGradient,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  context.save()
  try {
    context.fillStyle = importedGradientPaint(context, gradient, x, y, width, height)
    context.fillRect(x, y, width, height)
  } finally {
    context.restore()
  }
}

interface PatternTile {
  /** Side of the square tile in drawing units. */
  size: number
  isRowFilled?: boolean
  isColumnFilled?: boolean
  /** Diagonals from corner to corner. */
  isFalling?: boolean
  isRising?: boolean
}

export const importedPatternPresets: Readonly<Record<string, PatternTile>> = {
  smGrid: { size: 5, isRowFilled: true, isColumnFilled: true },
  lgGrid: { size: 8, isRowFilled: true, isColumnFilled: true },
  cross: { size: 8, isRowFilled: true, isColumnFilled: true },
  horz: { size: 8, isRowFilled: true },
  vert: { size: 8, isColumnFilled: true },
  ltDnDiag: { size: 5, isFalling: true },
  ltUpDiag: { size: 5, isRising: true },
  diagCross: { size: 8, isFalling: true, isRising: true },
}

/** Only that drawing can't fail on it: an unknown name is a plain tile, and an unknown colour paints nothing. */
export function validImportedPattern(value: unknown): value is ImportedPattern {
  const { preset, foreground, background } = (value ?? {}) as { [Key in keyof ImportedPattern]?: unknown }
  return [preset, foreground, background].every(field => typeof field === 'string')
}

const plainTile: PatternTile = { size: 8 }
const tileLimit = 64
/** Pixels of a drawing unit: the lines stay sharp on screens far larger than a page's 1600 units. */
const tileFineness = 4
const tileScale = { a: 1 / tileFineness, d: 1 / tileFineness }
const tiles = new Map<string, OffscreenCanvas>()

function drawTile({ preset, foreground, background }: ImportedPattern): OffscreenCanvas {
  const tile = Object.hasOwn(importedPatternPresets, preset) ? importedPatternPresets[preset]! : plainTile
  const { size } = tile
  const canvas = new OffscreenCanvas(size * tileFineness, size * tileFineness)
  const context = canvas.getContext('2d')!
  context.scale(tileFineness, tileFineness)
  // A canvas ignores what is no colour, and would go on in black.
  context.fillStyle = 'transparent'
  context.fillStyle = background
  context.fillRect(0, 0, size, size)
  context.fillStyle = 'transparent'
  context.fillStyle = foreground
  context.strokeStyle = context.fillStyle
  // One path, so that a translucent colour isn't doubled where the row meets the column.
  if (tile.isRowFilled) context.rect(0, 0, size, 1)
  if (tile.isColumnFilled) context.rect(0, 0, 1, size)
  context.fill()
  context.beginPath()
  // The lines of the tiles beside this one reach over its corners.
  for (const aside of [-size, 0, size]) {
    if (tile.isFalling) {
      context.moveTo(aside - 1, -1)
      context.lineTo(aside + size + 1, size + 1)
    }
    if (tile.isRising) {
      context.moveTo(aside - 1, size + 1)
      context.lineTo(aside + size + 1, -1)
    }
  }
  context.stroke()
  return canvas
}

function patternTile(pattern: ImportedPattern): OffscreenCanvas {
  const key = `${pattern.preset}:${pattern.foreground}:${pattern.background}`
  let tile = tiles.get(key)
  if (!tile) {
    tile = drawTile(pattern)
    if (tiles.size >= tileLimit) tiles.delete(tiles.keys().next().value!)
    tiles.set(key, tile)
  }
  return tile
}

/** The tiles start at the corner of the box. */
export function drawImportedPattern(
  context: PaintContext,
  pattern: ImportedPattern,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  const tile = patternTile(pattern)
  context.save()
  try {
    context.translate(x, y)
    const paint = context.createPattern(tile, 'repeat')!
    paint.setTransform(tileScale)
    context.fillStyle = paint
    // Otherwise thumbnails leave out lines and show a pattern of their own.
    context.imageSmoothingQuality = 'medium'
    context.fillRect(0, 0, width, height)
  } finally {
    context.restore()
  }
}
