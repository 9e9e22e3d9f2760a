// What the text of a page costs before it can be drawn: laid out against the bare measuring of its lines, and
// shrunk to fit its box against one layout. The limits leave room for a busy machine; measuring every character
// anew takes many times more.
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
      const timeOf = (work: () => unknown): number => {
        const start = performance.now()
        work()
        return performance.now() - start
      }
      /** The page's clock is too coarse for a single one. */
      const repeat = (work: () => unknown) => {
        for (let time = 0; time < 20; time++) work()
      }
      /** The best of some rounds, both ways in turn, so that a busy machine disturbs both alike. */
      function compare(name: string, limit: number, work: (round: number) => unknown, bare: () => unknown): Measure {
        const measure = { name, ms: Infinity, bareMs: Infinity, limit }
        for (let round = 0; round < rounds; round++) {
          measure.bareMs = Math.min(measure.bareMs, timeOf(bare))
          measure.ms = Math.min(
            measure.ms,
            timeOf(() => work(round)),
          )
        }
        return measure
      }
      const own = { text: textOf(2000), width: 1400, height: 800, style: { size: 32 } }
      const lines = part.textLines(context, own).lines.map(line => line.runs.map(run => run.text).join(''))
      const imported = (length: number) => {
        return { ...own, pptxText: true, pptxFitDefaultSize: true, text: textOf(length), height: length / 3 }
      }
      const layOut = (length: number) => () => part.textLines(context, imported(length))
      // Each round has a box of its own, or the result would be remembered.
      const fitNew = (length: number) => (round: number) =>
        part.fittedObjectText(context, { ...imported(length), height: length / 3 + (round + 1) / 1000 })
      const fitKnown = () => part.fittedObjectText(context, imported(20_000))
      fitKnown()
      return [
        compare(
          'Twenty layouts of 2000 characters of own text',
          12,
          () => repeat(() => part.textLines(context, own)),
          () => repeat(() => lines.forEach(line => void context.measureText(line))),
        ),
        compare('Fitting 2000 characters of imported text', 30, fitNew(2000), layOut(2000)),
        compare('Fitting 20,000 characters of imported text', 30, fitNew(20_000), layOut(20_000)),
        compare('The same text in the next frame', 0.1, fitKnown, layOut(20_000)),
      ]
    },
    { verse, rounds },
  )
  await close()
  await closeBrowser()
  return measures
}
