/*
 * Presses real keys in a browser page and checks who answers them: the editor, a text field or
 * nobody. The page is shared, so a fresh document with one page is opened before each test. Keys
 * go in through locators or, where the focus itself matters, through the page's keyboard. Results
 * are read back with functions that run in the page, where the editor's parts can be reached.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { openPages, page, shareEditor } from '../testing/shared-editor.ts'

/**
 * Only functions handed to the page may use this. In the test's own process it has a type but no
 * value.
 */
declare const part: EditorParts

shareEditor()
beforeEach(() => openPages([{ title: '人若渴了', body: '渴，是一份邀请' }]))

test('undo and redo work on the canvas and are left to a field that is written in', async () => {
  const title = () => page.evaluate(() => part.session.slide()?.title)
  await page.evaluate(() => {
    const { session } = part
    // Going through the session makes this a step of the history, which the presses below undo and
    // redo.
    session.change(() => Object.assign(session.slide()!, { title: '别的' }))
  })
  // The field is a text with an undo of its own, so the slide's title must stay as it is.
  await page.locator('#slide-deck-title').press('Control+z')
  expect(await title()).toBe('别的')
  await page.locator('#slide-editor-preview').press('Control+z')
  expect(await title()).toBe('人若渴了')
  await page.keyboard.press('Control+Shift+z')
  expect(await title()).toBe('别的')

  // A control that went has dropped the focus.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  // With the focus on the body, the key never passes through the panel. Only the listener on the
  // document can take it.
  await page.keyboard.press('Control+z')
  expect(await title()).toBe('人若渴了')
  await page.keyboard.press('Control+y')
  expect(await title()).toBe('别的')

  // A choice that was made is no text.
  await page.getByRole('combobox', { name: '画布缩放' }).press('Control+z')
  expect(await title()).toBe('人若渴了')
  await page.keyboard.press('Control+y')
  expect(await title()).toBe('别的')

  // The last step back disables the button that was pressed.
  await page.locator('#slide-edit-undo').press('Enter')
  // Enter clicks the button, and the undo leaves no earlier step. The button is then disabled, and
  // the focus has to arrive on the canvas.
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-editor-preview')
})

test('the key that marks everything marks a text, never the interface', async () => {
  const marked = () => page.evaluate(() => String(getSelection()))
  await page.locator('#slide-editor-preview').press('Control+a')
  expect(await marked()).toBe('')
  await page.locator('#slide-deck-title').press('Control+a')
  expect(await marked()).toBe('活水的江河')
})

test('the key that saves is never left to the browser, and saves nothing under an open dialog', async () => {
  // The handle keeps the array alive in the page, so it can be read after the press that fills it.
  const keptFromBrowser = await page.evaluateHandle(() => {
    part.openSlideData(
      { kind: 'chart', chartData: [{ label: '一', value: 1 }], x: 0, y: 0, width: 300, height: 200 },
      true,
    )
    const kept: boolean[] = []
    // The window hears a bubbling key after the panel and the document, so this records their
    // final decision.
    window.addEventListener('keydown', ({ key, defaultPrevented }) => key === 's' && kept.push(defaultPrevented))
    return kept
  })
  await page.locator('#slide-object-dialog button').first().press('Control+s')
  expect(await keptFromBrowser.jsonValue()).toEqual([true])
  expect(await page.evaluate(() => part.scene.saved.length)).toBe(0)
  expect(await page.locator('#slide-object-dialog').isVisible()).toBe(true)
})

test('Escape closes the editor in quick use alone, and the key for a new page rests there', async () => {
  const editor = page.locator('#slide-editor')
  await page.evaluate(() => {
    const button = document.querySelector<HTMLElement>('#slide-add')!
    button.addEventListener('click', () => {
      button.dataset.presses = `${Number(button.dataset.presses ?? 0) + 1}`
    })
  })
  const presses = () => page.locator('#slide-add').getAttribute('data-presses')
  const canvas = page.locator('#slide-editor-preview')
  // Only the first two ask for a page. Shift spoils Control+m, and Meta+n lacks it, so four
  // presses make two clicks.
  for (const keys of ['Control+m', 'Meta+Shift+n', 'Control+Shift+m', 'Meta+n']) await canvas.press(keys)
  expect(await presses()).toBe('2')
  await canvas.press('Escape')
  await expect.poll(() => editor.isVisible()).toBe(true)

  await page.locator('#slide-editor-cancel').click()
  await page.locator('#slide-discard-editing').click()
  await expect.poll(() => editor.isHidden()).toBe(true)
  await page.evaluate(() => part.openQuick(null))
  await canvas.press('Control+m')
  // Still two: in quick use the same key adds nothing.
  expect(await presses()).toBe('2')
  // A press leaves the focus outside the picker, which the key closes all the same.
  await page.locator('[data-command="shape"]').click()
  const picker = page.locator('#slide-shape-palette')
  await picker.waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(() => picker.isHidden()).toBe(true)
  expect(await editor.isVisible()).toBe(true)
  // The first Escape went to the picker alone. With nothing left open inside, this one closes the
  // editor.
  await canvas.press('Escape')
  await expect.poll(() => editor.isHidden()).toBe(true)
})
