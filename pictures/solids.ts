// Round things on a table. Each is a distance to its surface; a ray steps along until it meets one.
import { type Film, hypot, type Light, mix, paint, refineEdges, smooth, width } from './film.ts'

export type Point = readonly [x: number, y: number, z: number]
type Distance = (x: number, y: number, z: number) => number

export interface Solid {
  distance: Distance
  /** A ball around it: rays that pass outside need no closer look. */
  around: readonly [x: number, y: number, z: number, radius: number]
  shade(point: Point, normal: Point, view: Point, out: Light): void
}

export interface Camera {
  eye: Point
  focal: number
  /** Row of what lies as high as the eye: the camera looks level, and the picture is cut from below. */
  horizon: number
  center: number
}

export interface Table {
  /** Where it ends, away from the eye. */
  far: number
  shade(point: Point, view: Point, out: Light): void
}

const surfaceGap = 0.0008
const stepLimit = 90
const reach = 14

export const dot = (one: Point, other: Point) => one[0] * other[0] + one[1] * other[1] + one[2] * other[2]

export function unit([x, y, z]: Point): Point {
  const length = hypot(x, y, z)
  return [x / length, y / length, z / length]
}

export const reflect = (ray: Point, normal: Point): Point => {
  const twice = 2 * dot(ray, normal)
  return [ray[0] - twice * normal[0], ray[1] - twice * normal[1], ray[2] - twice * normal[2]]
}

/** Joins two surfaces with a soft fillet. */
export function blend(one: number, other: number, fillet: number): number {
  const share = Math.max(0, fillet - Math.abs(one - other)) / fillet
  return Math.min(one, other) - share * share * fillet * 0.25
}

/** Distance to an ellipsoid around the origin, true near its surface. */
export function ellipsoid(x: number, y: number, z: number, width: number, height: number): number {
  const scaled = hypot(x / width, y / height, z / width)
  const steep = hypot(x / width ** 2, y / height ** 2, z / width ** 2)
  return steep < 1e-6 ? -Math.min(width, height) : (scaled * (scaled - 1)) / steep
}

/** Distance to a rod between two points that grows from one thickness to the other. */
export function rod(x: number, y: number, z: number, from: Point, to: Point, thick: number, thin: number): number {
  const alongX = to[0] - from[0]
  const alongY = to[1] - from[1]
  const alongZ = to[2] - from[2]
  const away = (x - from[0]) * alongX + (y - from[1]) * alongY + (z - from[2]) * alongZ
  const share = Math.min(1, Math.max(0, away / (alongX ** 2 + alongY ** 2 + alongZ ** 2)))
  const gap = hypot(x - from[0] - alongX * share, y - from[1] - alongY * share, z - from[2] - alongZ * share)
  return gap - thick - (thin - thick) * share
}

type Solids = readonly Solid[]

function nearest(solids: Solids, x: number, y: number, z: number): number {
  let nearest = reach
  for (const { around, distance } of solids) {
    const outside = hypot(x - around[0], y - around[1], z - around[2]) - around[3]
    const gap = outside > 0.25 ? outside : distance(x, y, z)
    if (gap < nearest) nearest = gap
  }
  return nearest
}

/** How far a ray comes, or nothing when it meets no solid. */
export function trace(solids: Solids, from: Point, ray: Point): number | undefined {
  if (!solids.some(({ around }) => passes(from, ray, around))) return undefined
  let way = 0.004
  for (let step = 0; step < stepLimit && way < reach; step++) {
    const gap = nearest(solids, from[0] + ray[0] * way, from[1] + ray[1] * way, from[2] + ray[2] * way)
    if (gap < surfaceGap) return way
    way += gap * 0.92
  }
  return undefined
}

/** From 0 in the full shade of a solid to 1 in the open; a wide light has soft shades. */
export function openTo(solids: Solids, from: Point, ray: Point, softness: number): number {
  if (!solids.some(({ around }) => passes(from, ray, around, softness))) return 1
  let open = 1
  for (let way = 0.02, step = 0; way < 5 && step < 40; step++) {
    const gap = nearest(solids, from[0] + ray[0] * way, from[1] + ray[1] * way, from[2] + ray[2] * way)
    open = Math.min(open, 0.5 + (0.5 * gap) / (softness * way))
    if (open <= 0) return 0
    way += Math.max(0.015, gap)
  }
  return open * open * (3 - 2 * open)
}

/** How much of the air around a place it sees: less in corners and under a rim. */
export function openness(solids: Solids, [x, y, z]: Point, normal: Point): number {
  const isFar = solids.every(({ around }) => hypot(x - around[0], y - around[1], z - around[2]) > around[3] + 0.4)
  if (isFar) return 1
  let hidden = 0
  for (const way of [0.03, 0.09, 0.2, 0.4]) {
    const gap = nearest(solids, x + normal[0] * way, y + normal[1] * way, z + normal[2] * way)
    hidden += Math.max(0, way - gap) * (0.16 / way)
  }
  return Math.max(0.05, 1 - hidden)
}

/** The light of the solid that a ray met after that way. */
export function shadeHit(solids: Solids, from: Point, ray: Point, way: number, out: Light): void {
  const point: Point = [from[0] + ray[0] * way, from[1] + ray[1] * way, from[2] + ray[2] * way]
  const [x, y, z] = point
  const solid = solids.reduce((best, other) => (other.distance(x, y, z) < best.distance(x, y, z) ? other : best))
  const step = 0.0012
  const normal = unit([
    solid.distance(x + step, y, z) - solid.distance(x - step, y, z),
    solid.distance(x, y + step, z) - solid.distance(x, y - step, z),
    solid.distance(x, y, z + step) - solid.distance(x, y, z - step),
  ])
  solid.shade(point, normal, ray, out)
}

/** Whether a ray comes through the ball around a solid; `widening` makes it a cone. */
function passes([x, y, z]: Point, ray: Point, around: Solid['around'], widening = 0): boolean {
  const toX = around[0] - x
  const toY = around[1] - y
  const toZ = around[2] - z
  const along = Math.max(0, toX * ray[0] + toY * ray[1] + toZ * ray[2])
  const gap = hypot(toX - ray[0] * along, toY - ray[1] * along, toZ - ray[2] * along)
  return gap < around[3] + widening * along
}

/** Draws the table and what stands on it; above the table's end the film stays as it is. */
export function drawStill(film: Film, camera: Camera, solids: Solids, table: Table): void {
  const { eye, focal, horizon, center } = camera
  const behind = film.slice()

  function look(column: number, row: number, out: Light): number {
    const ray = unit([(column + 0.5 - center) / focal, (horizon - row - 0.5) / focal, 1])
    const way = trace(solids, eye, ray)
    const toTable = ray[1] < 0 ? -eye[1] / ray[1] : Number.POSITIVE_INFINITY
    const z = eye[2] + ray[2] * toTable
    if (way !== undefined && way < toTable) {
      shadeHit(solids, eye, ray, way, out)
      return 1
    }
    const index = (Math.round(row) * width + Math.round(column)) * 3
    const background: Light = [behind[index]!, behind[index + 1]!, behind[index + 2]!]
    if (z < table.far) table.shade([eye[0] + ray[0] * toTable, 0, z], ray, out)
    // The far edge is out of focus.
    mix(out, background, z < table.far ? smooth(table.far * 0.62, table.far, z) : 1)
    return 1
  }

  paint(film, look)
  refineEdges(film, look)
}
