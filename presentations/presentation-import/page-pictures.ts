// Draws the pages of a PDF, one after another: either each becomes a page of its own, or the pictures go to the pages
// of the PPTX that the PDF was made from.

import type { PageViewport, PDFDocumentProxy, PDFPageProxy, RenderTask } from 'pdfjs-dist'
import { t } from '../../common/i18n.ts'
import { createCanvas, type PdfOptions, releaseCanvas, saveCanvas } from '../../common/ui-actions.ts'
import { importedSlideAspectRatio, pageLimit, slidePageSize } from '../../slides/slide-geometry.ts'
import type { AspectRatio, Box, ReferenceWebLink, Slide, SlideObject, TextFields } from '../../slides/types.ts'
import type { ImportedObject } from '../pptx-import.ts'
import { referenceWebLinks } from './links.ts'
import type { MeasuredSlide } from './text-fit.ts'

export type OpenPdf = (file: Blob, options?: PdfOptions) => Promise<PDFDocumentProxy>
/** Gets each step as a translated sentence. */
export type Progress = (text: string) => void

/** What a page of a PDF gives to the slide that is made of it. */
type ExtractedFields = Pick<
  Slide,
  'elements' | 'sourceGraphics' | 'sourceMode' | 'needsOriginal' | 'conversionWarnings'
>
export type PdfPage = ExtractedFields & { referenceImage: Blob; aspectRatio: AspectRatio }

interface Crop extends Box {
  blob: Blob
}

/** The original look of a page that also has objects. */
export interface PagePicture {
  referenceImage: Blob
  /** By the id of the object whose picture each one is. */
  crops: ReadonlyMap<string, Crop>
  /** All that can be read on it. */
  text: string
  /** A cut-out shows words that the objects above it write as well. */
  repeatsWords: boolean
  /** Only for pages whose objects may not stand where the original has them. */
  webLinks?: ReferenceWebLink[]
}

/** Each in the place of its slide. */
type PagePictures = (PagePicture | undefined)[]

type Size = Pick<Box, 'width' | 'height'>
type TextItem = Extract<Awaited<ReturnType<PDFPageProxy['getTextContent']>>['items'][number], { str: string }>

interface DrawnPage {
  page: PDFPageProxy
  viewport: PageViewport
  rendering: RenderTask
  /** The page as it is, without margins. */
  rendered: HTMLCanvasElement
  /** The page in the middle of one of ours, which has this size. */
  picture: HTMLCanvasElement
  size: Size
  /** What surrounds the page there. */
  margin: string
}

const pictureQuality = 0.94

/** What only the calculation leaves over is no pixel: one more would move the page by half of it, and blur it. */
const wholePixels = (length: number) => Math.max(1, Math.ceil(length - 0.001))

const savePicture = (canvas: HTMLCanvasElement, type: 'image/webp' | 'image/png') =>
  saveCanvas(canvas, t('无法保存原稿页面。'), type, pictureQuality)

const unreadable = (cause?: unknown) => new Error(t('无法读取这份 PDF，文件可能已损坏。'), { cause })

/** Fails in our words in place of the renderer's. */
async function readable<Result>(work: Promise<Result>): Promise<Result> {
  try {
    return await work
  } catch (error) {
    throw unreadable(error)
  }
}

const sampleSize = 16
/** Of 255; photos in which a congregation reads white words stay below it. */
const darkLimit = 170

/** White around a paper can't be seen, but on the screens it would glare at the sides of a dark page. */
function chooseMargin(rendered: HTMLCanvasElement): string {
  const { canvas, context } = createCanvas(sampleSize, sampleSize)
  context.imageSmoothingQuality = 'high'
  context.drawImage(rendered, 0, 0, sampleSize, sampleSize)
  const { data } = context.getImageData(0, 0, sampleSize, sampleSize)
  releaseCanvas(canvas)
  const sums = [0, 0, 0]
  for (const [index, value] of data.entries()) if (index % 4 < 3) sums[index % 4]! += value
  return Math.max(...sums) < darkLimit * sampleSize ** 2 ? 'black' : 'white'
}

/** Nothing of the page stays in memory once `use` has ended. */
async function withDrawnPage<Result>(
  pdf: PDFDocumentProxy,
  number: number,
  choose: { aspectRatio?: AspectRatio; recordOperations?: boolean },
  use: (drawn: DrawnPage, aspectRatio: AspectRatio) => Promise<Result>,
): Promise<Result> {
  const page = await readable(pdf.getPage(number))
  const canvases: HTMLCanvasElement[] = []
  try {
    const { width, height } = page.getViewport({ scale: 1 })
    const aspectRatio = choose.aspectRatio ?? importedSlideAspectRatio(width, height)
    const size = slidePageSize({ aspectRatio })
    const viewport = page.getViewport({ scale: Math.min(size.width / width, size.height / height) })
    const { canvas: rendered } = createCanvas(wholePixels(viewport.width), wholePixels(viewport.height))
    canvases.push(rendered)
    const { recordOperations } = choose
    const rendering = page.render({ canvas: rendered, viewport, background: '#ffffff', recordOperations })
    await readable(rendering.promise)

    const { canvas: picture, context } = createCanvas(size.width, size.height)
    canvases.push(picture)
    const margin = chooseMargin(rendered)
    context.fillStyle = margin
    context.fillRect(0, 0, size.width, size.height)
    context.drawImage(rendered, (size.width - rendered.width) / 2, (size.height - rendered.height) / 2)
    return await use({ page, viewport, rendering, rendered, picture, size, margin }, aspectRatio)
  } finally {
    canvases.forEach(releaseCanvas)
    page.cleanup()
  }
}

async function takeApart({ page, viewport, rendering, rendered, size, margin }: DrawnPage): Promise<ExtractedFields> {
  try {
    const { extractPdfPage } = await import('../pdf-elements.ts')
    return await extractPdfPage(page, viewport, rendering, rendered.width, rendered.height, size, margin)
  } catch {
    const warning = '此页无法拆分为可编辑对象，已保留原稿画面。'
    return { sourceMode: 'original', needsOriginal: true, conversionWarnings: [warning] }
  }
}

async function cutOut(picture: HTMLCanvasElement, object: ImportedObject): Promise<Crop | undefined> {
  const x = Math.max(0, Math.round(object.x))
  const y = Math.max(0, Math.round(object.y))
  const width = Math.min(picture.width, Math.round(object.x + object.width)) - x
  const height = Math.min(picture.height, Math.round(object.y + object.height)) - y
  if (width <= 0 || height <= 0) return undefined
  const { canvas, context } = createCanvas(width, height)
  context.drawImage(picture, -x, -y)
  return { x, y, width, height, blob: await savePicture(canvas, 'image/png') }
}

export const textsOf = (objects: readonly SlideObject[]): TextFields[] =>
  objects.flatMap(object => [object, ...(object.tableData?.cells.flat() ?? [])])

/** Programs put the blanks in other places. */
export const plainText = (text = ''): string => text.toLowerCase().replaceAll(/\s/g, '')

/** Whether the text stands on a cut-out, and in an object above that. */
function isRepeated(item: TextItem, { elements }: MeasuredSlide, drawn: DrawnPage): boolean {
  const { str, transform, width, height } = item
  const { viewport, rendered, size } = drawn
  const [x, y] = viewport.convertToViewportPoint(transform[4], transform[5]) as [number, number]
  const left = x + (size.width - rendered.width) / 2
  const baseline = y + (size.height - rendered.height) / 2
  // Letters that stand below a picture may still reach up into it.
  const middle = baseline - (height * viewport.scale) / 2
  const isIn = (box: Box) =>
    left < box.x + box.width && left + width * viewport.scale > box.x && baseline > box.y && middle < box.y + box.height
  const word = plainText(str)
  const writes = (object: SlideObject) =>
    isIn(object) && (object.kind === 'chart' || textsOf([object]).some(({ text }) => plainText(text).includes(word)))
  return (
    word !== '' &&
    elements.some((object, index) => object.referenceCrop && isIn(object) && elements.slice(index + 1).some(writes))
  )
}

async function readPicture(drawn: DrawnPage, slide: MeasuredSlide): Promise<PagePicture> {
  const { page, viewport, rendered, picture, size } = drawn
  const crops = new Map<string, Crop>()
  for (const object of slide.elements) {
    const crop = object.referenceCrop && (await cutOut(picture, object))
    if (crop) crops.set(object.id, crop)
  }
  const texts = (await page.getTextContent()).items.filter(item => 'str' in item)
  const repeatsWords = texts.some(text => isRepeated(text, slide, drawn))
  const mayHaveMoved = slide.preferOriginalForEffects || slide.textCollisions || repeatsWords
  return {
    referenceImage: await savePicture(picture, 'image/webp'),
    crops,
    text: texts.map(({ str }) => str).join(''),
    repeatsWords,
    ...(mayHaveMoved && { webLinks: await referenceWebLinks(page, viewport, rendered, size) }),
  }
}

/** The pages that the PDF shows; nothing when it can't be told which one is which. */
function shownPages(count: number, slides: readonly MeasuredSlide[]): readonly MeasuredSlide[] {
  // Some programs leave hidden pages out.
  const visible = slides.filter(({ hiddenInShow }) => !hiddenInShow)
  return [slides, visible].find(({ length }) => length === count) ?? []
}

const drawing = (number: number, count: number) => t('正在生成原稿画面 {0} / {1}…', [number, count])

async function readPages(pdf: PDFDocumentProxy, progress: Progress): Promise<PdfPage[]> {
  const pages: PdfPage[] = []
  for (let number = 1; number <= pdf.numPages; number++) {
    progress(drawing(number, pdf.numPages))
    const page = await withDrawnPage(pdf, number, { recordOperations: true }, async (drawn, aspectRatio) => ({
      referenceImage: await savePicture(drawn.picture, 'image/webp'),
      aspectRatio,
      ...(await takeApart(drawn)),
    }))
    pages.push(page)
  }
  return pages
}

async function readPictures(
  pdf: PDFDocumentProxy,
  progress: Progress,
  slides: readonly MeasuredSlide[],
): Promise<PagePictures> {
  const pictures: PagePictures = []
  for (const [index, slide] of shownPages(pdf.numPages, slides).entries()) {
    if (!slide.needsOriginal) continue
    progress(drawing(index + 1, pdf.numPages))
    try {
      const { aspectRatio } = slide
      const picture = await withDrawnPage(pdf, index + 1, { aspectRatio }, drawn => readPicture(drawn, slide))
      pictures[slides.indexOf(slide)] = picture
    } catch {
      // The page keeps its editable content.
    }
  }
  return pictures
}

/** Every page with its picture and what can be edited of it; for given slides the original pictures that they need. */
export async function rasterize(pdf: Blob, openPdf: OpenPdf, progress: Progress): Promise<PdfPage[]>
export async function rasterize(
  pdf: Blob,
  openPdf: OpenPdf,
  progress: Progress,
  slides: readonly MeasuredSlide[],
): Promise<PagePictures>
export async function rasterize(
  file: Blob,
  openPdf: OpenPdf,
  progress: Progress,
  slides?: readonly MeasuredSlide[],
): Promise<PdfPage[] | PagePictures> {
  const pdf = await openPdf(file, { savesMemory: true })
  try {
    if (pdf.numPages < 1) throw unreadable()
    if (pdf.numPages > pageLimit) throw new Error(t('文档超过 500 页，请拆分后导入。'))
    return await (slides ? readPictures(pdf, progress, slides) : readPages(pdf, progress))
  } finally {
    await pdf.loadingTask.destroy()
  }
}
