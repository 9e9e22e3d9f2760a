// How long pages of slides take to draw, at once and again, and what is left of them in memory.
import { newSlide } from '../slides/slide-geometry.ts'
import type { Slide, SlideObject } from '../slides/types.ts'
import { closeBrowser, openPart } from '../testing/browser.ts'
import { type Measure, median } from './measure.ts'

/**
 * Opens the drawing module in a browser page and measures it there. Code sent into the page cannot
 * reach this module's variables, so the timing helper goes in as source text, slides and objects
 * go in as JSON, and this type describes what the page's window then holds. The timed measures
 * hand back milliseconds per draw, while the one for memory returns no measure and throws when too
 * much is left. Each of them opens a page for itself and closes the browser before it returns.
 */
interface SlidePage {
  part: typeof import('../slides/slide-objects.ts')
  /** Milliseconds of a draw in each round, until the pixels are there. */
  timeDraws(
    canvas: HTMLCanvasElement,
    options: { rounds: number; draws?: number },
    draw: () => void | Promise<void>,
  ): Promise<number[]>
}

// Reading a pixel waits for all drawing before it. Several draws share the time that this takes by itself.
const helpers = `window.timeDraws = async (canvas, { rounds, draws = 1 }, draw) => {
  const context = canvas.getContext('2d', { willReadFrequently: true })
  const times = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    for (let turn = 0; turn < draws; turn++) await draw()
    context.getImageData(0, 0, 1, 1)
    times.push((performance.now() - start) / draws)
  }
  return times
}`

const openSlides = () => openPart('slides/slide-objects.ts', { init: helpers })

/**
 * Lays out rows of forty, 40 px apart across and 36 px down: index 41 lands at x 40, y 36. A
 * thousand fill 25 rows and end at 896 px, just inside the canvas of 900. Every fourth has text,
 * which makes 250.
 */
function makeRectangles(count: number): SlideObject[] {
  return Array.from({ length: count }, (_, index) => ({
    id: String(index),
    kind: 'shape',
    x: (index % 40) * 40,
    y: Math.floor(index / 40) * 36,
    width: 36,
    height: 32,
    fill: index % 2 ? '#3b6fb6' : '#dbeafe',
    ...(index % 4 === 0 && { text: '光', style: { size: 16, color: '#20253b' } }),
  }))
}

export async function measureObjects(): Promise<Measure[]> {
  const { page } = await openSlides()
  const { painted, bare } = await page.evaluate(
    async json => {
      const { part, timeDraws } = window as unknown as SlidePage
      const objects: SlideObject[] = JSON.parse(json)
      const canvas = document.createElement('canvas')
      canvas.width = 1600
      canvas.height = 900
      // The first request fixes a canvas's settings, and the helper's later request gets this same
      // context. Both therefore ask for `willReadFrequently`.
      const context = canvas.getContext('2d', { willReadFrequently: true })!
      // The yardstick: the same rectangles and letters in plain canvas calls, with the font set
      // once for all of them.
      function drawBare(): void {
        context.textBaseline = 'middle'
        context.font = '400 16px "PingFang SC", "Microsoft YaHei", sans-serif'
        for (const { x, y, width, height, fill, text } of objects) {
          context.fillStyle = fill!
          context.fillRect(x, y, width, height)
          if (!text) continue
          context.fillStyle = '#20253b'
          context.fillText(text, x + 8, y + 15.6)
        }
      }
      // Turn by turn, and the best of each: then a busy machine slows both alike.
      const painted: number[] = []
      const bare: number[] = []
      for (let turn = 0; turn < 40; turn++) {
        painted.push(...(await timeDraws(canvas, { rounds: 1, draws: 10 }, () => part.drawObjects(context, objects))))
        bare.push(...(await timeDraws(canvas, { rounds: 1, draws: 10 }, drawBare)))
      }
      return { painted: Math.min(...painted), bare: Math.min(...bare) }
    },
    JSON.stringify(makeRectangles(1000)),
  )
  await closeBrowser()
  return [{ name: '1000 rectangles, 250 with text', ms: painted, bareMs: bare, limit: 3 }]
}

export async function measureLongText(): Promise<Measure[]> {
  const passage = '清晨的光照亮山岗，我们在安静中重新得力。'
  // The passage has 20 characters, so 2000 repeats it 100 times and 20,000 repeats it 1000 times.
  // Other lengths should be multiples of 20 too, since `repeat` drops a fraction.
  const imported = (length: number): Slide => ({
    ...newSlide(),
    sourceMode: 'elements',
    elements: [
      {
        kind: 'text',
        x: 50,
        y: 50,
        width: 1500,
        height: 800,
        text: passage.repeat(length / passage.length),
        style: { size: length > 2000 ? 16 : 30 },
        pptxText: true,
        pptxFitDefaultSize: true,
      },
    ],
  })
  const pages: [string, Slide][] = [
    ['a body of 2000 characters', newSlide('标题', 'night', 'center', passage.repeat(100))],
    ['imported text of 2000 characters', imported(2000)],
    ['imported text of 20,000 characters', imported(20_000)],
  ]
  const { page } = await openSlides()
  const measures: Measure[] = []
  for (const [name, slide] of pages) {
    const times = await page.evaluate(async json => {
      const slide: Slide = JSON.parse(json)
      const { part, timeDraws } = window as unknown as SlidePage
      const canvas = document.createElement('canvas')
      // Draws the page without body and elements beforehand, so that the first timed draw is about
      // the text and not about a fresh canvas.
      await part.drawAuthoredSlide(canvas, { ...slide, body: '', elements: [] })
      return timeDraws(canvas, { rounds: 12 }, () => part.drawAuthoredSlide(canvas, slide))
    }, JSON.stringify(slide))
    measures.push({ name: `${name}, first draw`, ms: times[0]! })
    // The median covers the eleven draws after the first. The limit hangs on the name: a label
    // with "20,000" in it gets none, so rewording the labels above can change what is checked.
    measures.push({
      name: `${name}, again`,
      ms: median(times.slice(1)),
      limit: name.includes('20,000') ? undefined : 5,
    })
  }
  await closeBrowser()
  return measures
}

export async function measureAnimation(): Promise<Measure[]> {
  const { page } = await openSlides()
  const slide: Slide = { ...newSlide('标题', 'night', 'center', '正文'), overlays: makeRectangles(200) }
  const times = await page.evaluate(async json => {
    const slide: Slide = JSON.parse(json)
    const { part, timeDraws } = window as unknown as SlidePage
    const canvas = document.createElement('canvas')
    const picture = new OffscreenCanvas(1920, 1080)
    const context = picture.getContext('2d')!
    context.fillStyle = '#33506b'
    context.fillRect(0, 0, 1920, 1080)
    const backgroundImage = await picture.convertToBlob({ type: 'image/jpeg' })
    // Decoded once, ahead of the clock, and handed out by `bitmap` below, so that no frame is
    // charged for decoding the JPEG.
    const decoded = await createImageBitmap(backgroundImage)
    let opacity = 0
    return timeDraws(canvas, { rounds: 60 }, () => {
      // Opacity climbs from 1/60 to about 1 over the sixty rounds, so no frame equals the one
      // before. The key '0' below is the id of the first rectangle.
      opacity += 1 / 60
      const animations = new Map([['0', { opacity }]])
      return part.drawAuthoredSlide(canvas, { ...slide, backgroundImage }, 1, {
        animations,
        bitmap: async () => decoded,
      })
    })
  }, JSON.stringify(slide))
  await closeBrowser()
  // The limit is one frame at 60 per second, about 16.7 ms.
  return [
    { name: 'a frame of an animation on a page of 200 objects and a picture', ms: median(times), limit: 1000 / 60 },
  ]
}

/**
 * Draws 20 thumbnails before the first reading, so that what is loaded only once does not count as
 * growth, then 500 more, pages 21 to 520. Pictures still open or more than 20 MB of growth end it
 * with an error.
 */
export async function measureMemory(): Promise<Measure[]> {
  const { page } = await openSlides()
  const client = await page.context().newCDPSession(page)
  const heap = async () => {
    // Without a collection first, the reading would include garbage that merely has not been
    // cleared yet.
    await client.send('HeapProfiler.collectGarbage')
    return (await client.send('Runtime.getHeapUsage')).usedSize / 1024 / 1024
  }
  const drawThumbnails = (first: number, last: number) =>
    page.evaluate(
      async ([first, last]) => {
        const { part } = window as unknown as SlidePage
        // Kept for the wrapper to call and to be put back at the end; otherwise the second batch
        // would wrap the wrapper of the first.
        const decode = window.createImageBitmap
        let open = 0
        window.createImageBitmap = async (...picture: [ImageBitmapSource]) => {
          const bitmap = await decode(...picture)
          open += 1
          // Taken before it is replaced, and called with the bitmap as its receiver, which a
          // built-in method needs.
          const { close } = bitmap
          bitmap.close = () => {
            open -= 1
            close.call(bitmap)
          }
          return bitmap
        }
        const picture = new OffscreenCanvas(960, 540)
        picture.getContext('2d')!.fillRect(0, 0, 960, 540)
        const backgroundImage = await picture.convertToBlob({ type: 'image/jpeg' })
        const canvas = document.createElement('canvas')
        // The number goes into title and body, so each thumbnail has a text of its own while all
        // share one picture.
        for (let page = first; page <= last; page++) {
          const slide = {
            title: `第 ${page} 页`,
            body: `清晨 ${page}`,
            theme: 'night',
            layout: 'center',
            backgroundImage,
          }
          await part.drawAuthoredSlide(canvas, slide, 0.3)
        }
        window.createImageBitmap = decode
        return open
      },
      [first, last] as const,
    )
  await drawThumbnails(1, 20)
  const before = await heap()
  const openPictures = await drawThumbnails(21, 520)
  const grown = (await heap()) - before
  // Comes after the last heap reading, which needs the page, and before the checks, so that a
  // failed one does not leave the browser running.
  await closeBrowser()
  if (openPictures > 0) throw new Error(`${openPictures} pictures stay decoded`)
  if (grown > 20) throw new Error(`500 thumbnails leave ${grown.toFixed(1)} MB`)
  console.log(`500 thumbnails leave ${grown.toFixed(1)} MB and no decoded picture`)
  return []
}
