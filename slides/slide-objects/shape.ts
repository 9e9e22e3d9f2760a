// Shapes and text boxes: their outline, what fills it, its stroke, and the text inside.
import { type CatalogItem, slideShape } from '../slide-shapes.ts'
import type { SlideObject } from '../types.ts'
import { drawBitmap, insetBox } from './bitmap.ts'
import { type DrawingContext, drawApart } from './context.ts'
import { type ComplexFill, complexFill, paintFill, setShadow, setStroke, shadowCaster } from './fill.ts'
import { drawConnectorEnds, linePattern, lineWithEnds, strokeTableEdge, traceConnector } from './lines.ts'
import { existingGeometry, isPlainBox, path, stretchedPath } from './outlines.ts'
import { drawObjectText } from './text.ts'

interface Outline {
  /** Without one the outline is the current path of the context, or the plain box. */
  outline?: Path2D
  head?: Path2D
}

/**
 * The first match wins: a line with ends, then an imported path, then a catalogue path that has no
 * existing geometry. An empty answer leaves the outline to drawShape.
 */
function outlineOf(element: SlideObject, item: CatalogItem | undefined): Outline {
  if (item?.end) return lineWithEnds(element, item)
  if (element.pptxPath) return { outline: stretchedPath(element.pptxPath, element) }
  if (item && !existingGeometry.has(item.id)) return { outline: stretchedPath(item.path, element) }
  return {}
}

/**
 * The last branch fills the current path, which drawShape must have traced before.
 */
function fillOutline(ctx: DrawingContext, { width, height }: SlideObject, isBox: boolean, outline?: Path2D): void {
  if (outline) ctx.fill(outline, 'evenodd')
  else if (isBox) ctx.fillRect(0, 0, width, height)
  else ctx.fill()
}

/** A complex fill casts its shadow through a plain one beneath it. */
function drawFill(
  ctx: DrawingContext,
  element: SlideObject,
  { fill, isBox, outline, bitmap }: { fill?: ComplexFill; isBox: boolean; outline?: Path2D; bitmap?: ImageBitmap },
): void {
  const { width, height, fillOpacity = 1, fillImageInsets, outerShadow, outerGlow } = element
  const shadow = outerShadow ?? outerGlow
  // The plain case needs neither alpha nor shadow, so it paints straight onto the context.
  if (!fill && !shadow && fillOpacity === 1) {
    ctx.fillStyle = element.fill!
    fillOutline(ctx, element, isBox, outline)
    return
  }
  drawApart(ctx, () => {
    ctx.globalAlpha *= fillOpacity
    if (!fill || shadow) {
      if (shadow) setShadow(ctx, shadow)
      ctx.fillStyle = fill ? shadowCaster(fill) : element.fill!
      fillOutline(ctx, element, isBox, outline)
      // Switched off again, or the complex fill painted next would cast a shadow too.
      ctx.shadowColor = 'transparent'
    }
    if (fill) {
      // The clip without an outline relies on a traced path; there is one, since isBox is false
      // for every complex fill.
      if (outline) ctx.clip(outline, 'evenodd')
      else ctx.clip()
      const box = { x: 0, y: 0, width, height }
      paintFill(ctx, fill, box, () => {
        if (bitmap) drawBitmap(ctx, bitmap, insetBox(box, fillImageInsets))
      })
    }
  })
}

function drawStroke(
  ctx: DrawingContext,
  element: SlideObject,
  { item, isBox, outline, head }: { item?: CatalogItem; isBox: boolean } & Outline,
): void {
  const { width, height, strokeWidth = 0, tablePart, shape, connectorEnds } = element
  const isConnector = shape === 'line' && Array.isArray(connectorEnds)
  // The text is drawn after the stroke on the same context, so the alpha is put back at the end.
  const alpha = ctx.globalAlpha
  if (!setStroke(ctx, element, strokeWidth)) return
  // A dashed catalogue item overrides the element's own dash settings.
  const dashes = linePattern(item?.dashed ? { dashed: true } : element, strokeWidth)
  if (dashes.length > 0) ctx.setLineDash(dashes)
  if (tablePart?.edge) strokeTableEdge(ctx, element)
  else if (outline) {
    ctx.lineJoin = 'round'
    if (item?.line) ctx.lineCap = 'round'
    ctx.stroke(outline)
    if (head) {
      // The head is filled with the paint of the stroke, so that both look like one line.
      ctx.fillStyle = ctx.strokeStyle
      ctx.fill(head)
    }
  } else if (isBox) ctx.strokeRect(0, 0, width, height)
  else {
    if (isConnector) traceConnector(ctx, element)
    ctx.stroke()
  }
  if (isConnector) drawConnectorEnds(ctx, element)
  ctx.globalAlpha = alpha
}

export function drawShape(ctx: DrawingContext, element: SlideObject, bitmap: ImageBitmap | undefined): void {
  const item = slideShape(element.shape)
  const fill = item?.line ? undefined : complexFill(element)
  const { outline, head } = outlineOf(element, item)
  // fillRect and strokeRect leave no path behind, so a complex fill, which clips to one, rules out
  // the quick box.
  const isBox = !outline && !fill && isPlainBox(element)
  if (!outline && !isBox) path(ctx, element)
  // Lines of the catalogue are never filled, even when the element has a fill.
  const isFilled = fill || (element.fill && element.fill !== 'none' && !item?.line)
  if (isFilled) drawFill(ctx, element, { fill, isBox, outline, bitmap })
  drawStroke(ctx, element, { item, isBox, outline, head })
  // Comes last: it lies on top, and drawObjectText may move the frame or set a clip without
  // undoing it.
  if (element.text) drawObjectText(ctx, element)
}
