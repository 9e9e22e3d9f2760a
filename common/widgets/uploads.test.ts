/*
 * Drives the upload widgets in a real browser page and holds them to the native file input:
 * whatever the visible button does, the files and events have to arrive there. Both tests share
 * the page opened in `beforeAll`, and `show` swaps its body and empties the event log between
 * them. The log is filled by listeners on `window`, which outlive the swapped body. After the
 * tests, errors gathered by the page fail the run.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as widgets from './index.ts'

declare const part: typeof widgets
declare const events: string[]

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('common/widgets/index.ts', {
    css: pageStyles,
    init: `window.events = []
      for (const type of ['input', 'change']) {
        addEventListener(type, ({ target }) => events.push(type + ' ' + [...target.files].map(file => file.name)))
      }`,
  })
  page = opened.page
  await page.evaluate(() => part.initializeFileUploads())
})
afterAll(() => expect(opened.errors).toEqual([]))

const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })

/** The widgets come by themselves, since the page watches for file inputs. */
async function show(html: string): Promise<void> {
  await page.evaluate(async markup => {
    document.body.innerHTML = markup
    // A timer task runs after pending microtasks, mutation observer callbacks among them, so what
    // the new markup sets off that way is done before the log is emptied.
    await new Promise(done => setTimeout(done))
    events.length = 0
  }, html)
}

test('a selection of files lands in the native input with one announcement', async () => {
  await show(`
    <form><label>歌谱 <input type="file" multiple required></label><button>保存</button><button type="reset">重置</button></form>`)
  const button = page.getByRole('button', { name: '歌谱', exact: true })
  expect(await page.locator('[data-upload-for="score-pages"]').count()).toBe(1)

  await page.getByRole('button', { name: '保存' }).click()
  await page.getByText('请选择文件。').waitFor()
  expect(await button.evaluate(element => element === document.activeElement)).toBe(true)

  // The wait starts before the click, since a chooser that opens earlier would be missed.
  const chooser = page.waitForEvent('filechooser')
  await button.click()
  await (await chooser).setFiles([file('一.txt'), file('二.txt'), file('三.txt')])
  await page.getByText('三.txt').waitFor()
  // The whole log is compared, so a second announcement or a `change` before the `input` fails
  // here.
  expect(await page.evaluate(() => events)).toEqual(['input 一.txt,二.txt,三.txt', 'change 一.txt,二.txt,三.txt'])
  expect(await page.getByText('请选择文件。').count()).toBe(0)
  expect(await page.evaluate(() => document.forms[0]?.checkValidity())).toBe(true)

  await page.getByRole('button', { name: '重置' }).click()
  await expect.poll(() => page.getByText('三.txt').count()).toBe(0)
})

test('a page button is replaced by the upload button and keeps ruling it', async () => {
  await show(`
    <button id="media-add" class="primary" title="添加到媒体库">添加媒体</button><input type="file" id="media-files" hidden>
    <input type="file" id="plain" hidden>`)
  const button = page.getByRole('button')
  // Role queries skip hidden elements. The page's own button is still in the document, as its
  // lookup by id below shows, but it must not count.
  expect(await button.count()).toBe(1)
  expect(await button.getAttribute('title')).toBe('添加到媒体库')

  await page.evaluate(() => {
    const trigger = document.querySelector<HTMLButtonElement>('#media-add')!
    trigger.textContent = '正在添加'
    trigger.disabled = true
  })
  // Text and disabled state change in one turn, so only the first of them is polled for.
  await expect.poll(() => button.innerText()).toBe('正在添加')
  expect(await button.isDisabled()).toBe(true)

  // Workspaces open their hidden inputs by a click from code.
  const chooser = page.waitForEvent('filechooser')
  await page.evaluate(() => document.querySelector<HTMLElement>('#plain')!.click())
  await (await chooser).setFiles(file('甲.txt'))
  await expect.poll(() => page.evaluate(() => events)).toEqual(['input 甲.txt', 'change 甲.txt'])

  // Once its input is gone, the page's button has to show again. The control that remains belongs
  // to `#plain`.
  await page.evaluate(() => document.querySelector('#media-files')!.remove())
  await expect.poll(() => page.locator('.file-upload-control').count()).toBe(1)
  expect(await page.locator('#media-add').isVisible()).toBe(true)
})
