// Draws slides in a real page and tells what came of it: pixels, texts, regions.
import type { SlideObject, SteppedSlide } from '../slides/types.ts'
import { openPart } from './browser.ts'

/** Stands in a record for a PNG of these colours side by side; `broken` for one that can't be read. */
export const picture = (...colors: string[]): Blob => ({ picture: colors }) as unknown as Blob

interface DrawnText {
  text: string
  font: string
  color: string
  direction: string
  /** On the canvas. */
  x: number
  y: number
}

/**
 * A failed drawing still yields a full record, with the message in `error` and whatever was drawn
 * up to then, so a test should look at `error` too.
 */
export interface Drawing {
  width: number
  height: number
  /**
   * One colour for each place in `at`, in the same order: `#rrggbb`, with two more digits for
   * alpha only where the pixel isn't opaque.
   */
  pixels: string[]
  texts: DrawnText[]
  page: Partial<import('../slides/slide-objects.ts').DrawnPage>
  /** Pictures that were decoded and not released. */
  openPictures: number
  error?: string
}

/**
 * It travels to the page as JSON, so a real Blob would lose its content on the way; pictures have
 * to be given as the records that `picture` makes.
 */
export interface DrawRequest {
  slide?: SteppedSlide
  objects?: SlideObject[]
  scale?: number
  /**
   * This and `editSlots` reach only the drawing of a slide; `objects` are drawn without them.
   */
  motion?: boolean
  editSlots?: boolean
  /** Places on the canvas whose colours are asked for. */
  at?: [x: number, y: number][]
}

/**
 * Runs in the page as text, so it can use nothing from this module. It wraps `fillText` and
 * `createImageBitmap` to record what passes through them. A text's place is taken through the
 * current transform: at scale 0.5, one drawn at 100, 40 is recorded at 50, 20. In `readRecord`,
 * any object with a `picture` field becomes a Blob, 40 pixels square per colour, so two colours
 * give 80 by 40.
 */
const helpers = `(() => {
  const texts = window.texts = []
  const { fillText } = CanvasRenderingContext2D.prototype
  CanvasRenderingContext2D.prototype.fillText = function (text, x, y, ...rest) {
    const place = this.getTransform().transformPoint({ x, y })
    const { font, fillStyle, direction } = this
    texts.push({ text, font, color: String(fillStyle), direction, x: place.x, y: place.y })
    fillText.call(this, text, x, y, ...rest)
  }
  window.openPictures = 0
  const decode = window.createImageBitmap
  window.createImageBitmap = async (...given) => {
    const bitmap = await decode(...given)
    window.openPictures += 1
    const { close } = bitmap
    bitmap.close = () => { window.openPictures -= 1; close.call(bitmap) }
    return bitmap
  }
  const makePicture = async colors => {
    if (colors[0] === 'broken') return new Blob(['x'], { type: 'image/png' })
    const canvas = new OffscreenCanvas(40 * colors.length, 40)
    const context = canvas.getContext('2d')
    colors.forEach((color, index) => { context.fillStyle = color; context.fillRect(index * 40, 0, 40, 40) })
    return canvas.convertToBlob()
  }
  window.readRecord = async value => {
    if (typeof value !== 'object' || value === null) return value
    if (value.picture) return makePicture(value.picture)
    if (Array.isArray(value)) return Promise.all(value.map(readRecord))
    const entries = Object.entries(value).map(async ([key, entry]) => [key, await readRecord(entry)])
    return Object.fromEntries(await Promise.all(entries))
  }
  const hex = value => value.toString(16).padStart(2, '0')
  window.readPixels = (canvas, places) => places.map(([x, y]) => {
    const [red, green, blue, alpha] = canvas.getContext('2d').getImageData(x, y, 1, 1).data
    return '#' + hex(red) + hex(green) + hex(blue) + (alpha === 255 ? '' : hex(alpha))
  })
})()`

/** What functions that run in the page find there. */
export interface SlidesPage {
  part: typeof import('../slides/slide-objects.ts')
  /**
   * The same array that the wrapped `fillText` pushes to; it must be emptied in place, never
   * replaced.
   */
  texts: DrawnText[]
  openPictures: number
  readRecord<T>(value: T): Promise<T>
  readPixels(canvas: HTMLCanvasElement, places: [x: number, y: number][]): string[]
}

/**
 * All drawings share one page, and the count of open pictures isn't reset between them, so a
 * picture left open by one drawing still shows in the next.
 */
export async function openSlides() {
  const { page, close } = await openPart('slides/slide-objects.ts', { init: helpers })

  function draw(request: DrawRequest): Promise<Drawing> {
    return page.evaluate(async json => {
      const { part, texts, readRecord, readPixels } = window as unknown as SlidesPage
      // What is left in `options` after the named fields is passed on to the slide drawing.
      const { slide, objects, scale = 1, at = [], ...options }: DrawRequest = await readRecord(JSON.parse(json))
      texts.length = 0
      const canvas: import('../slides/slide-objects.ts').SlideCanvas = document.createElement('canvas')
      let error: string | undefined
      try {
        if (slide) await part.drawAuthoredSlide(canvas, slide, scale, options)
        // With both given, the objects go on top of the slide, on the same canvas. With objects
        // alone the canvas keeps the browser's default size of 300 by 150, whatever the scale.
        if (objects) {
          const context = canvas.getContext('2d')!
          context.scale(scale, scale)
          await part.drawObjects(context, objects)
        }
      } catch (failure) {
        error = String(failure)
      }
      // Read off the canvas by name because the element itself can't be returned from the page.
      const { pageHeight, editableRegions, placeholderRegions, slideLinkRegions, hasReferenceWebLinks } = canvas
      return {
        width: canvas.width,
        height: canvas.height,
        pixels: readPixels(canvas, at),
        texts: structuredClone(texts),
        page: { pageHeight, editableRegions, placeholderRegions, slideLinkRegions, hasReferenceWebLinks },
        openPictures: (window as unknown as SlidesPage).openPictures,
        error,
      }
    }, JSON.stringify(request))
  }
  return { page, draw, close }
}
