/*
 * Runs the page commands inside the whole editor and checks the order of the pages, the current
 * page, the messages and the focus after each. `openStored` opens a document from a list such as
 * 'a1 a2 b1', where each word is a page's title and its letter the group; `order` reads the titles
 * back in the same form. Small helpers fetch ids and the current page from the browser, and
 * waiting checks let the editor catch up. The last test needs no page: it calls the background and
 * layout functions directly.
 */
import { expect, test } from 'vitest'
import type { Slide } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { openStored, order, page, press, shareEditor } from '../testing/shared-editor.ts'
import { assignLayout, backgroundSnapshot, sameBackground, writeBackground } from './page-commands/page-background.ts'

declare const part: EditorParts

shareEditor()

const openPages = (pages: Partial<Slide>[]) => page.evaluate(pages => part.edit(pages), pages as object[])

const ids = () => page.evaluate(() => part.session.model!.slides.map(({ flowPageId }) => flowPageId))
const slide = () => page.evaluate(() => ({ ...part.session.slide()! }))
/**
 * Positions count from 0, so `select(2)` picks the third page, a3.
 */
const select = (position: number) => page.evaluate(position => part.selectPage(position, true), position)

test('a copy follows its page and stays among the cards, a new page opens on the canvas', async () => {
  await openStored('a1 a2 a3 a4 a5')
  await select(2)
  await page.keyboard.press('Control+d')
  await expect
    .poll(() => page.locator('#slide-editor-status').textContent())
    .toBe('已将第 3 页复制到第 4 页，当前已选中副本，可撤销。')
  expect(await order()).toBe('a1 a2 a3 a3 a4 a5')
  // The copy has the title a3 but not the id: two pages read a3 in the order, one of them carries
  // the id.
  expect((await ids()).filter(id => id === 'a3')).toHaveLength(1)
  expect(await page.locator('#slide-group-pages').isVisible()).toBe(true)
  await press('新建幻灯片')
  await page.locator('#slide-editor-preview').waitFor()
  // What was said of the copy is over.
  expect(await page.locator('#slide-editor-status').textContent()).toBe('')
  // The two spaces are meant: the new page has an empty title and stands between the copy and a4.
  expect(await order()).toBe('a1 a2 a3 a3  a4 a5')
})

test('removed pages come back one by one, the last one first', async () => {
  await openStored('a1 a2 a3 a4 a5')
  const notice = page.locator('#slide-page-undo')
  await select(3)
  await page.keyboard.press('Delete')
  await notice.getByText('已移除第 4 页，可撤销。').waitFor()
  // With index 3 removed, a5 moves up to index 3 and becomes current. Removing it too leaves three
  // pages, so the index falls back to 2, which is a3.
  expect((await slide()).title).toBe('a5')
  await page.keyboard.press('Delete')
  await expect.poll(order).toBe('a1 a2 a3')
  expect((await slide()).title).toBe('a3')
  // Both pages were removed at index 3. Going backwards, a5 returns to index 3 first, then a4
  // takes index 3 and pushes a5 to 4, which restores the order.
  await press('撤销移除')
  await notice.getByText('还有已移除的页面，可继续撤销。').waitFor()
  await press('撤销移除')
  await notice.waitFor({ state: 'hidden' })
  expect(await order()).toBe('a1 a2 a3 a4 a5')
})

test('a removed page fits what the document has become: another shape, and its group gone', async () => {
  await openStored('a1 b1 b2')
  await select(1)
  await press('移除此页')
  // While b1 is away, the document turns to 4:3 and loses group b. The page then has to come back
  // in the new ratio and in the default group.
  await page.evaluate(() => {
    const { session } = part
    const model = session.model!
    model.aspectRatio = '4:3'
    for (const slide of model.slides) Object.assign(slide, { aspectRatio: '4:3', groupId: 'a' })
    model.groups = model.groups!.filter(({ id }) => id === 'a')
  })
  await press('撤销移除')
  await expect.poll(slide).toMatchObject({ title: 'b1', groupId: 'default', aspectRatio: '4:3' })
  await page.locator('.slide-group-header[data-group-id="default"][data-active]').waitFor()
})

test('after a removal the group stays in sight, empty if need be', async () => {
  await openStored('a1 a2 b1 c1')
  await select(1)
  await press('移除此页')
  await expect.poll(slide).toMatchObject({ title: 'a1' })
  // The first removal leaves index 1 on b1, outside group a, so the page before, a1, became
  // current. Now index 1 is b1, the sole page of its group, and neither neighbour belongs to b, so
  // the empty group is shown and focused.
  await select(1)
  await press('移除此页')
  await page.getByText('此分组暂无页面。').waitFor()
  await expect.poll(() => page.evaluate(() => document.activeElement!.closest('li')?.dataset.groupId)).toBe('b')
})

test('a double click copies, moves or removes one page, and who clicks on goes on', async () => {
  await openStored('a1 a2 a3 a4 a5')
  // Each row goes on from the order the row before left. Two clicks count as one press and three
  // as two: the triple click takes a3 and a4 away, and the double click on '撤销移除' brings back a4
  // alone.
  const steps = [
    ['复制页', 2, 'a1 a1 a2 a3 a4 a5'],
    ['下移', 2, 'a1 a2 a1 a3 a4 a5'],
    ['移除此页', 2, 'a1 a2 a3 a4 a5'],
    ['移除此页', 3, 'a1 a2 a5'],
    ['撤销移除', 2, 'a1 a2 a4 a5'],
  ] as const
  for (const [name, clickCount, pages] of steps) {
    await page.getByRole('button', { name, exact: true }).click({ clickCount })
    // The name stands in the comparison so that a failure tells which step went wrong.
    expect([name, await order()]).toEqual([name, pages])
  }
})

test('a page moves within its group alone', async () => {
  await openStored('a1 a2 b1')
  await press('下移')
  await expect.poll(order).toBe('a2 a1 b1')
  // The next page, b1, belongs to another group, so a1 can go no further down.
  expect(await page.getByRole('button', { name: '下移', exact: true }).isDisabled()).toBe(true)
})

test('a full document takes no more pages', async () => {
  await openPages(Array.from({ length: 500 }, () => ({})))
  // Calls the function directly, since the button is disabled at 500 pages. This tests the limit
  // inside the command as well as the state of the button.
  await page.evaluate(() => {
    part.createBlankPage()
    document.querySelector<HTMLElement>('#slide-copy')!.click()
  })
  expect(await ids()).toHaveLength(500)
  expect(await page.getByRole('button', { name: '新建幻灯片', exact: true }).isDisabled()).toBe(true)
  await page.evaluate(() => document.querySelector<HTMLElement>('#slide-remove')!.click())
  expect(await page.getByRole('button', { name: '撤销移除' }).isEnabled()).toBe(true)
})

test('a style can be pasted in another document, but no imported page gives or takes one', async () => {
  // Clicks from inside the page, because Playwright's own click would wait for the button to
  // become visible.
  const pressHidden = (id: string) =>
    page.evaluate(id => document.querySelector<HTMLElement>(`#slide-style-${id}`)!.click(), id)
  await openPages([{ theme: 'green', layout: 'quote', bodyStyle: { size: 50 } }])
  await pressHidden('copy')
  await openPages([
    { theme: 'warm', sourceMode: 'elements' },
    { title: '信', titleStyle: { size: 90 } },
  ])
  // The current page has a `sourceMode`, so copying from it does nothing and the green style of
  // the first document stays in hand. The paste that follows is refused for the same reason, which
  // leaves the page 'warm'.
  await pressHidden('copy')
  await pressHidden('paste')
  expect(await slide()).toMatchObject({ theme: 'warm' })
  await select(1)
  await pressHidden('paste')
  expect(await slide()).toMatchObject({ title: '信', theme: 'green', layout: 'quote', bodyStyle: { size: 50 } })
  // The copied page had no title style, so pasting takes the old one away instead of mixing the
  // two.
  expect(await slide()).not.toHaveProperty('titleStyle')
})

test('a background is the same only with the same file, and a new layout brings its own alignment', () => {
  // Makes a new Blob at each call: equal bytes, but another object, which `sameBackground` must
  // tell apart.
  const picture = () => new Blob(['same bytes'])
  const plain: Slide = { title: '', body: '', theme: 'night', layout: 'center' }
  const first: Slide = { ...plain, backgroundImage: picture(), backgroundName: '湖' }
  expect(sameBackground({ ...first, title: '信' }, backgroundSnapshot(first))).toBe(true)
  expect(sameBackground({ ...first, backgroundImage: picture() }, backgroundSnapshot(first))).toBe(false)
  // The plain page has no picture, so writing its background has to remove both the image and its
  // name.
  writeBackground(first, backgroundSnapshot(plain))
  expect(first).toEqual(plain)

  // Only `align` goes with the old layout; the size of 50 stays.
  const aligned: Slide = { ...plain, bodyStyle: { align: 'right', size: 50 } }
  assignLayout(aligned, 'notice')
  expect(aligned).toEqual({ ...plain, layout: 'notice', bodyStyle: { size: 50 } })
})
