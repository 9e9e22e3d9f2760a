// Runs in a test's page: draws the pages of an imported file beside those of a PDF of the same file, and tells how far
// pictures and words are apart.
import { openPdf } from '../common/ui-actions/pdf.ts'
import { editableFromPptx } from '../presentations/presentation-import.ts'
import { slidePageSize } from '../slides/slide-geometry.ts'
import { drawAuthoredSlide, type SlideCanvas } from '../slides/slide-objects.ts'
import type { Box, Slide } from '../slides/types.ts'
import { startPdfWorkers } from './pdf-workers.ts'

await startPdfWorkers()

export interface PageLikeness {
  page: number
  /** It shows the picture of its original; the words are those of its editable content all the same. */
  isOriginal: boolean
  warnings: string[]
  /** Share of the pixels that no pixel near their place resembles. */
  wrongPixels: number
  missingWords: string[]
  words: number
  /** How far half of the words are from their place at most, in page units. */
  wordShift: number
}

const comparedWidth = 160
const tolerance = 40
/** Both drawings are compared far smaller still. */
export const drawnScale = 0.5

interface Word {
  text: string
  x: number
  y: number
}

/** A text as it was drawn, without its blanks. */
interface Piece extends Word {
  width: number
}

/** Every word of three or more Latin letters or digits; each is drawn whole or in pieces. */
const comparedWords = /[A-Za-z0-9]{3,}/g

/** Packing a page as WebP takes longer than drawing it, and the comparison sees no difference. */
const { toBlob } = HTMLCanvasElement.prototype
HTMLCanvasElement.prototype.toBlob = function (answer, type, quality) {
  toBlob.call(this, answer, type === 'image/webp' ? 'image/jpeg' : type, quality)
}

function reduce(source: CanvasImageSource, width: number, height: number): ImageData {
  const canvas = new OffscreenCanvas(comparedWidth, Math.round((comparedWidth * height) / width))
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.imageSmoothingQuality = 'high'
  context.drawImage(source, 0, 0, canvas.width, canvas.height)
  return context.getImageData(0, 0, canvas.width, canvas.height)
}

/** Pixels of the first picture that differ from all pixels within one step of their place in the other. */
function countStrangers(first: ImageData, second: ImageData): number {
  const { width, height, data } = first
  const differs = (place: number, x: number, y: number) => {
    if (x < 0 || y < 0 || x >= width || y >= height) return true
    const other = (y * width + x) * 4
    return [0, 1, 2].some(channel => Math.abs(data[place + channel]! - second.data[other + channel]!) > tolerance)
  }
  const steps = [-1, 0, 1].flatMap(dy => [-1, 0, 1].map(dx => [dx, dy] as const))
  let strangers = 0
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const place = (y * width + x) * 4
      if (steps.every(([dx, dy]) => differs(place, x + dx, y + dy))) strangers += 1
    }
  }
  return strangers
}

/** Share of the pixels of either picture that no pixel near their place in the other resembles. */
export function wrongPixels(
  one: CanvasImageSource,
  other: CanvasImageSource,
  { width, height }: Pick<Box, 'width' | 'height'>,
): number {
  const [first, second] = [reduce(one, width, height), reduce(other, width, height)]
  return Math.max(countStrangers(first, second), countStrangers(second, first)) / (first.width * first.height)
}

/** Draws the page and notes where each piece of text begins. */
async function drawPage(slide: Slide): Promise<{ canvas: HTMLCanvasElement; pieces: Piece[] }> {
  const canvas = document.createElement('canvas') as SlideCanvas
  const pieces: Piece[] = []
  const fillText = CanvasRenderingContext2D.prototype.fillText
  CanvasRenderingContext2D.prototype.fillText = function (text, x, y, ...room) {
    const { width, alphabeticBaseline } = this.measureText(text)
    const transform = this.getTransform()
    const place = transform.transformPoint({
      x: this.textAlign === 'center' ? x - width / 2 : x,
      y: y - alphabeticBaseline,
    })
    pieces.push({
      text: text.replaceAll(/\s/g, ''),
      x: place.x / drawnScale,
      y: place.y / drawnScale,
      width: (width * transform.a) / drawnScale,
    })
    fillText.call(this, text, x, y, ...room)
  }
  try {
    await drawAuthoredSlide(canvas, slide, drawnScale)
  } finally {
    CanvasRenderingContext2D.prototype.fillText = fillText
  }
  return { canvas, pieces }
}

/** Every place where the text, read on from piece to piece, has the word. */
function findWord(pieces: readonly Piece[], word: string): Word[] {
  const text = pieces.map(piece => piece.text).join('')
  const places: Word[] = []
  let begin = 0
  for (const piece of pieces) {
    const end = begin + piece.text.length
    for (let at = text.indexOf(word, begin); at >= 0 && at < end; at = text.indexOf(word, at + 1)) {
      places.push({ ...piece, x: piece.x + (piece.width * (at - begin)) / piece.text.length })
    }
    begin = end
  }
  return places
}

const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0

/** Imports the deck beside a converter that makes the PDF of it. */
const importDeck = (deck: Blob, original: Blob) =>
  editableFromPptx(deck, new File([deck], '.pptx'), '.pptx', { openPdf, convert: async () => original })

export async function comparePages(deck: Blob, original: Blob): Promise<PageLikeness[]> {
  const { slides, aspectRatio } = await importDeck(deck, original)
  const pdf = await openPdf(original)
  const size = slidePageSize({ aspectRatio })
  const results: PageLikeness[] = []
  for (const [index, slide] of slides.entries()) {
    const isOriginal = slide.sourceMode === 'original'
    const drawn = await drawPage(slide)
    const { pieces } = isOriginal ? await drawPage({ ...slide, sourceMode: 'elements' }) : drawn
    const page = await pdf.getPage(index + 1)
    const natural = page.getViewport({ scale: 1 })
    const scale = Math.min(size.width / natural.width, size.height / natural.height)
    const viewport = page.getViewport({ scale: scale * drawnScale })
    const rendered = document.createElement('canvas')
    rendered.width = Math.ceil(viewport.width)
    rendered.height = Math.ceil(viewport.height)
    await page.render({ canvas: rendered, viewport }).promise

    const { items } = await page.getTextContent()
    const words = items.flatMap(item => {
      if (!('str' in item)) return []
      const [, , , , left, baseline] = item.transform as number[]
      return [...item.str.matchAll(comparedWords)].map(match => ({
        text: match[0],
        x: (left! + (item.width * match.index) / item.str.length) * scale,
        y: (natural.height - baseline!) * scale,
      }))
    })
    const found = words.map(word => ({ word, places: findWord(pieces, word.text) }))
    const shifts = found
      .filter(({ places }) => places.length > 0)
      .map(({ word, places }) => Math.min(...places.map(place => Math.hypot(place.x - word.x, place.y - word.y))))
    results.push({
      page: index + 1,
      isOriginal,
      warnings: slide.conversionWarnings ?? [],
      wrongPixels: wrongPixels(drawn.canvas, rendered, size),
      missingWords: found.filter(({ places }) => places.length === 0).map(({ word }) => word.text),
      words: words.length,
      wordShift: median(shifts),
    })
    page.cleanup()
  }
  await pdf.loadingTask.destroy()
  return results
}
