// The gradient fills of imported objects and pages.
import type { ImportedGradient } from '../background-types.ts'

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
