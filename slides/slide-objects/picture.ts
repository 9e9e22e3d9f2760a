// Pictures: cropped, clipped to their mask, and with their border.
import type { ObjectShadow, SlideObject } from '../types.ts'
import { drawBitmap } from './bitmap.ts'
import { type DrawingContext, drawApart, resizeCanvas } from './context.ts'
import { setShadow, setStroke } from './fill.ts'
import { linePattern } from './lines.ts'
import { clampedCorner, stretchedPath } from './outlines.ts'

/** Of the picture's size: what a crop leaves at least. */
const smallestPart = 0.001

function drawCropped(ctx: DrawingContext, { crop, width, height }: SlideObject, bitmap: ImageBitmap): void {
  const { left = 0, top = 0, right = 0, bottom = 0 } = crop ?? {}
  const part = {
    x: bitmap.width * left,
    y: bitmap.height * top,
    width: bitmap.width * Math.max(smallestPart, 1 - left - right),
    height: bitmap.height * Math.max(smallestPart, 1 - top - bottom),
  }
  drawBitmap(ctx, bitmap, { x: 0, y: 0, width, height }, part)
}

/** The mask of the picture, or nothing when it fills its box. */
function maskOf({ pptxPath, imageMask, width, height }: SlideObject, radius: number): Path2D | undefined {
  if (pptxPath) return stretchedPath(pptxPath, { width, height })
  if (imageMask !== 'ellipse' && !(radius > 0)) return undefined
  const mask = new Path2D()
  if (imageMask === 'ellipse') mask.ellipse(width / 2, height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI)
  else mask.roundRect(0, 0, width, height, radius)
  return mask
}

/** The border lies inside the box; on a mask of its own it lies on the outline. */
function drawBorder(ctx: DrawingContext, element: SlideObject, radius: number, mask: Path2D | undefined): void {
  const { width, height, strokeWidth = 0 } = element
  const weight = Math.min(Math.max(strokeWidth, 0), Math.min(width, height) / 2)
  if (!setStroke(ctx, element, weight)) return
  ctx.setLineDash(linePattern(element, weight))
  if (element.pptxPath && mask) {
    ctx.stroke(mask)
    return
  }
  ctx.beginPath()
  if (element.imageMask === 'ellipse') {
    ctx.ellipse(width / 2, height / 2, (width - weight) / 2, (height - weight) / 2, 0, 0, 2 * Math.PI)
  } else {
    const inset = weight / 2
    ctx.roundRect(inset, inset, width - weight, height - weight, Math.max(0, radius - inset))
  }
  ctx.stroke()
}

interface PictureLook {
  radius: number
  mask?: Path2D
  /** Only pictures that fill their box cast one. */
  shadow?: ObjectShadow
}

function drawWithBorder(
  ctx: DrawingContext,
  element: SlideObject,
  bitmap: ImageBitmap,
  { radius, mask, shadow }: PictureLook,
): void {
  drawApart(ctx, () => {
    if (mask) ctx.clip(mask, 'evenodd')
    else if (shadow) setShadow(ctx, shadow)
    drawCropped(ctx, element, bitmap)
  })
  drawBorder(ctx, element, radius, mask)
}

/** Kept, since making a new one takes longer than drawing all else on a page. */
let layer: HTMLCanvasElement | undefined

export function drawPicture(ctx: DrawingContext, element: SlideObject, bitmap: ImageBitmap): void {
  const { width, height, stroke, strokeWidth = 0, cornerRadius = 0, outerShadow } = element
  const radius = (Math.min(width, height) * clampedCorner(cornerRadius)) / 100
  const mask = maskOf(element, radius)
  const shadow = mask ? undefined : outerShadow
  const hasBorder = strokeWidth > 0 && stroke && stroke !== 'none'
  if (!hasBorder || ctx.globalAlpha === 1) {
    drawWithBorder(ctx, element, bitmap, { radius, mask, shadow })
    return
  }
  // Drawn one over the other, a translucent picture and its border would show a darker band.
  layer ??= document.createElement('canvas')
  const layerContext = resizeCanvas(layer, Math.max(1, Math.ceil(width)), Math.max(1, Math.ceil(height)))
  layerContext.scale(layer.width / width, layer.height / height)
  drawWithBorder(layerContext, element, bitmap, { radius, mask })
  if (shadow) setShadow(ctx, shadow)
  ctx.drawImage(layer, 0, 0, width, height)
}
