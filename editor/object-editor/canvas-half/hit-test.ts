// What lies under a point of the page.

import { activeObjects } from '../../../slides/slide-geometry.ts'
import type { TextRegion } from '../../../slides/slide-objects.ts'
import type { Placement, Slide, SlideObject } from '../../../slides/types.ts'
import type { PagePoint } from './place.ts'

/** A line is too thin to be hit: this far beside it counts. */
const lineReach = 8

/** The point as a turned object sees it, counted from the object's centre. */
export function pointInObject(
  { x, y, width, height, rotation = 0 }: Placement,
  { x: pointX, y: pointY }: PagePoint,
): PagePoint {
  const angle = (rotation * Math.PI) / 180
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  const dx = pointX - (x + width / 2)
  const dy = pointY - (y + height / 2)
  return { x: dx * cos + dy * sin, y: dy * cos - dx * sin }
}

/** The objects there that can be seen, front to back. */
export const objectsAt = (slide: Slide, point: PagePoint): SlideObject[] =>
  activeObjects(slide)
    .reverse()
    .filter(object => {
      if (object.hidden) return false
      const { x, y } = pointInObject(object, point)
      return Math.abs(x) <= object.width / 2 && Math.abs(y) <= Math.max(lineReach, object.height / 2)
    })

export const regionAt = (regions: readonly TextRegion[] | undefined, point: PagePoint): TextRegion | undefined =>
  regions?.find(
    ({ x, y, width, height }) => point.x >= x && point.x <= x + width && point.y >= y && point.y <= y + height,
  )
