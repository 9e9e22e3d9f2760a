// How well the slide editor follows the hand, and what its steps back cost in a large document.
import { closeBrowser } from '../testing/browser.ts'
import { type EditorParts, openEditor } from '../testing/editor-page.ts'
import { type Measure, median, restMs } from './measure.ts'

/**
 * This and the names declared below live only in the page; the script in helpers puts frame,
 * drawn, shown and timePress on its window.
 */
declare const part: EditorParts

/**
 * Together with objectCount this makes a document of 10,000 objects.
 */
const pageCount = 500
const objectCount = 20
const stepCount = 60
const dragMs = 2000

declare const frame: () => Promise<number>
/** Ends once the canvas shows a new picture of the page. */
declare const drawn: () => Promise<void>
/**
 * Counts the calls of drawImage on the preview canvas and keeps the time of the last, on the clock
 * of performance.now.
 */
declare const shown: { pictures: number; lastMs: number }
/** From the press until the canvas shows the page. The hand is on time, also while the page still works. */
declare const timePress: (act: () => void) => Promise<number>

/**
 * Goes into the page as text, so restMs is written into it as a number. A canvas returns the same
 * 2d context on every request, so replacing drawImage on it catches the editor's drawings too. The
 * context is fetched at DOMContentLoaded because the canvas does not exist earlier.
 */
const helpers = `
  window.shown = { pictures: 0, lastMs: 0 }
  window.frame = () => new Promise(requestAnimationFrame)
  window.drawn = async () => {
    const { pictures } = shown
    while (shown.pictures === pictures) await frame()
    await new Promise(done => setTimeout(done))
  }
  window.timePress = async act => {
    const press = performance.now() + ${restMs}
    await new Promise(done => setTimeout(done, ${restMs}))
    act()
    await drawn()
    return shown.lastMs - press
  }
  document.addEventListener('DOMContentLoaded', () => {
    const context = document.querySelector('#slide-editor-preview').getContext('2d')
    const { drawImage } = context
    context.drawImage = (...picture) => {
      shown.pictures += 1
      shown.lastMs = performance.now()
      drawImage.apply(context, picture)
    }
  })`

/**
 * Counts bare frames and then drawn pictures over two stretches of dragMs each, and turns both
 * counts into a mean time.
 */
export async function measureDragging(): Promise<Measure[]> {
  const { page } = await openEditor({ pages: [], init: helpers })
  const { pictures, frames } = await page.evaluate(async dragMs => {
    const background = new OffscreenCanvas(1920, 1080)
    background.getContext('2d')!.fillRect(0, 0, 1920, 1080)
    const backgroundImage = await background.convertToBlob({ type: 'image/jpeg' })
    const object = { id: 'a', kind: 'text' as const, x: 0, y: 300, width: 500, height: 160, text: '人若渴了' }
    // Waiting for the first picture keeps the loading of the page and its background out of the
    // counts.
    part.edit([{ title: '三种干渴', backgroundImage, overlays: [object] }])
    await drawn()

    // A frame reports its time on the same clock as performance.now, so the loop ends with the
    // first frame at or past the end.
    async function countFrames(run: () => void): Promise<number> {
      const end = performance.now() + dragMs
      let frames = 0
      while ((await frame()) < end) {
        run()
        frames += 1
      }
      return frames
    }
    const frames = await countFrames(() => {})
    const before = shown.pictures
    // This is the live object of the session. Changing it in place and refreshing shows the move
    // without taking a checkpoint.
    const [moved] = part.session.slide()!.overlays!
    await countFrames(() => {
      // Moves 5 to the right each frame and starts over: 1095 is followed by 0, as 1100 % 1100 is
      // 0.
      moved!.x = (moved!.x + 5) % 1100
      part.refreshPreview()
    })
    return { pictures: shown.pictures - before, frames }
  }, dragMs)
  await closeBrowser()
  const name = 'a picture of an object that is dragged over a background, against a bare frame'
  // With 120 frames and 60 pictures in 2000 ms, this compares 33.3 ms per picture with 16.7 ms per
  // frame.
  return [{ name, ms: dragMs / pictures, bareMs: dragMs / frames, limit: 2 }]
}

export async function measureSteps(): Promise<Measure[]> {
  const { page } = await openEditor({ pages: [], init: helpers })
  const client = await page.context().newCDPSession(page)
  // Garbage is collected first, so the figure holds only what is still reachable. Both calls
  // belong to the DevTools protocol and need Chromium.
  async function heapMb(): Promise<number> {
    await client.send('HeapProfiler.collectGarbage')
    return (await client.send('Runtime.getHeapUsage')).usedSize / 1024 / 1024
  }

  const { ticks, texts } = await page.evaluate(
    async ([pageCount, objectCount]) => {
      // A function, so that every page gets objects and ids of its own instead of sharing one
      // list.
      const objects = () =>
        Array.from({ length: objectCount }, (_, index) => ({
          id: crypto.randomUUID(),
          kind: 'shape' as const,
          x: index * 70,
          y: index * 40,
          width: 60,
          height: 30,
          fill: '#3b6fb6',
          text: `清晨的光 ${index}`,
        }))
      part.edit(Array.from({ length: pageCount }, (_, index) => ({ title: `第 ${index} 页`, overlays: objects() })))
      await drawn()
      const { session } = part
      // The mean of five runs evens out calls that are very short for the clock. Nothing changes
      // between the checkpoints, so they show the cost of looking and finding nothing new.
      const time = (run: () => void) => {
        const start = performance.now()
        for (let turn = 0; turn < 5; turn += 1) run()
        return (performance.now() - start) / 5
      }
      const ticks: number[] = []
      const texts: number[] = []
      for (let round = 0; round < 9; round += 1) {
        ticks.push(time(() => session.captureCheckpoint()))
        texts.push(time(() => JSON.stringify(session.model)))
      }
      return { ticks, texts }
    },
    [pageCount, objectCount] as const,
  )

  // Taken with the document already in place, so the difference below is what the steps alone keep
  // in memory.
  const before = await heapMb()
  await page.evaluate(stepCount => {
    const { session } = part
    for (let step = 0; step < stepCount; step += 1) {
      // Each step changes another page, 0 to 59, so stepCount may not exceed pageCount.
      session.index = step
      session.slide()!.overlays![0]!.x += 1
      session.captureCheckpoint()
    }
  }, stepCount)
  const mb = (await heapMb()) - before

  const { undos, drawings } = await page.evaluate(async () => {
    const { session } = part
    const undos: number[] = []
    const drawings: number[] = []
    // Takes back 15 of the 60 steps, so the history does not run out. timePress counts from when
    // the press was due: if the page is busy and acts 30 ms late, then draws 20 ms later, the
    // result is 50 ms. The act must lead to a drawing after it returns, since drawn takes its
    // starting count only then.
    for (let step = 0; step < 15; step += 1) undos.push(await timePress(() => session.travelHistory(-1)))
    // Drawing alone is timed in the same way, so that subtracting its median leaves the cost of
    // the step itself.
    for (let step = 0; step < 15; step += 1) drawings.push(await timePress(part.refreshPreview))
    return { undos, drawings }
  })
  await closeBrowser()

  const document = `${pageCount} pages of ${objectCount} objects`
  return [
    {
      name: `looking for changes in ${document}, against their text`,
      ms: median(ticks),
      bareMs: median(texts),
      limit: 0.05,
    },
    { name: `${stepCount} steps in ${document}`, mb, limit: 20 },
    { name: `a step back in ${document}, beyond drawing the page`, ms: median(undos) - median(drawings), limit: 50 },
  ]
}
