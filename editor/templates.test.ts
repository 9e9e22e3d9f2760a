/*
 * Drives the template chooser, the layout picker and the document settings in a real page, through
 * clicks and keys. The tests share one editor, so each puts it into a known state first, with
 * choose for the templates or openPages for given pages. Results are read from the visible page
 * and from the session's model, mostly by polling where a picture has to load first.
 */
import { expect, test } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { closeEditor, openPages, page, shareEditor } from '../testing/shared-editor.ts'

declare const part: EditorParts

shareEditor()

const text = (selector: string) => page.locator(selector).textContent()
const focused = () => page.evaluate(() => document.activeElement?.id)
const isEditing = () => page.locator('#slide-editor').isVisible()

async function choose(): Promise<void> {
  await closeEditor()
  await page.evaluate(() => {
    part.choose()
    // The chooser keeps its last filter when it opens again, so an earlier test could have left
    // some templates hidden.
    document.querySelector<HTMLElement>('[data-template-filter="all"]')!.click()
  })
}

/** What can be seen of the open document. */
const pages = () =>
  page.evaluate(() =>
    part.session.model?.slides.map(({ title, layout, aspectRatio, backgroundImage }) => ({
      title,
      layout,
      aspectRatio,
      hasPicture: backgroundImage !== undefined,
    })),
  )

// Before all others: a picture that has come is never asked for again.
test('a template whose picture comes too late opens nothing, and one without its picture can be tried again', async () => {
  // Replaced by the real resolve below, which the promise's executor sets at once.
  let release = () => {}
  let isMissing = false
  const held = new Promise<void>(resolve => {
    release = resolve
  })
  await page.route('**/assets/templates/{moon,spring}.jpg', async route => {
    if (route.request().url().includes('moon')) await held
    // isMissing is read only after the wait, so a request held since the beginning still fails if
    // the flag is set before release.
    await (isMissing ? route.fulfill({ status: 500 }) : route.fallback())
  })
  await choose()
  await page.click('.slide-template:has-text("中秋团圆")')
  const feedback = () => text('#slide-template-feedback')
  expect(await feedback()).toBe('正在加载模板…')
  // A change of filter gives up the template that is loading and clears its message.
  await page.click('[data-template-filter="traditional"]')
  expect(await feedback()).toBe('')

  // The order matters: set after release, the flag could come too late for the held request.
  isMissing = true
  release()
  await page.click('.slide-template:has-text("春节联欢")')
  await expect.poll(isEditing).toBe(true)
  // The failed picture belongs to an opening given up before, so it neither shows an error nor
  // gets in the way of this one.
  expect(await page.inputValue('#slide-deck-title')).toBe('春节联欢')

  await choose()
  await page.click('.slide-template:has-text("中秋团圆")')
  await expect.poll(feedback).toBe('无法读取背景图片，请重试。')
  // A failed picture is not kept, so the next click asks for it again and now gets it.
  isMissing = false
  await page.click('.slide-template:has-text("中秋团圆")')
  await expect.poll(() => page.inputValue('#slide-deck-title')).toBe('中秋团圆')
})

test('a document begins with the pages of a template or with a blank one', async () => {
  await choose()
  const status = () => text('#slide-template-status')
  expect(await status()).toBe('12 套模板')
  expect(await focused()).toBe('slide-templates-heading')
  await page.click('[data-template-filter="traditional"]')
  expect(await status()).toBe('6 套模板')
  expect(await page.locator('#slide-template-list > :visible').count()).toBe(6)

  await page.click('.slide-template:has-text("中秋团圆")')
  await expect.poll(isEditing).toBe(true)
  expect((await pages())?.map(({ hasPicture }) => hasPicture)).toEqual([true, true, false, false, true])
  expect(await page.inputValue('#slide-deck-title')).toBe('中秋团圆')

  await choose()
  await page.selectOption('#slide-new-page-ratio', '4:3', { force: true })
  await page.click('#slide-blank-template')
  // The placeholder title is selected, so that typing replaces it.
  await expect.poll(() => page.evaluate(() => getSelection()?.toString())).toBe('未命名文档')
  expect(await pages()).toEqual([{ title: '', layout: 'center', aspectRatio: '4:3', hasPicture: false }])
})

test('a layout is seen in the shape of its page and changed in one step', async () => {
  await openPages([{ title: '人若渴了', layout: 'notice', aspectRatio: '4:3', bodyStyle: { align: 'right' } }])
  await page.evaluate(() => part.showTools('page'))
  await expect.poll(() => text('#slide-current-layout')).toBe('左对齐 · 活动公告')
  const chosen = () => page.getAttribute('#slide-layout-choices [aria-checked="true"]', 'data-layout')

  await page.click('#slide-layout-change')
  expect(await text('#slide-layout-preview-ratio')).toBe('4:3')
  await page.keyboard.press('ArrowRight')
  expect(await chosen()).toBe('cover')
  await page.keyboard.press('ArrowLeft')
  // The arrow keys choose as they move, and the way back ends on the page's own layout.
  expect(await chosen()).toBe('notice')
  await page.click('#slide-layout-create')
  // Applying the layout that the page already has must not leave an undo step.
  expect(await page.isDisabled('#slide-edit-undo')).toBe(true)

  await page.click('#slide-layout-change')
  await page.keyboard.press('Home')
  await page.keyboard.press('ArrowDown')
  await page.click('#slide-layout-create')
  const slide = () => page.evaluate(() => part.session.slide())
  // Another layout also drops the alignment that the page had of its own, here to the right.
  expect(await slide()).toMatchObject({ layout: 'columns', bodyStyle: {} })
  expect(await text('#slide-current-layout')).toBe('研读与公告 · 双栏')
  await page.click('#slide-edit-undo')
  // One undo brings back both the layout and the alignment, and nothing is left to undo after it.
  expect(await slide()).toMatchObject({ layout: 'notice', bodyStyle: { align: 'right' } })
  expect(await page.isDisabled('#slide-edit-undo')).toBe(true)
})

test('a new page takes the chosen layout, and the picker always opens with its list', async () => {
  await openPages([{ title: '人若渴了', theme: 'warm' }])
  await page.click('.slide-page-create-layout')
  await page.click('#slide-layout-enlarge')
  expect(await page.isVisible('#slide-layout-choices')).toBe(false)
  // Closed while enlarged: the next opening must show the list again, or the click on a layout
  // below would find nothing to press.
  await page.keyboard.press('Escape')
  await page.click('.slide-page-create-layout')
  await page.click('[data-layout="feature"]')
  expect(await text('#slide-layout-preview-fields')).toBe('左侧：标题和正文，右侧：图片')
  await page.click('#slide-layout-create')
  expect((await pages())?.map(({ layout }) => layout)).toEqual(['center', 'feature'])
})

test('only the way to the speaker leads into its field', async () => {
  await openPages([{ title: '人若渴了', speaker: '王牧师' }, { title: '活水' }])
  await page.click('#slide-edit-speaker')
  await expect.poll(focused).toBe('slide-deck-speaker')
  expect(await page.evaluate(() => getSelection()?.toString())).toBe('王牧师')
  await page.keyboard.press('Escape')
  await expect.poll(() => page.isVisible('#slide-deck-settings')).toBe(false)
  expect(await isEditing()).toBe(true)
  await page.click('#slide-deck-settings-toggle')
  await expect.poll(() => page.isVisible('#slide-deck-settings')).toBe(true)
  // The general button opens the same settings but leaves the speaker's field alone.
  expect(await focused()).not.toBe('slide-deck-speaker')
  await page.evaluate(() => part.selectPage(1))
  expect(await page.isVisible('#slide-edit-speaker')).toBe(false)
})
