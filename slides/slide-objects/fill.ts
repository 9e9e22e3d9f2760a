// Gradients, patterns and pictures that fill objects. Nobody checks the patterns of a package before they are
// drawn, and a fill that fails would take the rest of the page with it.
import type { ImportedGradient, ImportedPattern } from '../background-types.ts'
import {
  drawImportedGradient,
  drawImportedPattern,
  validImportedGradient,
  validImportedPattern,
} from '../slide-background-gradient.ts'
import { carriesText } from '../slide-geometry.ts'
import type { Box, ObjectFields, ObjectShadow, SlideObject } from '../types.ts'
import type { DrawingContext } from './context.ts'
import { hasRectangularPath, rectangleCornerRadius } from './outlines.ts'

/** What fills an object in place of a plain colour. */
export type ComplexFill = { gradient: ImportedGradient } | { pattern: ImportedPattern } | { picture: Blob }

export function complexFill({ fillGradient, fillPattern, fillImage }: ObjectFields): ComplexFill | undefined {
  if (validImportedGradient(fillGradient)) return { gradient: fillGradient }
  if (validImportedPattern(fillPattern)) return { pattern: fillPattern }
  return fillImage && { picture: fillImage }
}

/** Whether the object is, apart from its text and border, a box of one solid colour. */
export function hasPlainFill(element: SlideObject): boolean {
  const { fill, opacity = 1, fillOpacity = 1, outerShadow, outerGlow } = element
  return (
    carriesText(element) &&
    !!fill &&
    fill !== 'none' &&
    opacity === 1 &&
    fillOpacity === 1 &&
    !outerShadow &&
    !outerGlow &&
    !complexFill(element) &&
    hasRectangularPath(element) &&
    rectangleCornerRadius(element) === 0
  )
}

/** Paints a fill over the box; a picture as its caller decides. */
export function paintFill(ctx: DrawingContext, fill: ComplexFill, box: Box, paintPicture: () => void): void {
  const { x, y, width, height } = box
  if ('gradient' in fill) drawImportedGradient(ctx, fill.gradient, x, y, width, height)
  else if ('pattern' in fill) drawImportedPattern(ctx, fill.pattern, x, y, width, height)
  else paintPicture()
}

/** The colour in which a complex fill casts its shadow. */
export function shadowCaster(fill: ComplexFill): string {
  if ('gradient' in fill) return fill.gradient.stops[0]!.color
  return ('pattern' in fill && fill.pattern.background) || '#ffffff'
}

/** A canvas takes the lengths of shadows in its own pixels, whatever the transform. */
export function setShadow(ctx: DrawingContext, { color, blur, x, y }: ObjectShadow): void {
  const { a, b } = ctx.getTransform()
  const scale = Math.hypot(a, b)
  ctx.shadowColor = color
  ctx.shadowBlur = blur * scale
  ctx.shadowOffsetX = x * scale
  ctx.shadowOffsetY = y * scale
}

/** Makes the alpha and the line ready for an object's border; false when it has none. */
export function setStroke(ctx: DrawingContext, { stroke, strokeOpacity = 1 }: ObjectFields, weight: number): boolean {
  if (!stroke || stroke === 'none' || !(weight > 0)) return false
  ctx.globalAlpha *= strokeOpacity
  ctx.strokeStyle = stroke
  ctx.lineWidth = weight
  return true
}
