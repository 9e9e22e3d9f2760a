// Copies of objects, in place or for any page of any document. The object itself stays in this window: the system's
// clipboard gets its text, and a mark by which a later paste knows that nothing newer was copied.

import { t } from '../../../common/i18n.ts'
import { copyRecord, slideLayerItems } from '../../../slides/slide-geometry.ts'
import { copiedSlideObject, copySlideObject } from '../../../slides/slide-objects.ts'
import type { Slide, SlideObject } from '../../../slides/types.ts'
import { isCanvasMeant, isInText } from '../../canvas-meant.ts'
import { options } from '../given.ts'
import { selectedObject } from './selected.ts'
import { objectChanged, selectObject } from './selection.ts'

const objectType = 'application/x-velarion-slide-object'
const copyOffset = 24

function copyOf(object: SlideObject): SlideObject {
  const { tablePart: _, ...copy } = copyRecord(object)
  return {
    ...copy,
    id: crypto.randomUUID(),
    locked: false,
    x: copy.x + copyOffset,
    y: copy.y + copyOffset,
  }
}

function writeSystemClipboard(text: string): void {
  const write = (event: ClipboardEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    if (text) event.clipboardData?.setData('text/plain', text)
    event.clipboardData?.setData(objectType, '1')
  }
  document.addEventListener('copy', write, { capture: true, once: true })
  try {
    document.execCommand('copy')
  } finally {
    document.removeEventListener('copy', write, { capture: true })
  }
}

function put(slide: Slide, object: SlideObject, message: string): void {
  options.beforeChange()
  const copy = copyOf(object)
  slideLayerItems(slide).push(copy)
  selectObject(copy.id)
  objectChanged()
  // The next key is meant for the copy, also after a press on a button or a page's card.
  options.canvas.focus({ preventScroll: true })
  options.report(message)
}

function pasteFrom(data: DataTransfer): boolean {
  const picture = [...data.files].find(({ type }) => type.startsWith('image/'))
  if (picture) options.insertImage(picture)
  else if (canPaste() && (!data.types.length || data.types.includes(objectType))) pasteObject()
  else return false
  return true
}

export function copyToClipboard(element = selectedObject()): void {
  if (!element) return
  copySlideObject(element)
  writeSystemClipboard(element.text ?? '')
  options.report(t('已复制对象，可切换页面或文档后粘贴。'))
}

export const canPaste = (): boolean => copiedSlideObject() !== undefined

export function pasteObject(): void {
  const copied = copiedSlideObject()
  const slide = options.getSlide()
  if (copied && slide && !options.isBusy()) put(slide, copied, t('已粘贴对象并选中，可撤销。'))
}

/** Duplicates the current object. */
export function copyObject(): void {
  const object = selectedObject()
  const slide = options.getSlide()
  if (object && slide) put(slide, object, t('已创建对象副本并选中，可撤销。'))
}

export function setupClipboard(): void {
  const { canvas } = options
  // The browser sends a paste to the selected text, wherever the focus is. Only what has the focus takes it.
  document.addEventListener(
    'paste',
    event => {
      const isWriting = document.activeElement?.matches('.slide-canvas-text-editor')
      const types = event.clipboardData?.types ?? []
      // Into a text that is written come the words of the object, if it has any.
      const bringsObjectAlone = types.includes(objectType) && !types.includes('text/plain')
      if (!canvas.checkVisibility() || !(isCanvasMeant() || (isWriting && bringsObjectAlone))) return
      options.finishText()
      const isTaken = !options.isBusy() && event.clipboardData !== null && pasteFrom(event.clipboardData)
      if (!isTaken && !isInText(event.target)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    { capture: true },
  )
}
