// Lights out of focus.
import { addLayer, drawLayer, type Film } from './film.ts'
import type { Random } from './noise.ts'

/** Discs that fade towards their edge. */
export function drawDiscs(
  film: Film,
  random: Random,
  look: {
    count: number
    size: number
    /**
     * Must be written as `#rrggbb`, since two digits of opacity are appended below.
     */
    colors: readonly string[]
    strength: number
    /**
     * Called once for each disc, before its radius and colour are drawn.
     */
    place(): [number, number]
  },
): void {
  const { count, size, colors, strength, place } = look
  const layer = drawLayer(context => {
    for (let disc = 0; disc < count; disc++) {
      const [x, y] = place()
      const radius = size * (0.45 + 0.75 * random())
      const color = colors[Math.floor(random() * colors.length)]!
      const shape = context.createRadialGradient(x, y, 0, x, y, radius)
      // Opacity falls slowly from 82 to 75 percent, then to 50 and 0, which leaves a broad disc
      // with a soft rim.
      shape.addColorStop(0, `${color}d0`)
      shape.addColorStop(0.55, `${color}c0`)
      shape.addColorStop(0.8, `${color}80`)
      shape.addColorStop(1, `${color}00`)
      context.globalAlpha = 0.15 + 0.6 * random() ** 1.6
      context.fillStyle = shape
      // The square's corners lie beyond the last stop and stay clear.
      context.fillRect(x - radius, y - radius, 2 * radius, 2 * radius)
    }
  }, 5)
  addLayer(film, layer, { strength, isLight: true })
}
