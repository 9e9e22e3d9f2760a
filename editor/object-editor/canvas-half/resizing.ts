// The four handles of the selection frame. A drag counts from the press; Escape takes it back.

import { t } from '../../../common/i18n.ts'
import { element } from '../../../common/ui-actions.ts'
import { type ElementCorner, resizeSlideElement } from '../../../slides/slide-geometry.ts'
import type { Box, Slide, SlideObject } from '../../../slides/types.ts'
import { options } from '../given.ts'
import { showPlace } from '../inspected.ts'
import { keepWordsUnselected, pageScale } from './place.ts'
import { selectedObject } from './selected.ts'
import { objectChanged } from './selection.ts'

/**
 * Turns a drag on a corner into a new box for the selected object. A press records the pointer,
 * the object and its box; each move computes the size afresh from that record, and the end drops
 * the listeners, gives back the pointer and reports the change. One variable holds the running
 * drag for all handles, so a new press replaces an older one. The keys of this table also decide
 * which handles are made, and in which order.
 */
const cornerNames: Readonly<Record<ElementCorner, string>> = { nw: '左上', ne: '右上', sw: '左下', se: '右下' }

interface Resize {
  handle: HTMLElement
  corner: ElementCorner
  object: SlideObject
  slide: Slide
  press: PointerEvent
  /**
   * The box at the press, without rotation: the base of each step, and what a cancelled drag puts
   * back.
   */
  original: Box
  listeners: AbortController
}

let resize: Resize | undefined

/** Another page shows. */
export function forgetResize(): void {
  // The object keeps the size it has reached; only a cancelled finish restores it.
  resize?.listeners.abort()
  resize = undefined
}

function finish(isCancelled = false): void {
  if (!resize) return
  const { handle, object, press, original } = resize
  // Comes before the release of the pointer: that fires lostpointercapture, which would otherwise
  // finish a second time.
  forgetResize()
  if (isCancelled) Object.assign(object, original)
  if (handle.hasPointerCapture(press.pointerId)) handle.releasePointerCapture(press.pointerId)
  showPlace()
  objectChanged()
  // No key does anything on a handle.
  if (document.activeElement === handle) options.canvas.focus({ preventScroll: true })
}

function move(event: PointerEvent): void {
  if (!resize) return
  const { corner, object, slide, press, original } = resize
  const isCancelled = options.isBusy() || options.getSlide() !== slide
  // A button that is no longer held means the release was missed, and the new size stays. A busy
  // editor or another slide takes it back.
  if (isCancelled || !(event.buttons & 1)) {
    finish(isCancelled)
    return
  }
  // Measured at each move, as the canvas may change its size meanwhile. A page of 1920 units shown
  // 960 pixels wide gives 2, so 30 pixels are 60 units.
  const scale = pageScale(options.canvas, slide)
  const dx = (event.clientX - press.clientX) * scale.x
  const dy = (event.clientY - press.clientY) * scale.y
  // Starting from the original box keeps the distances, which count from the press, from adding
  // up.
  const turned = { ...original, rotation: object.rotation ?? 0 }
  Object.assign(object, resizeSlideElement(turned, corner, dx, dy, event.shiftKey))
  objectChanged()
}

function start(handle: HTMLElement, corner: ElementCorner, press: PointerEvent): void {
  const slide = options.getSlide()
  const object = selectedObject()
  if (press.button !== 0 || options.isBusy() || !slide || !object || object.locked) return
  press.stopPropagation()
  handle.focus({ preventScroll: true })
  forgetResize()
  const { x, y, width, height } = object
  const listeners = new AbortController()
  resize = { handle, corner, object, slide, press, original: { x, y, width, height }, listeners }
  handle.setPointerCapture(press.pointerId)

  const listen = (target: EventTarget, type: string, run: (event: PointerEvent) => void) =>
    target.addEventListener(
      type,
      event => {
        // A second finger must neither move nor end this drag.
        if (event instanceof PointerEvent && event.pointerId === press.pointerId) run(event)
      },
      { capture: true, signal: listeners.signal },
    )
  listen(window, 'pointermove', move)
  listen(window, 'pointerup', () => finish())
  listen(window, 'pointercancel', () => finish(true))
  listen(handle, 'lostpointercapture', () => finish())
}

export function createResizeHandles(): HTMLElement[] {
  return (Object.keys(cornerNames) as ElementCorner[]).map(corner => {
    const handle = element('button', 'slide-object-resize')
    handle.type = 'button'
    // Out of the tab order, yet a press can still focus it, which brings Escape to the listener
    // below.
    handle.tabIndex = -1
    handle.dataset.corner = corner
    handle.ariaLabel = t('调整{0}角尺寸', [t(cornerNames[corner])])
    handle.title = t('拖动调整大小，按住 Shift 保持比例')
    keepWordsUnselected(handle)
    handle.addEventListener('pointerdown', event => start(handle, corner, event))
    handle.addEventListener('keydown', event => {
      // Without a running drag Escape passes on to whoever else listens.
      if (event.key !== 'Escape' || !resize) return
      event.preventDefault()
      event.stopPropagation()
      finish(true)
    })
    return handle
  })
}
