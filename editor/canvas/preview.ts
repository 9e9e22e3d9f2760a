// Draws the current page on the canvas, throttled: one drawing at a time, at most one for each frame of the display,
// and always the last state.

import { t } from '../../common/i18n.ts'
import { followed } from '../../common/signals.ts'
import { $, copyDrawing, element } from '../../common/ui-actions.ts'
import { activeObjects } from '../../slides/slide-geometry.ts'
import { hasSlideMotion, releaseSlideMotion, syncSlideMotion } from '../../slides/slide-motion.ts'
import { drawAuthoredSlide, type SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import { isWritingOnCanvas } from '../canvas-text/writing.ts'
import { canvasScale, pageStep } from '../display-scale.ts'
import { session } from '../given.ts'
import { positionFloatingTools } from '../inspector/floating-tools.ts'
import { checkObjects, selectedObject } from '../object-editor.ts'
import { animationPanel } from '../slide-animation-panel.ts'
import { findCanvas } from './find-canvas.ts'
import { syncBaseSelection, syncEmptyPlaceholders } from './overlays.ts'
import { createPictureMemory } from './picture-memory.ts'
import { invalidateStyleThumbnail, pageThumbnail, paintThumbnail } from './thumbnails.ts'

const widgetRefreshMs = 1000

/** Each drawing of the page that has come onto the canvas: what lies over it follows. */
export const drawing = followed({ shown: {} })

const pictures = createPictureMemory()
/** Draws off screen; a canvas that keeps its size is ready at once. */
let buffer: SlideCanvas
/** Goes up with every change, and with everything that makes a drawing useless. */
let request = 0
let isScheduled = false
let isRendering = false
let drawnScale = 0

const isVisible = () => session.model !== undefined && !$('#slide-editor').hidden && !session.viewingGroupPages

function schedulePreview(): void {
  if (isScheduled || isRendering || !session.model) return
  isScheduled = true
  requestAnimationFrame(async () => {
    isScheduled = false
    const slide = session.slide()
    if (!slide || !isVisible()) return
    isRendering = true
    const own = request
    const failure = t('无法预览当前页，请检查图片。')
    try {
      await draw(slide)
      // Whatever else has been reported meanwhile stays.
      if ($('#slide-editor-status').textContent === failure) session.report('')
    } catch {
      if (request === own) session.report(failure)
    } finally {
      isRendering = false
    }
    if (request !== own) schedulePreview()
  })
}

/**
 * While an object is dragged every drawing is overtaken before it ends. Each is shown all the same as long as its
 * page is the current one, or the page would stand still until the hand rests.
 */
async function draw(slide: Slide): Promise<void> {
  const thumbnail = pageThumbnail(slide)
  thumbnail.version += 1
  const { version } = thumbnail
  const scale = canvasScale(findCanvas())
  drawnScale = scale
  await pictures.draw(async bitmap => {
    const writtenObject = isWritingOnCanvas() ? selectedObject()?.id : undefined
    const options = { editSlots: true, bitmap, writtenObject }
    const isWanted = () => session.slide() === slide && isVisible()
    await drawAuthoredSlide(buffer, slide, scale, options)
    if (thumbnail.version === version) paintThumbnail(thumbnail, buffer)
    if (isWanted() && hasSlideMotion(slide)) {
      await drawAuthoredSlide(buffer, slide, scale, { ...options, motion: true })
    }
    if (isWanted()) show(slide)
  })
}

function show(slide: Slide): void {
  const canvas = findCanvas()
  syncSlideMotion(canvas.parentElement!, slide)
  const { pageHeight, editableRegions, placeholderRegions } = buffer
  const isNew = canvas.slotsFor !== slide
  Object.assign(canvas, { pageHeight, editableRegions, placeholderRegions, slotsFor: slide })
  copyDrawing(buffer, canvas, buffer.width)
  syncBaseSelection()
  syncEmptyPlaceholders(slide)
  positionFloatingTools()
  drawing.shown = {}
  // Its fonts may have come only with the drawing.
  if (isNew) checkObjects()
}

function redraw(): void {
  request += 1
  schedulePreview()
}

/** The cards take the place of the canvas: a drawing on the way is dropped, moving backgrounds stop. */
export function hideCanvas(): void {
  request += 1
  releaseSlideMotion(findCanvas().parentElement!)
  pictures.release()
}

/** After every change of the current page. */
export function refreshPreview(): void {
  request += 1
  const slide = session.slide()
  if (!slide) return
  session.touched()
  if (session.viewingGroupPages) {
    invalidateStyleThumbnail(slide)
    return
  }
  // A preview of the animations lies over the canvas, and would hide what has changed.
  if (findCanvas().parentElement!.matches('.is-animation-preview')) animationPanel.stopPreview()
  const thumbnail = pageThumbnail(slide)
  thumbnail.ready = false
  thumbnail.version += 1
  schedulePreview()
}

/** Leaves nothing of the page on the canvas. */
export function clearCanvas(): void {
  const canvas = findCanvas()
  hideCanvas()
  Object.assign(canvas, { editableRegions: [], placeholderRegions: [], slotsFor: undefined })
  // The next document would open with a glimpse of this one.
  canvas.width = canvas.height = 0
}

export function setupPreview(): void {
  const canvas = findCanvas()
  buffer = element('canvas')
  const fitSteps = () => canvas.parentElement!.style.setProperty('--page-step', `${pageStep / devicePixelRatio}px`)
  fitSteps()
  window.addEventListener('resize', fitSteps)

  new ResizeObserver(() => {
    if (!isVisible() || !canvas.clientWidth) return
    if (canvasScale(canvas) !== drawnScale) redraw()
  }).observe(canvas.parentElement!)

  setInterval(() => {
    const slide = session.slide()
    if (!slide || !isVisible() || session.busy) return
    if (activeObjects(slide).some(({ widget }) => widget)) redraw()
  }, widgetRefreshMs)
}
