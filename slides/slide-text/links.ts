// The areas of a drawn page that a click takes to another page or to an address.
import { slidePageSize } from '../slide-geometry.ts'
import type { TextStyle } from '../types.ts'

/** In page units; the box is turned about its centre, clockwise in degrees. */
export interface SlideLinkRegion {
  x: number
  y: number
  width: number
  height: number
  rotation?: number
  text?: string
  slideLink?: string
  webLink?: string
}
