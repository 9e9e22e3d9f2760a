// Draws one page of a presentation: every slide picture comes from here, from the thumbnail to the screen.
import { t } from '../../common/i18n.ts'
import { defaultSlideFont } from '../../common/slide-fonts.ts'
import { bodyRevealCount } from '../sermon-outline.ts'
import {
  type AnimationStates,
  animationTimeline,
  elementAnimationFrame,
  type PictureDecoder,
  transformAnimatedElement,
} from '../slide-animation.ts'
import type { SteppedSlide } from '../types.ts'
import { containedBox, drawBitmap } from './bitmap.ts'
import { type DrawingContext, drawApart, resizeCanvas } from './context.ts'
import { drawImportedBackground, drawLayoutOrnaments, drawPageBackground, drawPageOverlay } from './page-background.ts'
import { drawPageText, textTop } from './page-blocks.ts'
import { fittedPageText } from './page-fit.ts'
import { loadPageFonts } from './page-fonts.ts'
import { type PagePictures, readPagePictures } from './page-pictures.ts'
import { type PagePlan, pageWidth, planPage } from './page-plan.ts'
import { pagePictureBox, placeholderRegions, type SlideCanvas } from './page-regions.ts'
import { drawObjects } from './painter.ts'

export interface DrawOptions {
  /** The caller plays the page's moving background behind the canvas. */
  motion?: boolean
  /** Its owner releases the pictures that it gives. */
  bitmap?: PictureDecoder
  /** Without them a stepped slide is drawn at the end of its step. */
  animations?: AnimationStates
  /** The id of the object in which text is being written. */
  writtenObject?: string | undefined
  /** Notes where a title, a body or a picture could be added. */
  editSlots?: boolean
}

const mediaLabel = { size: 30, x: 800, y: 820 }

function finalStates(slide: SteppedSlide): AnimationStates | undefined {
  const { animationStep, activeAnimationTriggers } = slide
  if (animationStep === undefined) return undefined
  const timeline = animationTimeline(slide, bodyRevealCount(slide))
  return elementAnimationFrame(timeline, animationStep, undefined, activeAnimationTriggers)
}

/** 1600 times a scale in hundredths may end just below the whole number that it means. */
const pixels = (length: number, scale: number) => Math.floor(length * scale + 0.001)

/** An imported page shown as the picture of its original, with the web links that lie on it. */
function drawReference(context: DrawingContext, { slide, pageHeight }: PagePlan, reference: ImageBitmap): void {
  const box = containedBox(reference, { x: 0, y: 0, width: pageWidth, height: pageHeight })
  drawBitmap(context, reference, box)
  const scale = box.width / reference.width
  for (const link of slide.referenceWebLinks ?? []) {
    context.slideLinkRegions!.push({
      webLink: link.webLink,
      x: link.x * scale + box.x,
      y: link.y * scale + box.y,
      width: link.width * scale,
      height: link.height * scale,
    })
  }
}

async function drawImportedPage(context: DrawingContext, plan: PagePlan, pictures: PagePictures): Promise<void> {
  const { slide, pageHeight } = plan
  drawImportedBackground(context, slide, pictures.background, pageHeight)
  if (pictures.graphics) {
    const page = { x: 0, y: 0, width: pageWidth, height: pageHeight }
    drawBitmap(context, pictures.graphics, containedBox(pictures.graphics, page))
  }
  await drawObjects(context, slide.elements ?? [])
}

function drawPagePicture(context: DrawingContext, plan: PagePlan, image: ImageBitmap): void {
  const box = pagePictureBox(plan, image)
  const state = context.elementAnimations?.get('base:image')
  drawApart(context, () => {
    transformAnimatedElement(context, state, box.x, box.y, box.width, box.height)
    drawBitmap(context, image, box)
  })
}

function drawMediaLabel(context: DrawingContext, { slide, tone }: PagePlan): void {
  if (!slide.media || slide.sourceMode) return
  context.font = `400 ${mediaLabel.size}px ${defaultSlideFont}`
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.fillStyle = tone.text
  const label = slide.media.type === 'video' ? t('视频页 · 上屏后播放') : t('音频页 · 上屏后播放')
  context.fillText(label, mediaLabel.x, mediaLabel.y)
}

/** Title, body and page picture with the ornaments of their layout. */
function drawLayout(
  canvas: SlideCanvas,
  context: DrawingContext,
  plan: PagePlan,
  pictures: PagePictures,
  editSlots: boolean,
) {
  context.translate(0, plan.offset)
  const fitted = fittedPageText(context, plan)
  const top = textTop(plan, fitted)
  drawLayoutOrnaments(context, plan, !!pictures.background, top)
  if (pictures.image) drawPagePicture(context, plan, pictures.image)
  if (editSlots) canvas.placeholderRegions = placeholderRegions(plan, fitted, top)
  if (!plan.hasText) return
  canvas.editableRegions = drawPageText(context, plan, fitted, top)
  drawMediaLabel(context, plan)
}

async function paintPage(
  canvas: SlideCanvas,
  slide: SteppedSlide,
  pictures: PagePictures,
  scale: number,
  { motion = false, bitmap, animations = finalStates(slide), editSlots = false, writtenObject }: DrawOptions,
): Promise<void> {
  const plan = planPage(slide, !!pictures.background, motion)
  const { pageHeight } = plan
  const { reference } = pictures
  const context = resizeCanvas(canvas, pixels(pageWidth, scale), pixels(pageHeight, scale))
  canvas.pageHeight = pageHeight
  canvas.editableRegions = []
  canvas.placeholderRegions = []
  canvas.slideLinkRegions = []
  canvas.hasReferenceWebLinks = !!reference && Array.isArray(slide.referenceWebLinks)

  const { elementAnimations, animationBitmap, widgetStartedAt, slideLinkRegions } = context
  Object.assign(context, {
    elementAnimations: animations,
    animationBitmap: bitmap,
    widgetStartedAt: slide.widgetStartedAt,
    slideLinkRegions: canvas.slideLinkRegions,
    writtenObject,
  })
  context.save()
  context.scale(scale, scale)
  try {
    const isImported = slide.sourceMode === 'elements' || (slide.sourceMode === 'original' && !!slide.elements)
    if (!plan.isOverMotion && slide.sourceMode !== 'elements' && !reference) {
      drawPageBackground(context, plan, pictures.background)
    }
    drawPageOverlay(context, plan)
    if (reference) drawReference(context, plan, reference)
    else if (isImported) await drawImportedPage(context, plan, pictures)
    drawApart(context, () => drawLayout(canvas, context, plan, pictures, editSlots))
    await drawObjects(context, slide.overlays ?? [])
  } finally {
    context.restore()
    Object.assign(context, {
      elementAnimations,
      animationBitmap,
      widgetStartedAt,
      slideLinkRegions,
      writtenObject: undefined,
    })
  }
}

async function drawPage(canvas: SlideCanvas, slide: SteppedSlide, scale: number, options: DrawOptions): Promise<void> {
  const reading = readPagePictures(slide, options.bitmap)
  const [{ pictures, release }] = await Promise.all([reading, loadPageFonts(slide)])
  try {
    await paintPage(canvas, slide, pictures, scale, options)
  } finally {
    release()
  }
}

/** The draw that each canvas took last. */
const lastDraws = new WeakMap<SlideCanvas, Promise<void>>()

/**
 * Draws the page onto the canvas, which becomes 1600 units of the scale wide. Draws onto one canvas follow one
 * another, so that the page that was asked for last stands in the end. Fails when the page picture can't be read.
 */
export function drawAuthoredSlide(
  canvas: SlideCanvas,
  slide: SteppedSlide,
  scale = 1,
  options: DrawOptions = {},
): Promise<void> {
  const earlier = lastDraws.get(canvas) ?? Promise.resolve()
  const draw = earlier.then(() => drawPage(canvas, slide, scale, options))
  lastDraws.set(
    canvas,
    draw.catch(() => {}),
  )
  return draw
}
