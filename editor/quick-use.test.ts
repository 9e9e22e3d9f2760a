/*
 * Checks quick use in two ways: the rules for an empty page and for its name by calling them
 * directly, and the way from opening to sending and closing in the browser. The editor is closed
 * before each test, because `openQuick` does nothing over an open workspace. In the page,
 * `part.scene` supplies the answer to a sending and keeps what was sent, so a test sets the answer
 * first and clicks afterwards.
 */
import { beforeEach, expect, test } from 'vitest'
import { newSlide } from '../slides/slide-geometry.ts'
import type { Slide } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { closeEditor, openPages, page, shareEditor } from '../testing/shared-editor.ts'
import { isEmptyPage, quickPageName } from './quick-use/quick-page.ts'

declare const part: EditorParts

shareEditor({ width: 800 })
beforeEach(closeEditor)

/**
 * Puts the values on the page within `session.change`, without typing into a field.
 */
const write = (changes: Partial<Slide>) =>
  page.evaluate(
    given => {
      const { session } = part
      session.change(() => Object.assign(session.slide()!, given))
    },
    changes as Record<string, string>,
  )

// Blank text counts as none. `red` is no colour that can be read here, so it leaves the page
// empty, whereas `#112233` or another theme alone is already a choice.
test.each<[Partial<Slide>, boolean]>([
  [{}, true],
  [{ title: ' ', body: '\n' }, true],
  [{ backgroundColor: 'red' }, true],
  [{ theme: 'light' }, false],
  [{ backgroundColor: '#112233' }, false],
  [{ overlays: [{ kind: 'text', x: 0, y: 0, width: 1, height: 1 }] }, false],
])('a page with %j is empty: %s', (changes, isEmpty) => {
  expect(isEmptyPage({ ...newSlide(), ...changes })).toBe(isEmpty)
})

test('the page is named by what stands on it first', () => {
  expect(quickPageName(newSlide(' 散会 '), '名')).toBe('散会')
  // The blank lines before the text are skipped. The first line has 119 characters, then one that
  // takes two UTF-16 units: a cut at 120 would split it, so it is left out as a whole.
  expect(quickPageName(newSlide('', 'night', 'center', `\n\n${'行'.repeat(119)}𠮷吉`), '名')).toBe('行'.repeat(119))
  expect(quickPageName(newSlide(), ' 名 ')).toBe('名')
})

test('one page goes to the screens, and the editor closes without a question until something changes', async () => {
  const editor = page.locator('#slide-editor')
  const success = page.locator('#slide-quick-success')
  const send = page.locator('#slide-quick-project')
  // Without a flow the second argument is undefined, and `openQuick` falls back to its default.
  const open = (flow?: { owner: string; anchor?: string }) =>
    page.evaluate(flow => part.openQuick(document.querySelector('#presentation-quick-use'), flow && { flow }), flow)

  await open()
  expect(await page.locator('#slide-editor-heading').textContent()).toBe('快速使用')
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-title')
  expect(await page.locator('#slide-edit-speaker').isHidden()).toBe(true)
  // Without a flow there is nowhere to insert the page, so this button is not offered.
  await expect.poll(() => page.locator('#slide-quick-selected').isHidden()).toBe(true)
  await send.click()
  expect(await page.locator('#slide-editor-status').textContent()).toBe('请填写标题、正文或选择一张图片。')

  await write({ title: '散会后请上二楼' })
  // A text as the answer stands for a sending that failed: it has to appear in the status line,
  // and no success may be shown.
  await page.evaluate(() => Object.assign(part.scene, { quickAnswer: '请允许打开投影窗口后重试。' }))
  await send.click()
  await expect.poll(() => page.locator('#slide-editor-status').textContent()).toBe('请允许打开投影窗口后重试。')
  expect(await success.isHidden()).toBe(true)

  await page.evaluate(() => Object.assign(part.scene, { quickAnswer: true }))
  await send.click()
  await expect.poll(() => success.textContent()).toContain('当前页已上屏。')
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-quick-return')
  // The page now differs from the one that was sent, so the success note goes and Escape has to
  // ask.
  await write({ title: '散会后请上三楼' })
  expect(await success.isHidden()).toBe(true)
  await page.keyboard.press('Escape')
  await expect.poll(() => page.locator('#slide-discard-notice').isVisible()).toBe(true)
  await page.locator('#slide-keep-editing').click()

  // Sending again covers the change, which is why the way back closes the editor without a
  // question.
  await send.click()
  await success.waitFor()
  await page.locator('#slide-quick-return').click()
  await expect.poll(() => editor.isHidden()).toBe(true)
  expect(await page.evaluate(() => part.scene.isWorkbenchOpen)).toBe(true)
  // No draft may be left behind that would be offered later.
  await expect.poll(() => page.evaluate(() => part.storage.keys('editorDrafts'))).toEqual([])

  await open({ owner: 'service', anchor: 'cue' })
  await write({ body: '\n第一行\n第二行' })
  await page.locator('#slide-quick-selected').click()
  await expect.poll(() => success.textContent()).toContain('当前页已插入流程。')
  // The document's own name is 临时页 here, but the first written line of the body goes before it.
  // The flow must arrive as it was given on opening.
  const sent = await page.evaluate(() => part.scene.sent.at(-1))
  expect(sent).toMatchObject({ action: 'selected', title: '第一行', flow: { owner: 'service', anchor: 'cue' } })
})

test('quick use waits while anything covers the console', async () => {
  await openPages([{ title: '人若渴了' }])
  const heading = await page.evaluate(() => {
    part.openQuick(null)
    return document.querySelector('#slide-editor-heading')?.textContent
  })
  // The heading still belongs to the document that was open, so `openQuick` has left it alone.
  expect(heading).toBe('新建幻灯片')
})
