/*
 * Measures the console page in a real browser, because column widths and cut labels exist only
 * after layout. Both tests share one page, opened once with the full markup and styles, so each
 * sets the window size and body classes it depends on. The first compares rounded column widths
 * with fixed numbers. The second goes through languages, widths and both states of the booth, and
 * gathers its findings in a list, so that one run names them all.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import { consoleMarkup } from '../testing/console-page.ts'
import { pageStyles } from '../testing/page-styles.ts'

let page: Page

beforeAll(async () => {
  const opened = await openPart('common/i18n.ts', { html: consoleMarkup(), css: pageStyles })
  page = opened.page
})

// The widths of a row add up to the window: 152 + 319 + 609 + 520 = 1600. A docked workbench takes
// its 360 off first, and rounding may lose a pixel: 46 + 227 + 434 + 372 = 1079 of 1080.
test.each([
  { width: 1600, compact: false, columns: [152, 319, 609, 520] },
  { width: 1440, compact: false, columns: [152, 283, 541, 464] },
  { width: 1440, compact: true, workbench: 360, columns: [46, 227, 434, 372] },
  { width: 1000, compact: true, columns: [46, 210, 401, 343] },
  // The library stands above what is read.
  { width: 720, compact: true, columns: [720, 400, 400, 320] },
])('the columns share $width px', async ({ width, compact, workbench, columns }) => {
  await page.setViewportSize({ width, height: 800 })
  const measured = await page.evaluate(
    ({ compact, workbench }) => {
      document.body.classList.toggle('compact-navigation', compact)
      document.body.classList.toggle('workbench-docked', workbench !== undefined)
      document.body.style.setProperty('--workbench-width', `${workbench}px`)
      return ['navigation', 'library', 'reading', 'projection'].map(name =>
        Math.round(document.querySelector(`#console-${name}`)!.getBoundingClientRect().width),
      )
    },
    { compact, workbench },
  )
  await page.evaluate(() => document.body.classList.remove('workbench-docked'))
  expect(measured.slice(1)).toEqual(columns.slice(1))
  // Below 1000 pixels the navigation is not compared, so the first 720 of the last row has no
  // effect.
  if (width >= 1000) expect(measured[0]).toBe(columns[0])
})

test('no label is cut and nothing stands outside the window, in any language and at any width', async () => {
  const faults: string[] = []
  for (const language of ['zh-CN', 'zh-TW', 'en', 'ko']) {
    // Loading again brings back the untranslated words and the original classes before the next
    // language.
    await page.reload()
    await page.evaluate(`import('/part.js').then(part => part.initializeI18n({ getItem: () => '${language}' }))`)
    await page.evaluate(() => {
      // A projection runs: the top bar is at its fullest, and so is the booth's head.
      const controls = '#blackout, #end-scene, #workbench-toggle, .booth-actions > button'
      for (const control of document.querySelectorAll<HTMLElement>(controls)) control.hidden = false
    })
    for (const width of [1600, 1200, 1000, 960, 720, 654, 480]) {
      await page.setViewportSize({ width, height: 700 })
      for (const booth of [false, true]) {
        const found = await page.evaluate(booth => {
          document.body.classList.toggle('ppt-operation', booth)
          document.querySelector<HTMLElement>('#presentation-booth')!.hidden = !booth
          return [...document.querySelectorAll('button, summary, h2, h3, label, .tag, .pill')].flatMap(element => {
            const { left, right, width } = element.getBoundingClientRect()
            if (width <= 2 || !element.checkVisibility({ visibilityProperty: true })) return []
            // Both widths are whole numbers, so a difference of one pixel may be mere rounding. A
            // rail entry may be cut, but must still stay inside its edge.
            const clipped = element.scrollWidth > element.clientWidth + 1 && !element.matches('.rail-entry')
            const edge = element.closest('.column')?.getBoundingClientRect().right ?? innerWidth
            const outside = left < 0 || right > edge
            return clipped || outside ? [`${clipped ? 'cut' : 'outside'}: ${element.id || element.textContent}`] : []
          })
        }, booth)
        faults.push(...found.map(fault => `${language} ${width} ${fault}`))
      }
    }
  }
  expect(faults).toEqual([])
})
