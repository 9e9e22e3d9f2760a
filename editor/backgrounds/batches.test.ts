/*
 * Drives the batch commands in a browser page and checks them by the messages shown and by the
 * slides in the session. Each test first opens pages of its own, because all share the editor from
 * shareEditor. From there a press opens the dialog or applies the style, and looks reads the
 * result back from the model. Functions given to page.evaluate run in the browser, so values from
 * the test have to be handed in as arguments.
 */
import { expect, test } from 'vitest'
import type { PresentationDocument, Slide } from '../../slides/types.ts'
import type { EditorParts } from '../../testing/editor-page.ts'
import { page, press, shareEditor } from '../../testing/shared-editor.ts'

/**
 * A type declaration only: the value exists in the browser, so it can be used just inside
 * page.evaluate.
 */
declare const part: EditorParts

shareEditor()

const showPageTools = () =>
  page.evaluate(() => {
    part.setInspectorVisible(true)
    part.showTools('page')
  })
/**
 * The first page given is the current one, so its look is what the tests expect on the others.
 */
async function open(...pages: Partial<Slide>[]): Promise<void> {
  await page.evaluate(pages => part.edit(pages), pages as object[])
  await showPageTools()
}
const dialog = () => page.getByRole('dialog', { name: '应用当前背景' })
const count = () => dialog().getByRole('status').textContent()
const choose = async (scope: string) => {
  await dialog().getByRole('combobox').click()
  // An entry may match by its name and by its title at once; last() narrows that to one element,
  // as a click on several would fail.
  await page.getByRole('option', { name: scope }).or(page.getByTitle(scope)).last().click()
}
const looks = (field: 'theme' | 'layout') =>
  page.evaluate(field => part.session.model!.slides.map(slide => slide[field]).join(' '), field)
/**
 * Stands for an edit by hand: it makes a step of its own through session.change, past the batch
 * commands.
 */
const change = (position: number, fields: Partial<Slide>) =>
  page.evaluate(
    ({ position, fields }) => {
      const { session } = part
      session.change(() => Object.assign(session.model!.slides[position]!, fields))
    },
    { position, fields: fields as object },
  )

test('a background goes to every page but the imported ones, and comes back where nobody has changed it', async () => {
  await open(
    { theme: 'green' },
    { theme: 'warm' },
    { theme: 'light' },
    { theme: 'night', sourceMode: 'elements' },
    { theme: 'purple' },
    { theme: 'green' },
  )
  await press('应用当前背景到…')
  // The dialog starts with the current page alone, which naturally has its own background already:
  // 0 changed, 1 the same.
  expect(await count()).toBe('将修改 0 页背景；另有 1 页已相同，0 页跳过。')
  await choose('整篇文档')
  // Of six pages, warm, light and purple change, the two green ones are the same, and the imported
  // night page is skipped.
  expect(await count()).toBe('将修改 3 页背景；另有 2 页已相同，1 页跳过。')
  await press('确认应用')
  await page.getByText('已修改 3 页背景，可撤销。').waitFor()
  expect(await looks('theme')).toBe('green green green night green green')

  // What changes nothing leaves the way back open.
  await press('应用当前背景到…')
  // The pages that may change are all green by now, so this batch is empty and the one with 3
  // pages stays available.
  await press('确认应用')
  await page.getByText('所选页面已使用此背景。').waitFor()
  await change(1, { theme: 'night' })
  // Of the three changed pages, the second now differs by hand and is kept, the third has left the
  // document and isn't counted, and the purple one is restored: hence 1 and 1.
  await page.evaluate(() => part.session.model!.slides.splice(2, 1))
  await press('撤销批量背景')
  await page.getByText('已恢复 1 页背景；1 页已有新修改，予以保留。').waitFor()
  expect(await looks('theme')).toBe('green night night purple green')
  expect(await page.locator('#slide-background-batch-undo').isHidden()).toBe(true)
})

test('only ticked pages change, none without a tick, and a step back takes the whole batch along', async () => {
  await open({ theme: 'green' }, { theme: 'warm', title: '信' }, { theme: 'light' })
  await press('应用当前背景到…')
  await choose('勾选目标页')
  expect(await dialog().getByRole('button', { name: '确认应用' }).isDisabled()).toBe(true)
  await dialog().getByLabel('第 2 页 · 信').check()
  await press('确认应用')
  // No message is awaited after the press, so the model is polled until the change has arrived.
  await expect.poll(() => looks('theme')).toBe('green green light')
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-background-scope')
  // One step back in the history undoes the batch as a whole, and the button for taking it back
  // must go with it.
  await page.evaluate(() => part.session.travelHistory(-1))
  expect(await looks('theme')).toBe('green warm light')
  expect(await page.locator('#slide-background-batch-undo').isHidden()).toBe(true)
})

test('a background that has changed behind the dialog goes nowhere', async () => {
  await open({ theme: 'green' }, { theme: 'warm' })
  await press('应用当前背景到…')
  await choose('整篇文档')
  // Alters the source while the dialog is open, so what it was opened with no longer matches the
  // page. Confirming must then change nothing.
  await change(0, { backgroundColor: '#123456' })
  await press('确认应用')
  expect(await count()).toBe('文档或来源背景已变化，请关闭后重新选择。')
  await press('取消')
  expect(await looks('theme')).toBe('green warm')
})

test('equal pictures of a stored document are the same background', async () => {
  await page.evaluate(async () => {
    // Each call makes a new Blob, so the two pages hold different objects with equal bytes; a
    // comparison by identity would count one page as changed.
    const picture = () => new Blob(['same bytes'], { type: 'image/png' })
    const slides = [1, 2].map(() => ({ ...part.newSlide(), backgroundImage: picture(), backgroundName: '湖' }))
    await part.storage.write(access => access.put('editorDrafts', 'stored', { title: '信', slides }))
    part.openDocument((await part.storage.get('editorDrafts', 'stored')) as PresentationDocument)
  })
  await showPageTools()
  await press('应用当前背景到…')
  await choose('整篇文档')
  expect(await count()).toBe('将修改 0 页背景；另有 2 页已相同，0 页跳过。')
  await press('取消')
})

test('a style goes to the whole document, but each page keeps its layout', async () => {
  // The second page differs from the first only in its layout, so it counts as having the style
  // already. Warm and light change, and the imported night page is skipped.
  await open(
    { theme: 'green', layout: 'quote', bodyStyle: { size: 50 } },
    { theme: 'green', layout: 'notice', bodyStyle: { size: 50 } },
    { theme: 'warm', layout: 'cover' },
    { theme: 'night', layout: 'center', sourceMode: 'original' },
    { theme: 'light', layout: 'center' },
  )
  await press('统一整篇样式')
  await page.getByText('已将当前样式应用到另外 2 页，可撤销。已跳过 1 个导入页。').waitFor()
  expect(await looks('theme')).toBe('green green green night green')
  expect(await looks('layout')).toBe('quote notice cover center center')
  // The last page no longer has the style that the batch gave it, so it stays green while the
  // third goes back to warm.
  await change(4, { bodyStyle: { size: 60 } })
  await press('撤销统一')
  await page.getByText('已恢复 1 页原来的样式。另外 1 页已有新的样式修改，已保留。').waitFor()
  expect(await looks('theme')).toBe('green green warm night green')
})
