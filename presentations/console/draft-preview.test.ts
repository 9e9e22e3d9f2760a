/*
 * Runs the draft preview in a browser page and judges it by what a user meets: the position text,
 * the canvas label and the focus. Each test starts from a newly opened part, with a button that
 * serves as the opener. Helpers wait for the stage to stop being busy before they read or go on,
 * since the preview drops steps while it draws.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import type { Slide } from '../../slides/types.ts'
import { openPart } from '../../testing/browser.ts'
import { consoleMarkup } from '../../testing/console-page.ts'
import { makePages } from '../../testing/documents.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as Part from '../../testing/presentation-part.ts'

declare const part: typeof Part
declare const preview: ReturnType<typeof Part.setupDraftPreview>

let page: Page

beforeEach(async () => {
  const opened = await openPart('testing/presentation-part.ts', {
    html: `${consoleMarkup()}<button id="opener">预览</button>`,
    css: pageStyles,
    handle: ({ url }) => (url.includes('/assets/') ? new Response() : undefined),
  })
  page = opened.page
  await page.evaluate(() => Object.assign(window, { preview: part.setupDraftPreview() }))
  // Vitest runs the returned function after the test, so an error in the page fails the test even
  // if its own checks passed.
  return async () => {
    expect(opened.errors).toEqual([])
    await opened.close()
  }
})

const lines = { body: '第一行\n第二行\n第三行', reveal: true }

/**
 * The slides cross into the browser as JSON text and are parsed there, where `preview` lives.
 */
async function open(pages: Slide[], first: number, title = '活水'): Promise<void> {
  await page.evaluate(
    ([pages, first, title]) =>
      preview.open(JSON.parse(pages), first, title, document.querySelector<HTMLElement>('#opener')!),
    [JSON.stringify(pages), first, title] as const,
  )
  await settled()
}
const position = () => page.locator('#slide-playback-position').textContent()
/**
 * The preview marks the stage busy before its first wait, so "false" after an action means that
 * its drawing is over.
 */
const settled = () => expect.poll(() => page.getAttribute('#slide-playback-stage', 'aria-busy')).toBe('false')

async function press(key: string): Promise<string | null> {
  await page.keyboard.press(key)
  await settled()
  return position()
}

test('keys and clicks go through lines and pages, past hidden ones, and back to the last line', async () => {
  // Pages count from 1: page 2 has three lines, 1 and 3 are hidden. Stepping thus runs 2, 4, 5,
  // and the restart lands on 2.
  const pages = makePages(5, page => ({ ...(page === 2 && lines), hiddenInShow: page === 1 || page === 3 }))
  await open(pages, 2)
  expect(await position()).toBe('第 2 / 5 页 · 第 1 / 3 步')
  expect(await press('Enter')).toBe('第 2 / 5 页 · 第 2 / 3 步')
  await page.locator('#slide-playback-stage canvas').click()
  await settled()
  expect(await press('PageDown')).toBe('第 4 / 5 页')
  expect(await press('ArrowLeft')).toBe('第 2 / 5 页 · 第 3 / 3 步')
  // With a modifier the key is not a step, so the position stays.
  expect(await press('Alt+ArrowRight')).toBe('第 2 / 5 页 · 第 3 / 3 步')
  await page.click('#slide-playback-next')
  await page.click('#slide-playback-next')
  await settled()
  expect(await position()).toBe('第 5 / 5 页')
  // The button has nothing left to do, and hands its keys on.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('slide-playback-stage')
  await page.click('#slide-playback-restart')
  await settled()
  expect(await position()).toBe('第 2 / 5 页 · 第 1 / 3 步')
})

test('a key during a drawing is dropped, and a held one moves once', async () => {
  await open(makePages(5), 1)
  await page.evaluate(() => {
    // All three go out without a wait between them: the first starts a drawing, the second meets
    // it, and the third is a repeat. Page 2 shows that only one counted.
    for (const repeat of [false, false, true]) {
      const press = new KeyboardEvent('keydown', { key: 'ArrowRight', repeat, bubbles: true, cancelable: true })
      document.querySelector('#slide-playback-stage')!.dispatchEvent(press)
    }
  })
  await settled()
  expect(await position()).toBe('第 2 / 5 页')
})

test('a link leads to its page, also to a hidden one, and nowhere when that is gone', async () => {
  const link = (slideLink: string) => ({
    overlays: [{ kind: 'shape' as const, text: slideLink, slideLink, x: 100, y: 100, width: 400, height: 200 }],
  })
  await open(
    makePages(4, page => [{}, link('page-3'), {}, { ...link('gone'), hiddenInShow: true }][page] ?? {}),
    1,
  )
  await page.getByRole('button', { name: 'page-3' }).click()
  await settled()
  expect(await position()).toBe('第 3 / 4 页')
  // The pressed link is gone with its page, and the keys still work.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('slide-playback-stage')
  await page.getByRole('button', { name: 'gone' }).click()
  // No wait is needed, as an unknown target starts no drawing.
  expect(await position()).toBe('第 3 / 4 页')
})

test('the preview plays its own copy, and gives stage and focus back', async () => {
  const canvas = () => page.locator('#slide-playback-stage canvas').getAttribute('aria-label')
  await open(makePages(2), 1, ' ')
  // A blank title gives way to the default one.
  expect(await canvas()).toBe('幻灯片预览 · 第 1 页')
  await open(makePages(2), 2, '另一份')
  // The dialog was still open, so the second call was ignored and the first pages stand.
  expect(await canvas()).toBe('幻灯片预览 · 第 1 页')
  await page.keyboard.press('Escape')
  await expect.poll(() => page.locator('#slide-playback-stage canvas').count()).toBe(0)
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('opener')
})
