// How long the text of a page takes before it can be drawn, in milliseconds: the first time, and for every
// further frame.
import { closeBrowser, openPart } from '../testing/browser.ts'
import type { Measure } from './measure.ts'

const verse = '太初有道，道与神同在。In the beginning was the Word. '
const rounds = 15

export async function measureSlideText(): Promise<Measure[]> {
  const { page, close } = await openPart('slides/slide-text.ts')
  const measures = await page.evaluate(
    ({ verse, rounds }) => {
      const { part } = window as unknown as { part: typeof import('../slides/slide-text.ts') }
      const context = document.createElement('canvas').getContext('2d')!
      const textOf = (length: number) => verse.repeat(length / verse.length + 1).slice(0, length)
      /** The middle of some rounds, after one that warms up. */
      const time = (work: (round: number) => unknown): number => {
        const times = Array.from({ length: rounds + 1 }, (_, round) => {
          const start = performance.now()
          work(round)
          return performance.now() - start
        })
        return times.slice(1).sort((one, other) => one - other)[Math.floor(rounds / 2)]!
      }
      const own = { text: textOf(2000), width: 1400, height: 800, style: { size: 32 } }
      const imported = (length: number) => ({ ...own, pptxText: true, pptxFitDefaultSize: true, text: textOf(length) })
      // Each round has a text of its own, or it would be remembered.
      const fitNew = (length: number) => (round: number) =>
        part.fittedObjectText(context, { ...imported(length), height: length / 3 + round / 1000 })
      const known = { ...imported(20_000), height: 6000 }
      return [
        { name: 'Layout of 2000 characters of own text', ms: time(() => part.textLines(context, own)), limit: 2 },
        { name: 'Fitting 2000 characters of imported text', ms: time(fitNew(2000)), limit: 55 },
        { name: 'Fitting 20,000 characters of imported text', ms: time(fitNew(20_000)), limit: 700 },
        { name: 'The same text in the next frame', ms: time(() => part.fittedObjectText(context, known)), limit: 1 },
      ]
    },
    { verse, rounds },
  )
  await close()
  await closeBrowser()
  return measures
}
