// The areas of a drawn page that a click takes to another page or to an address.
import type { Box } from '../types.ts'
import type { LineRun } from './line-flow.ts'

/** In page units; turned about its centre, clockwise in degrees. */
export interface SlideLinkRegion extends Box {
  rotation?: number
  text?: string
  slideLink?: string
  webLink?: string
}

/** A context whose owner may want to know where links are drawn. */
export type LinkContext = (CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D) & {
  slideLinkRegions?: SlideLinkRegion[]
}

const pageWidth = 1600

/** Notes the area of a run that is drawn at a place of the current frame. */
export function recordTextLink(
  ctx: LinkContext,
  { text, slideLink, webLink }: Pick<LineRun, 'text' | 'slideLink' | 'webLink'>,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  if (!ctx.slideLinkRegions || !(slideLink || webLink) || !text.trim() || !(width > 0)) return
  const { a, b, c, d, e, f } = ctx.getTransform()
  const pageScale = ctx.canvas.width / pageWidth
  const centreX = x + width / 2
  const centreY = y + height / 2
  const drawnWidth = (width * Math.hypot(a, b)) / pageScale
  const drawnHeight = (height * Math.hypot(c, d)) / pageScale
  ctx.slideLinkRegions.push({
    x: (a * centreX + c * centreY + e) / pageScale - drawnWidth / 2,
    y: (b * centreX + d * centreY + f) / pageScale - drawnHeight / 2,
    width: drawnWidth,
    height: drawnHeight,
    rotation: (Math.atan2(b, a) * 180) / Math.PI,
    text: text.trim(),
    ...(slideLink ? { slideLink } : { webLink }),
  })
}
