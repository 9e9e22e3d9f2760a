// The bounds of zoom and score width.

/** Per cent. */
export const textZooms = { min: 60, default: 100, max: 160 } as const
/** Per cent of the stage's width. */
export const scoreWidths = { min: 40, default: 86, max: 90 } as const

type Bounds = Readonly<{ min: number; default: number; max: number }>

function clamp(value: unknown, bounds: Bounds): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return bounds.default
  return Math.min(bounds.max, Math.max(bounds.min, value))
}

export const clampTextZoom = (value: unknown): number => clamp(value, textZooms)
export const clampScoreWidth = (value: unknown): number => clamp(value, scoreWidths)
