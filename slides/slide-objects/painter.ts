// The painter of slide objects: each one in its place, turned, mirrored and as its animation has it.
import { type AnimationState, transformAnimatedElement } from '../slide-animation.ts'
import type { SlideObject } from '../types.ts'
import { decodePicture } from './bitmap.ts'
import type { DrawingContext } from './context.ts'
import { hasPlainFill } from './fill.ts'
import { drawingOf } from './kinds.ts'

/**
 * Also stands in for a duration of 0, since the fallback uses `||`; the countdown then begins at
 * 10:00.
 */
const defaultTimerSeconds = 600
const clockFormat = new Intl.DateTimeFormat('zh-CN', {
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  hourCycle: 'h23',
})

/**
 * Any widget but the clock counts down. Without a start time no seconds have passed, so the full
 * duration shows.
 */
function widgetText({ widget, duration }: SlideObject, startedAt: number | undefined): string {
  const now = Date.now()
  if (widget === 'clock') return clockFormat.format(now)
  const seconds = (now - (startedAt ?? now)) / 1000
  // Rounded up, so that 90 seconds still read 01:30 after 0.4 of one, and held at 00:00 once time
  // is up.
  const left = Math.max(0, Math.ceil((duration || defaultTimerSeconds) - seconds))
  return [Math.floor(left / 60), left % 60].map(part => String(part).padStart(2, '0')).join(':')
}

/** From page units to the object's own: the origin in the corner of its box. */
function enterFrame(ctx: DrawingContext, object: SlideObject, state: AnimationState | undefined): void {
  const { x, y, width, height, rotation, flipH, flipV, opacity = 1 } = object
  // Multiplied, not set, so that the alpha already on the context still counts.
  ctx.globalAlpha *= opacity
  transformAnimatedElement(ctx, state, x, y, width, height)
  if (!rotation && !flipH && !flipV) {
    ctx.translate(x, y)
    return
  }
  // Points go through these steps from the last to the first: centred, mirrored, turned, then
  // moved to the page. With x 10, width 100 and flipH, the left edge goes from 0 to -50, to 50, to
  // 110.
  ctx.translate(x + width / 2, y + height / 2)
  if (rotation) ctx.rotate((rotation * Math.PI) / 180)
  ctx.scale(flipH ? -1 : 1, flipV ? -1 : 1)
  ctx.translate(-width / 2, -height / 2)
}

async function drawObject(
  ctx: DrawingContext,
  object: SlideObject,
  state: AnimationState | undefined,
  bitmap?: ImageBitmap,
): Promise<void> {
  ctx.save()
  try {
    enterFrame(ctx, object, state)
    // Awaited inside the try, so that the frame stays in force until a slow drawing has ended.
    await drawingOf(object).draw(ctx, object, bitmap, drawObjects)
  } finally {
    ctx.restore()
  }
}

async function drawWithPicture(
  ctx: DrawingContext,
  object: SlideObject,
  state: AnimationState | undefined,
  picture: Blob,
): Promise<void> {
  const bitmap = await decodePicture(ctx, picture)
  try {
    await drawObject(ctx, object, state, bitmap)
  } finally {
    // Closed even when drawing fails, but left open while the context has an animationBitmap.
    if (!ctx.animationBitmap) bitmap?.close()
  }
}

/** Imported pages may hold a thousand of these. */
function isBareBox(object: SlideObject): boolean {
  // Mirroring needs no check: a plainly filled rectangle looks the same either way.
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
      // A copy takes the text of this moment, so the slide's own object stays unchanged.
      const shown = widget ? { ...object, text: widgetText(object, ctx.widgetStartedAt) } : object
      const picture = drawingOf(shown).picture(shown)
      if (picture) await drawWithPicture(ctx, shown, state, picture)
      else await drawObject(ctx, shown, state)
    }
  } finally {
    ctx.restore()
  }
}
