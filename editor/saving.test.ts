/*
 * Saves and closes the editor through its keys and buttons and looks at three things: the
 * documents that reached `part.scene.saved`, the status line and the focused element. Each test
 * starts from one freshly opened page; some replace it with pages that suit their case. Saving
 * works asynchronously, so results are polled, while an empty list of documents is read only after
 * the refusal has shown itself.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { openPages, page, shareEditor } from '../testing/shared-editor.ts'

declare const part: EditorParts

shareEditor()
beforeEach(() => openPages([{ title: '人若渴了', body: '渴，是一份邀请' }]))

/**
 * All documents handed over so far, so an empty list means that no save went through.
 */
const saved = () => page.evaluate(() => part.scene.saved.map(({ document }) => document))
const status = () => page.locator('#slide-editor-status').textContent()
const focused = () => page.evaluate(() => document.activeElement?.id)

test('a failed save keeps everything and can be tried again from the keyboard', async () => {
  const name = page.locator('#slide-deck-title')
  await name.fill(' 主日 ')
  // The spaces are there on purpose: the saved document must have them trimmed.
  await page.locator('#slide-deck-settings-toggle').evaluate(() => {
    part.session.deckFields.write({ title: ' 主日 ', speaker: ' 王牧师 ', chapter: '' })
  })
  // Enter in a field is no wish to save and close.
  await name.press('Enter')
  expect(await saved()).toEqual([])

  await page.evaluate(() => Object.assign(part.scene, { saveFailure: '文档已经在别处更新，请关闭编辑器后重新打开。' }))
  await name.press('Control+s')
  await expect.poll(status).toBe('文档已经在别处更新，请关闭编辑器后重新打开。')
  // The focus has to be back in the field, so that the next Control+S is heard without a click.
  await expect.poll(focused).toBe('slide-deck-title')

  // The draft can't be deleted, which is no reason to report a failed save.
  await page.route('**/storage', route => route.abort())
  await page.keyboard.press('Control+s')
  await expect.poll(() => page.locator('#slide-editor').isHidden()).toBe(true)
  // The speaker of the document must stand on its page as well.
  expect(await saved()).toMatchObject([{ title: '主日', speaker: '王牧师', slides: [{ speaker: '王牧师' }] }])
})

// An empty name is pointed out by the focus alone, and the status line stays empty; a name of
// spaces gets a message. The body has 16 line breaks and therefore 17 lines, one too many.
test.each([
  ['no name', { title: '' }, '', 'slide-deck-title'],
  ['a blank name', { title: '   ' }, '请输入文档名称。', 'slide-deck-title'],
  ['a long page', { body: `一${'\n'.repeat(16)}十七` }, '第 1 页正文超过 16 行，请拆成两页。', 'slide-body'],
])(
  '%s holds the save up and is named',
  async (_, { title, body = '' }: { title?: string; body?: string }, message, place) => {
    // Where the inspector is folded away at first.
    await page.setViewportSize({ width: 800, height: 950 })
    // A field that is folded away can't take the focus, so the check of `focused` below also shows
    // that the inspector was opened.
    await page.evaluate(() => part.setInspectorVisible(false))
    await openPages([{ body }])
    // The row without a title leaves the name as it was, so that only the body is at fault.
    if (title !== undefined) await page.locator('#slide-deck-title').fill(title)
    await page.locator('#slide-editor-save').click()
    await expect.poll(status).toBe(message)
    await expect.poll(focused).toBe(place)
    expect(await saved()).toEqual([])
  },
)

test('blank lines at the ends, long scripture and a faulty field that nobody sees hold nothing up', async () => {
  // The first body splits into 19 lines, of which 16 are left without the blank ones at its ends:
  // exactly the limit. The second has 30, but names a scripture reference, and the limit does not
  // hold for it.
  await openPages([
    { body: `\n${'行\n'.repeat(15)}行\n\n` },
    { body: '节\n'.repeat(30), scriptureReference: '诗 119:1–30' },
  ])
  await page.evaluate(() => {
    const field = document.querySelector<HTMLInputElement>('#slide-gradient-center-x')!
    // Set by script, which fires no event, so the faulty value simply stays in the field until the
    // save.
    field.value = '150'
    document.querySelector<HTMLTextAreaElement>('#slide-outline-points')!.value = '  '
  })
  await page.locator('#slide-editor-save').click()
  await expect.poll(saved).toHaveLength(1)
})

test('what is typed is saved when the system wishes for less motion since', async () => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.locator('#slide-deck-title').fill('主日')
  await page.locator('#slide-deck-settings-toggle').click()
  await page.locator('#slide-deck-speaker').fill('王牧师')
  // The speaker must be on the page as soon as it is typed, before any save.
  expect(await page.evaluate(() => part.session.slide()?.speaker)).toBe('王牧师')
  await page.keyboard.press('Control+s')
  await expect.poll(saved).toMatchObject([{ title: '主日', speaker: '王牧师' }])
  // The browser page is shared, so the setting is taken back for the tests that follow.
  await page.emulateMedia({ reducedMotion: null })
})

test('only work that would be lost is asked about', async () => {
  const editor = page.locator('#slide-editor')
  // Nothing was changed yet, so the editor closes at once.
  await page.locator('#slide-editor-cancel').click()
  await expect.poll(() => editor.isHidden()).toBe(true)

  await page.evaluate(() => part.edit([{ title: '一' }]))
  await page.locator('#slide-deck-title').fill('主日')
  await page.locator('#slide-editor-cancel').click()
  // The focus starts on the harmless answer: Enter keeps the work. It then returns to the button
  // that asked, so another Enter brings the question back.
  await expect.poll(focused).toBe('slide-keep-editing')
  await page.keyboard.press('Enter')
  await expect.poll(focused).toBe('slide-editor-cancel')
  await expect.poll(() => page.locator('#slide-discard-notice').isHidden()).toBe(true)
  await page.keyboard.press('Enter')
  await page.locator('#slide-discard-editing').click()
  await expect.poll(() => editor.isHidden()).toBe(true)
})
