// The picture of one page and step, for cards, thumbnails and the booth's preview.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { copyDrawing } from '../../common/ui-actions.ts'
import { slideAtStep } from '../../slides/sermon-outline.ts'
import type { PictureDecoder } from '../../slides/slide-animation.ts'
import { drawAuthoredSlide, type SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide, SteppedSlide } from '../../slides/types.ts'
import { readStoredPage } from '../pages.ts'

const plain = { width: 480, height: 270, background: '#171b28', text: '#ffffff', x: 20, y: 30 }

/** What the steps of a page have in common, from who paints several of them. */
export interface PageSource {
  page: Promise<Slide | undefined>
  bitmap: PictureDecoder
}

/** Fills the canvas in the size in which it stands on the page: small letters stay whole. */
export function showPicture(picture: HTMLCanvasElement, canvas: HTMLCanvasElement): void {
  copyDrawing(picture, canvas, Math.min(picture.width, Math.round(canvas.clientWidth * devicePixelRatio)))
}

/**
 * Gives the slide that was drawn, or nothing for a page without one: that of an older PDF document, or one that is
 * gone. Films are not read, so `mediaAt` of the slide gives their names and places, but no file.
 */
export async function paintBooth(
  canvas: SlideCanvas,
  state: PresentationFrame,
  scale = 0.4,
  source?: PageSource,
): Promise<SteppedSlide | undefined> {
  const page = await (source?.page ?? readStoredPage(state))
  if (page) {
    const slide = slideAtStep(page, state.step, state.activeAnimationTriggers)
    await drawAuthoredSlide(canvas, slide, scale, { bitmap: source?.bitmap })
    return slide
  }
  canvas.width = plain.width
  canvas.height = plain.height
  const context = canvas.getContext('2d')!
  context.fillStyle = plain.background
  context.fillRect(0, 0, plain.width, plain.height)
  context.fillStyle = plain.text
  context.font = '16px sans-serif'
  context.fillText(t('此页面请在投影窗口核对'), plain.x, plain.y)
  return undefined
}
