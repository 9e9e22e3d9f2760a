// How long the slide editor takes to give a background to a whole document.
import { closeBrowser } from '../testing/browser.ts'
import { type EditorParts, openEditor } from '../testing/editor-page.ts'
import { type Measure, median } from './measure.ts'

declare const part: EditorParts

const pageCount = 500
const rounds = 9

export async function measureBackgroundBatch(): Promise<Measure[]> {
  const { page } = await openEditor({ pages: [] })
  const times = await page.evaluate(
    async ([pageCount, rounds]) => {
      // Called once for each page, so that every text has an id of its own.
      const overlays = () => [
        { id: crypto.randomUUID(), kind: 'text' as const, x: 0, y: 0, width: 500, height: 160, text: '信' },
      ]
      part.edit(Array.from({ length: pageCount }, (_, index) => ({ title: `第 ${index} 页`, overlays: overlays() })))
      const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector)!
      const { session } = part

      /** From the confirmation to the status line. */
      async function apply(scope: string, color: string): Promise<number> {
        // Each call brings a colour that no page has had yet: round 3 gives #000003 to one page
        // and #000013 to all. The round fills a single digit, so more than ten rounds would make
        // seven digits, which is no colour.
        session.change(() => Object.assign(session.slide()!, { backgroundColor: color }))
        find('#slide-background-scope').click()
        const dialog = find('#slide-background-scope-dialog')
        const select = dialog.querySelector('select')!
        select.value = scope
        // A value that is set by script fires no event, so the dialog has to be told.
        select.dispatchEvent(new Event('change', { bubbles: true }))
        if (scope === 'selected') dialog.querySelectorAll<HTMLElement>('[type="checkbox"]')[1]!.click()
        // The wait below ends at any text, and that of the last run would end it at once.
        find('#slide-background-batch-status').textContent = ''
        await new Promise(done => setTimeout(done, 50))
        const start = performance.now()
        dialog.querySelector<HTMLElement>('.primary')!.click()
        // Looks once in each frame, so a time is only as exact as a frame is long.
        while (!find('#slide-background-batch-status').textContent) await new Promise(requestAnimationFrame)
        const taken = performance.now() - start
        await new Promise(done => setTimeout(done, 50))
        return taken
      }
      const times: { one: number; all: number }[] = []
      for (let round = 0; round < rounds; round += 1) {
        const one = await apply('selected', `#00000${round}`)
        times.push({ one, all: await apply('all', `#00001${round}`) })
      }
      return times
    },
    [pageCount, rounds] as const,
  )
  await closeBrowser()
  // What both have in common, such as the dialog and the wait for a frame, drops out: 70 ms for
  // all and 30 ms for one would give 40.
  const ms = median(times.map(({ all }) => all)) - median(times.map(({ one }) => one))
  return [{ name: `a background for ${pageCount} pages, beyond that for one page`, ms, limit: 50 }]
}
