// What lies behind the text and objects of a page: its colour, its pictures, shading, and the ornaments of layouts.
import {
  drawBackgroundGradient,
  drawImportedGradient,
  drawImportedPattern,
  validImportedGradient,
  validImportedPattern,
} from '../slide-background-gradient.ts'
import type { Box, Slide, SlideObject } from '../types.ts'
import { drawBitmap, insetBox } from './bitmap.ts'
import { type DrawingContext, drawApart } from './context.ts'
import { complexFill, hasPlainFill } from './fill.ts'
import { type PagePlan, pageWidth } from './page-plan.ts'

const featurePictureLeft = 808
const veil = { flat: '#080d16a3', cover: { 0: '#080d16e8', 0.72: '#080d16a3', 1: '#080d163d' } }

/** Fills the page from `left` on with the middle of the picture. */
export function drawCover(
  context: DrawingContext,
  image: ImageBitmap,
  left: number,
  width: number,
  pageHeight: number,
): void {
  const scale = Math.max(width / image.width, pageHeight / image.height)
  const part = { width: width / scale, height: pageHeight / scale }
  const middle = { x: (image.width - part.width) / 2, y: (image.height - part.height) / 2, ...part }
  drawBitmap(context, image, { x: left, y: 0, width, height: pageHeight }, middle)
}

/** A background picture, darkened where text is to be read on it. */
export function drawBackground(
  context: DrawingContext,
  image: ImageBitmap,
  hasText: boolean,
  layout: string,
  pageHeight: number,
): void {
  drawCover(context, image, 0, pageWidth, pageHeight)
  if (!hasText) return
  if (layout === 'cover') {
    const gradient = context.createLinearGradient(0, 0, pageWidth, 0)
    for (const [offset, color] of Object.entries(veil.cover)) gradient.addColorStop(Number(offset), color)
    context.fillStyle = gradient
  } else context.fillStyle = veil.flat
  context.fillRect(0, 0, pageWidth, pageHeight)
}

export function drawPageBackground(context: DrawingContext, plan: PagePlan, picture: ImageBitmap | undefined): void {
  const { tone, pageHeight, hasText, layout, isFeaturePicture, overlay } = plan
  context.fillStyle = tone.background
  context.fillRect(0, 0, pageWidth, pageHeight)
  if (!picture) return
  if (isFeaturePicture) drawCover(context, picture, featurePictureLeft, pageWidth - featurePictureLeft, pageHeight)
  else drawBackground(context, picture, hasText && !overlay, layout, pageHeight)
}

export function drawPageOverlay(context: DrawingContext, { overlay, isFeaturePicture, pageHeight }: PagePlan): void {
  if (!overlay) return
  const left = isFeaturePicture ? featurePictureLeft : 0
  drawBackgroundGradient(context, overlay, left, pageWidth - left, pageHeight)
}

/** Whether the object takes the whole box, as pictures do that somebody has drawn over a page. */
function coversBox(object: SlideObject, box: Box): boolean {
  const { x, y, width, height, hidden, kind, fill, opacity = 1 } = object
  const right = box.x + box.width - 1
  const bottom = box.y + box.height - 1
  // Through a faint picture the page shows its white.
  if (hidden || opacity < 1 || x > box.x + 1 || y > box.y + 1 || x + width < right || y + height < bottom) return false
  return (
    kind === 'image' || !!complexFill(object) || (hasPlainFill(object) && fill !== '#ffffff' && fill !== 'transparent')
  )
}

/** Whether nobody sees the white of an imported page. */
function isCovered(
  { sourceGradient, sourcePattern, elements }: Slide,
  image: ImageBitmap | undefined,
  box: Box,
): boolean {
  return !!image || !!sourceGradient || !!sourcePattern || !!elements?.some(object => coversBox(object, box))
}

/** Black around the box. */
function darkenSides(context: DrawingContext, box: Box, pageHeight: number): void {
  context.beginPath()
  context.rect(0, 0, pageWidth, pageHeight)
  context.rect(box.x, box.y, box.width, box.height)
  context.fillStyle = '#000000'
  context.fill('evenodd')
}

/** The background of a page of an imported file, whose own page may be smaller than ours. */
export function drawImportedBackground(
  context: DrawingContext,
  slide: Slide,
  image: ImageBitmap | undefined,
  pageHeight: number,
): void {
  const { sourceBackground, sourceViewport, sourceGradient, sourcePattern, sourceBackgroundInset } = slide
  context.fillStyle = '#ffffff'
  if (sourceBackground) context.fillStyle = sourceBackground
  const isWhite = context.fillStyle === '#ffffff'
  context.fillRect(0, 0, pageWidth, pageHeight)
  const { width, height } = sourceViewport ?? { width: 1600, height: 900 }
  const scale = Math.min(1, pageWidth / width, pageHeight / height)
  const box = {
    x: (pageWidth - width * scale) / 2,
    y: (pageHeight - height * scale) / 2,
    width: width * scale,
    height: height * scale,
  }
  if (validImportedGradient(sourceGradient)) {
    drawImportedGradient(context, sourceGradient, box.x, box.y, box.width, box.height)
  }
  if (validImportedPattern(sourcePattern)) {
    drawImportedPattern(context, sourcePattern, box.x, box.y, box.width, box.height)
  }
  const isSmaller = box.width < pageWidth - 1 || box.height < pageHeight - 1
  // Nobody sees the white beneath a dark picture, but on the screens it would glare at its sides.
  if (isWhite && isSmaller && isCovered(slide, image, box)) darkenSides(context, box, pageHeight)
  if (!image) return
  drawApart(context, () => {
    context.beginPath()
    context.rect(box.x, box.y, box.width, box.height)
    context.clip()
    drawBitmap(context, image, insetBox(box, sourceBackgroundInset))
  })
}

const frameColor = '#b7a58a'

const cross = { top: 110, bottom: 165 }

/** In the frame of the title and body layout, whose text begins at `textTop`. */
export function drawLayoutOrnaments(
  context: DrawingContext,
  { layout, tone }: PagePlan,
  hasPicture: boolean,
  textTop: number,
): void {
  context.fillStyle = tone.accent
  context.lineWidth = 2
  if (layout === 'columns') context.fillRect(790, 120, 2, 660)
  if (layout === 'framed') {
    context.strokeStyle = frameColor
    context.strokeRect(60, 60, 1480, 780)
    // Much text takes the place of the cross.
    if (textTop > cross.bottom) {
      context.beginPath()
      context.moveTo(800, cross.top)
      context.lineTo(800, cross.bottom)
      context.moveTo(778, 130)
      context.lineTo(822, 130)
      context.stroke()
    }
  }
  if (layout === 'poster' && !hasPicture) {
    context.fillRect(110, 110, 150, 12)
    context.strokeStyle = tone.accent
    const alpha = context.globalAlpha
    context.globalAlpha *= 0.2
    context.strokeRect(1160, 0, 440, 900)
    context.globalAlpha = alpha
  }
}
