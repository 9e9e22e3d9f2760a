// The text area in which an object's text is written: it lies over the object and shows the letters where they will
// stand.

import { t } from '../../../common/i18n.ts'
import { objectFont } from '../../../common/slide-fonts.ts'
import { defaultTextStyle, textInsets } from '../../../slides/slide-text.ts'
import type { Slide, SlideObject } from '../../../slides/types.ts'
import { placeOnPage } from './place.ts'
import { canvasTextArea, shownScale, sizeLetters } from './text-area.ts'

export function createTextArea(object: SlideObject, slide: Slide): HTMLTextAreaElement {
  const style = { ...defaultTextStyle, ...object.style }
  const look = { ...style, font: objectFont(style.font) }
  const input = canvasTextArea(t('直接编辑画布文字'), object.text ?? '', look)
  placeOnPage(input, object, slide)
  return input
}

/** Shows letters and insets as large as the canvas does. */
export function fitTextArea(input: HTMLTextAreaElement, canvas: HTMLCanvasElement, object: SlideObject): void {
  const scale = shownScale(canvas)
  const { top, right, bottom, left } = textInsets(object)
  input.style.padding = [top, right, bottom, left].map(inset => `${inset * scale}px`).join(' ')
  sizeLetters(input, canvas, object.style?.size ?? defaultTextStyle.size)
  alignTextArea(input, object)
}

/** A text area begins at its top. Text that stands lower in its object gets the free room above it, as a border. */
export function alignTextArea(input: HTMLTextAreaElement, { verticalAlign }: SlideObject): void {
  if (verticalAlign !== 'middle' && verticalAlign !== 'bottom') return
  const { style, scrollTop } = input
  const { height } = style
  style.borderTopWidth = '0'
  const room = input.clientHeight
  // Without a height of its own it tells how high its text is.
  style.height = '0'
  const free = Math.max(0, room - input.scrollHeight)
  style.height = height
  style.borderTopWidth = `${free * (verticalAlign === 'middle' ? 0.5 : 1)}px`
  input.scrollTop = scrollTop
}
