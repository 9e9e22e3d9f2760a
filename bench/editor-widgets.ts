// How soon the slide editor's pickers, menus and the grid for a table's texts are painted.
import type { Page } from 'playwright-core'
import type * as grids from '../editor/object-dialogs/data-grid.ts'
import type * as toolbars from '../editor/slide-format-toolbar.ts'
import type * as libraries from '../editor/slide-shape-library.ts'
import type * as tables from '../editor/slide-table-controls.ts'
import { closeBrowser, openPart } from '../testing/browser.ts'
import { pageStyles } from '../testing/page-styles.ts'
import { type Measure, median } from './measure.ts'

const rounds = 30
/** Three frames still feel immediate. */
const clickLimit = 50

/**
 * Each page is opened with one of these four modules, so a callback may only use the members of
 * the module its own page was given.
 */
declare const part: typeof toolbars & typeof libraries & typeof tables & typeof grids

/** The median time from a click to the painted frame; every second click closes what the first one opened. */
async function timeClicks(page: Page, selector: string): Promise<number> {
  // The selector and the count travel as an argument, since the callback runs in the page and sees
  // nothing of this module.
  const times = await page.evaluate(
    async ({ selector, rounds }) => {
      const button = document.querySelector<HTMLElement>(selector)!
      const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      const times: number[] = []
      // Makes 60 clicks for 30 times: rounds 0, 2, 4 and so on open and are kept, the odd ones
      // close and are not. This needs a widget that is closed at the start and that a second click
      // closes. It is closed again at the end.
      for (let round = 0; round < 2 * rounds; round++) {
        // The pause lets work left over from the last click finish before the next one is timed.
        await new Promise(resolve => setTimeout(resolve, 50))
        // From just after a frame, so that each time holds the whole wait for the next one.
        await paint()
        const start = performance.now()
        button.click()
        await paint()
        if (round % 2 === 0) times.push(performance.now() - start)
      }
      return times
    },
    { selector, rounds },
  )
  return median(times)
}

/**
 * Opens one page for each module, binds its widget to a button where it has none of its own, and
 * closes the page before the next is opened, so that no widget slows another.
 */
export async function measureEditorWidgets(): Promise<Measure[]> {
  const html = '<button id="open">打开</button>'
  const measures: Measure[] = []
  // Adds to measures as a side effect, so the order of the calls is the order of the report. Each
  // call must be awaited before its page is closed.
  const measure = async (name: string, page: Page, selector = '#open') =>
    measures.push({ name: `Painting ${name}`, ms: await timeClicks(page, selector), limit: clickLimit })

  const library = await openPart('editor/slide-shape-library.ts', { css: pageStyles, html })
  await library.page.evaluate(() => {
    const { open } = part.createShapeLibrary(document.body)
    const button = document.querySelector<HTMLButtonElement>('#open')!
    // The same call runs on every click. It therefore has to close a picker that is already open,
    // or the times of timeClicks would no longer all be openings.
    button.addEventListener('click', () => open(button, { choose() {} }))
  })
  await measure('the shape picker', library.page)
  await library.close()

  const picker = await openPart('editor/slide-table-controls.ts', { css: pageStyles, html })
  await picker.page.evaluate(() => {
    const { open } = part.createTableSizePicker(document.body)
    const button = document.querySelector<HTMLButtonElement>('#open')!
    button.addEventListener('click', () => open(button, () => {}))
  })
  await measure('the size picker of tables', picker.page)
  await picker.close()

  const toolbar = await openPart('editor/slide-format-toolbar.ts', { css: pageStyles })
  await toolbar.page.evaluate(() => {
    // Gives sixteen different colours of six digits, from #000010 for n = 0 to #000025 for n = 15.
    const getColors = () => Array.from({ length: 16 }, (_, n) => `#0000${10 + n}`)
    // The functions the bar asks for do nothing, so the clicks measure the bar alone and not an
    // editor behind it.
    const { bar, sync } = part.createSlideFormatToolbar({
      ...{ apply() {}, populateFonts() {}, includeFont() {} },
      getColors,
    })
    document.body.append(bar)
    sync({})
  })
  // The buttons are found by their Chinese labels; a changed label makes the query return null and
  // the click throw. Both timings can share this page because the first one ends with a closing
  // click.
  await measure('a menu of the format bar', toolbar.page, '[aria-label="对齐"]')
  await measure('the colours of the format bar', toolbar.page, '[aria-label="文字颜色和高亮"]')
  await toolbar.close()
  return measures
}

export async function measureTableTexts(): Promise<Measure[]> {
  const { page, close } = await openPart('editor/object-dialogs/data-grid.ts', { css: pageStyles })
  const times = await page.evaluate(async rounds => {
    const [rows, columns] = [20, 12]
    const dialog = document.createElement('dialog')
    document.body.append(dialog)
    // The old content goes before the clock starts. A closed dialog has no layout, so it is opened
    // to make the fields count, and the box is read to force that layout. It must be closed again
    // at the end, because the next round fills it while closed and opens it anew.
    function time(build: () => Node): number {
      dialog.replaceChildren()
      const start = performance.now()
      dialog.append(build())
      dialog.showModal()
      dialog.getBoundingClientRect()
      const taken = performance.now() - start
      dialog.close()
      return taken
    }
    const values = Array.from({ length: rows }, () => Array.from({ length: columns }, () => '内容'))
    const end = { limit: rows, add: '添加', remove: '删除' }
    const grid = () =>
      part.createDataGrid({ values, rows: end, columns: end, column: () => ({ label: '列', kind: 'text' }) }).element
    // The yardstick: 20 times 12 gives 240 plain text areas holding the same text as the cells of
    // the grid.
    const bare = () => {
      const fields = document.createElement('div')
      for (const value of values.flat()) {
        const field = document.createElement('textarea')
        field.value = value
        fields.append(field)
      }
      return fields
    }
    const taken: { grid: number; bare: number }[] = []
    for (let round = 0; round < rounds; round++) {
      // Both kinds are built in every round, the bare one first, so a slow moment of the machine
      // tends to strike both alike.
      taken.push({ bare: time(bare), grid: time(grid) })
      await new Promise(resolve => setTimeout(resolve, 20))
    }
    return taken
  }, rounds)
  await close()
  await closeBrowser()
  return [
    {
      name: 'The texts of a table of 20 by 12 cells',
      ms: median(times.map(each => each.grid)),
      bareMs: median(times.map(each => each.bare)),
      limit: 2,
    },
  ]
}
