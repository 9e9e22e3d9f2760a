// The painter of slide objects: each one in its place, turned, mirrored and as its animation has it.
import { type AnimationState, transformAnimatedElement } from '../slide-animation.ts'
import { tableDrawing } from '../slide-data-objects.ts'
import { slideShape } from '../slide-shapes.ts'
import type { SlideObject } from '../types.ts'
import { decodePicture } from './bitmap.ts'
import { drawChart } from './chart.ts'
import { type DrawingContext, drawApart } from './context.ts'
import { complexFill, hasPlainFill } from './fill.ts'
import { drawPicture } from './picture.ts'
import { drawShape } from './shape.ts'
import { fillTableCells } from './table.ts'

const defaultTimerSeconds = 600
const clockFormat = new Intl.DateTimeFormat('zh-CN', {
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  hourCycle: 'h23',
})

function widgetText({ widget, duration }: SlideObject, startedAt: number | undefined): string {
  const now = Date.now()
  if (widget === 'clock') return clockFormat.format(now)
  const seconds = (now - (startedAt ?? now)) / 1000
  const left = Math.max(0, Math.ceil((duration || defaultTimerSeconds) - seconds))
  return [Math.floor(left / 60), left % 60].map(part => String(part).padStart(2, '0')).join(':')
}

/** From page units to the object's own: the origin in the corner of its box. */
function enterFrame(ctx: DrawingContext, object: SlideObject, state: AnimationState | undefined): void {
  const { x, y, width, height, rotation, flipH, flipV, opacity = 1 } = object
  ctx.globalAlpha *= opacity
  transformAnimatedElement(ctx, state, x, y, width, height)
  if (!rotation && !flipH && !flipV) {
    ctx.translate(x, y)
    return
  }
  ctx.translate(x + width / 2, y + height / 2)
  if (rotation) ctx.rotate((rotation * Math.PI) / 180)
  ctx.scale(flipH ? -1 : 1, flipV ? -1 : 1)
  ctx.translate(-width / 2, -height / 2)
}

/** The one picture that drawing the object takes. */
function pictureOf(object: SlideObject): Blob | undefined {
  const { kind, blob, pptxChart, shape } = object
  if (kind === 'image' && blob) return blob
  if (!object.fillImage || kind === 'table' || (kind === 'chart' ? !pptxChart : slideShape(shape)?.line))
    return undefined
  const fill = complexFill(object)
  return fill && 'picture' in fill ? fill.picture : undefined
}

function drawContent(ctx: DrawingContext, object: SlideObject, bitmap: ImageBitmap | undefined): void {
  if (object.kind === 'chart') drawChart(ctx, object, bitmap)
  else if (object.kind !== 'image' || !object.blob) drawShape(ctx, object, bitmap)
  else if (bitmap) drawPicture(ctx, object, bitmap)
}

function drawSingle(
  ctx: DrawingContext,
  object: SlideObject,
  state: AnimationState | undefined,
  bitmap?: ImageBitmap,
): void {
  drawApart(ctx, () => {
    enterFrame(ctx, object, state)
    drawContent(ctx, object, bitmap)
  })
}

async function drawWithPicture(
  ctx: DrawingContext,
  object: SlideObject,
  state: AnimationState | undefined,
  picture: Blob,
): Promise<void> {
  const bitmap = await decodePicture(ctx, picture)
  try {
    drawSingle(ctx, object, state, bitmap)
  } finally {
    if (!ctx.animationBitmap) bitmap?.close()
  }
}

async function drawTable(ctx: DrawingContext, table: SlideObject, state: AnimationState | undefined): Promise<void> {
  ctx.save()
  try {
    enterFrame(ctx, table, state)
    await drawObjects(ctx, fillTableCells(ctx, tableDrawing(table)))
  } finally {
    ctx.restore()
  }
}

/** Imported pages may hold a thousand of these. */
function isBareBox(object: SlideObject): boolean {
  const { text, widget, stroke, rotation } = object
  return !text && !widget && !stroke && !rotation && hasPlainFill(object)
}

/** Draws the objects from back to front; the context is left as it was found. */
export async function drawObjects(ctx: DrawingContext, objects: readonly SlideObject[]): Promise<void> {
  ctx.save()
  try {
    for (const object of objects) {
      const state = object.id === undefined ? undefined : ctx.elementAnimations?.get(object.id)
      if (object.hidden || state?.opacity === 0) continue
      if (!state && isBareBox(object)) {
        ctx.fillStyle = object.fill!
        ctx.fillRect(object.x, object.y, object.width, object.height)
        continue
      }
      const { widget } = object
      const shown = widget ? { ...object, text: widgetText(object, ctx.widgetStartedAt) } : object
      const picture = pictureOf(shown)
      if (shown.kind === 'table') await drawTable(ctx, shown, state)
      else if (picture) await drawWithPicture(ctx, shown, state, picture)
      else drawSingle(ctx, shown, state)
    }
  } finally {
    ctx.restore()
  }
}
