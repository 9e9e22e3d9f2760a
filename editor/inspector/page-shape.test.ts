// The shape of documents, and how imported pages show: what the operator chooses and what becomes of the pages.
import { expect, test } from 'vitest'
import type { EditorParts } from '../../testing/editor-page.ts'
import { page, shareEditor } from '../../testing/shared-editor.ts'

/**
 * Exists only inside the browser page, so it can be used in callbacks of page.evaluate() and
 * nowhere else in these tests.
 */
declare const part: EditorParts

shareEditor()

/**
 * The document's shape first, then one entry for each page, so two pages give three entries. A
 * missing ratio reads as '16:9'.
 */
const shapes = () =>
  page.evaluate(() => {
    const { model } = part.session
    return [model?.aspectRatio ?? '16:9', ...model!.slides.map(({ aspectRatio }) => aspectRatio ?? '16:9')]
  })

test('a document changes its shape after a look at it, and as one step', async () => {
  await page.evaluate(() => {
    // Fills the whole page, which makes its place in the other shape easy to calculate.
    const overlays = [{ id: 'a', kind: 'shape' as const, x: 0, y: 0, width: 1600, height: 900 }]
    part.edit([{ title: '序言', overlays }, { title: '' }])
  })
  const list = page.locator('#slide-page-ratio')
  const dialog = page.getByRole('dialog', { name: '预览页面比例切换' })
  // Forced, so that the choice doesn't wait for the list to be visible.
  const choose = () => list.selectOption('4:3', { force: true })
  await choose()
  // The list has already gone back to the document's shape, although the dialog is asking about
  // 4:3.
  expect(await list.inputValue()).toBe('16:9')
  expect(await dialog.locator('option').allTextContents()).toEqual(['第 1 页 · 序言', '第 2 页 · 未命名页面'])
  const pages = dialog.getByRole('combobox')
  const hasFocus = () => pages.evaluate(pages => pages === document.activeElement)
  // Polled, because the list is disabled while the preview is drawn and gets its focus back
  // afterwards.
  await expect.poll(hasFocus).toBe(true)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect.poll(() => dialog.locator('select').inputValue()).toBe('1')
  // Changing the page draws again, which disables the list once more and must not cost it the
  // focus.
  await expect.poll(hasFocus).toBe(true)
  await dialog.getByRole('button', { name: '取消' }).click()
  expect(await shapes()).toEqual(['16:9', '16:9', '16:9'])

  await choose()
  await dialog.getByRole('button', { name: '应用到整份文档' }).click()
  await expect.poll(shapes).toEqual(['4:3', '4:3', '4:3'])
  expect(await list.inputValue()).toBe('4:3')
  // The width stays 1600, so the page becomes 1200 high and the object of 900 keeps its size:
  // (1200 - 900) / 2 = 150.
  expect(await page.evaluate(() => part.session.slide()!.overlays![0]!.y), 'in the middle').toBe(150)
  await page.evaluate(() => part.session.travelHistory(-1))
  expect(await shapes()).toEqual(['16:9', '16:9', '16:9'])
})

test('a new document takes the shape of the chosen screen, or the one that the operator chose meanwhile', async () => {
  // Puts one display with the id 7 in place of the real screens and chooses it. Without a size the
  // id is still chosen, but no display answers to it.
  const recommend = (size: number[] | undefined, choice?: string, isConsole = false) =>
    page.evaluate(
      async ([size, choice, isConsole]) => {
        const displays = size ? [{ id: 7, width: size[0], height: size[1], console: isConsole }] : []
        Object.assign(window, { projectionWindowControl: { status: async () => ({ displays, targetIds: [7] }) } })
        const { recommendRatio, recommendedRatio } = part
        // Not awaited yet: the choice below has to fall between the question and its answer. It
        // raises the version, so recommendRatio() drops the answer when it arrives.
        const ready = recommendRatio()
        const list = document.querySelector<HTMLSelectElement>('#slide-new-page-ratio')!
        if (choice) {
          list.value = choice
          list.dispatchEvent(new Event('change'))
        }
        await ready
        return [recommendedRatio(), list.value, document.querySelector('#slide-ratio-recommendation')!.textContent]
      },
      [size, choice, isConsole] as const,
    )
  expect(await recommend([1024, 768])).toEqual(['4:3', '4:3', '根据所选大屏推荐 4:3'])
  // 1280 / 800 = 1.6 lies about 0.18 from 16:9 and 0.27 from 4:3.
  expect(await recommend([1280, 800])).toEqual(['16:9', '16:9', '根据所选大屏推荐 16:9'])
  // The text is left out because a dropped answer doesn't write it, so it still shows the call
  // before.
  expect((await recommend([1920, 1080], '4:3')).slice(0, 2)).toEqual(['4:3', '4:3'])
  const unknown = ['16:9', '16:9', '未检测到大屏，默认 16:9']
  expect(await recommend(undefined)).toEqual(unknown)
  // 1512 / 982 is about 1.54. On a console's own display 1.4 or more counts as no screen at all.
  expect(await recommend([1512, 982], undefined, true), 'a MacBook alone').toEqual(unknown)
  // 1024 / 768 is about 1.33 and stays below that limit, so this display counts although it is the
  // console's.
  expect((await recommend([1024, 768], undefined, true))[2]).toBe('根据所选大屏推荐 4:3')
})

test('an imported page shows its original or its objects, and the document gives its file back', async () => {
  const modes = page.locator('#slide-source-modes')
  const isOffered = () => modes.evaluate((group: HTMLElement) => !group.hidden)
  await page.evaluate(() => part.edit([{ title: '自己的' }]))
  expect(await isOffered()).toBe(false)

  await page.evaluate(() => {
    const importSource = { file: new Blob(['原稿']), filename: '讲道.pptx' }
    const elements = [{ id: 'a', kind: 'text' as const, text: '恩典', x: 0, y: 0, width: 400, height: 100 }]
    // The modes are offered only with all three: needsOriginal, an image and elements. An empty
    // blob will do, as only its presence is checked.
    const imported = { needsOriginal: true, referenceImage: new Blob(), elements, sourceMode: 'original' as const }
    part.edit([imported], { importSource })
    document.querySelector<HTMLElement>('#slide-tools-page')!.hidden = false
  })
  expect(await isOffered()).toBe(true)
  const layers = page.locator('.slide-layer-list > button')
  // While the original shows, the page's objects aren't listed as layers.
  expect(await layers.count()).toBe(0)
  const edit = page.getByRole('button', { name: '直接编辑原内容' })
  await edit.click()
  await expect.poll(() => layers.count()).toBe(1)
  expect(await edit.getAttribute('aria-pressed')).toBe('true')
  // The click reloads the objects and switches the tools, after which the pressed button must have
  // the focus again.
  expect(await edit.evaluate(control => control === document.activeElement)).toBe(true)

  // The wait starts before the click, or a quick download could be missed.
  const downloading = page.waitForEvent('download')
  await page.locator('#slide-source-download').evaluate((control: HTMLElement) => control.click())
  expect((await downloading).suggestedFilename()).toBe('讲道.pptx')

  await page.evaluate(() => {
    // Objects alone, with neither needsOriginal nor an image: there is no original to go back to,
    // but the note about the kept layout shows.
    part.edit([{ elements: [], sourceMode: 'elements' }])
    part.showTools('page')
  })
  expect(await isOffered()).toBe(false)
  await page.getByText('导入文档已保留原有版式').waitFor()
})
