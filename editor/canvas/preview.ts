// Draws the current page on the canvas: one drawing at a time, at most one for each frame, and the last state always.

import { t } from '../../common/i18n.ts'
import { $, copyDrawing, element } from '../../common/ui-actions.ts'
import { activeObjects } from '../../slides/slide-geometry.ts'
import { hasSlideMotion, releaseSlideMotion, syncSlideMotion } from '../../slides/slide-motion.ts'
import { drawAuthoredSlide, type SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import { isWritingOnCanvas } from '../canvas-text/writing.ts'
import { followCanvasText } from '../canvas-text.ts'
import { displayScale } from '../display-scale.ts'
import type { CanvasOperations, Editor, EditorCanvas } from '../types.ts'
import { createPictureMemory } from './picture-memory.ts'
import { invalidateStyleThumbnail, pageThumbnail, paintThumbnail } from './thumbnails.ts'

const widgetRefreshMs = 1000

export interface CanvasPreview {
  operations: Pick<CanvasOperations, 'refreshPreview' | 'hideCanvas'>
  /** Leaves nothing of the page on the canvas. */
  clear(): void
}

export function createPreview(editor: Editor, canvas: EditorCanvas): CanvasPreview {
  const { session } = editor
  const panel = $('#slide-editor')
  const status = $('#slide-editor-status')
  const host = canvas.parentElement!
  const pictures = createPictureMemory()
  /** Draws off screen; a canvas that keeps its size is ready at once. */
  const buffer: SlideCanvas = element('canvas')
  /** Goes up with every change, and with everything that makes a drawing useless. */
  let request = 0
  let isScheduled = false
  let isRendering = false
  let drawnScale = 0

  const isVisible = () => session.model !== undefined && !panel.hidden && !session.viewingGroupPages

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
        if (status.textContent === failure) session.report('')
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
    const scale = displayScale(canvas)
    drawnScale = scale
    await pictures.draw(async bitmap => {
      const writtenObject = isWritingOnCanvas() ? editor.operations.objectEditor.current()?.id : undefined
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
    syncSlideMotion(host, slide)
    const { pageHeight, editableRegions, placeholderRegions } = buffer
    const isNew = canvas.slotsFor !== slide
    Object.assign(canvas, { pageHeight, editableRegions, placeholderRegions, slotsFor: slide })
    copyDrawing(buffer, canvas, buffer.width)
    const { operations } = editor
    operations.syncBaseSelection()
    operations.syncEmptyPlaceholders(slide)
    operations.positionFloatingTools()
    followCanvasText()
    // Its fonts may have come only with the drawing.
    if (isNew) operations.objectEditor.checkOverflow()
  }

  function redraw(): void {
    request += 1
    schedulePreview()
  }

  new ResizeObserver(() => {
    if (!isVisible() || !canvas.clientWidth) return
    if (Math.abs(displayScale(canvas) - drawnScale) * 1600 > 1) redraw()
  }).observe(host)

  setInterval(() => {
    const slide = session.slide()
    if (!slide || !isVisible() || session.busy) return
    if (activeObjects(slide).some(({ widget }) => widget)) redraw()
  }, widgetRefreshMs)

  function hideCanvas(): void {
    request += 1
    releaseSlideMotion(host)
    pictures.release()
  }

  return {
    operations: {
      refreshPreview() {
        request += 1
        const slide = session.slide()
        if (!slide) return
        session.touched()
        if (session.viewingGroupPages) {
          invalidateStyleThumbnail(slide)
          return
        }
        // A preview of the animations lies over the canvas, and would hide what has changed.
        if (host.matches('.is-animation-preview')) editor.operations.animationPanel.stopPreview()
        const thumbnail = pageThumbnail(slide)
        thumbnail.ready = false
        thumbnail.version += 1
        schedulePreview()
      },
      hideCanvas,
    },
    clear() {
      hideCanvas()
      Object.assign(canvas, { editableRegions: [], placeholderRegions: [], slotsFor: undefined })
      // The next document would open with a glimpse of this one.
      canvas.width = canvas.height = 0
    },
  }
}
