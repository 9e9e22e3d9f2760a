// A page's title and body, written and formatted in their fields and on the canvas.
import { expect, test } from 'vitest'
import type { Slide } from '../slides/types.ts'
import { canvas } from '../testing/editor-canvas.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { shareEditor } from '../testing/shared-editor.ts'

/**
 * Declared for the type checker only: the object lives in the browser, so it can be used just
 * inside functions handed to evaluate.
 */
declare const part: EditorParts

shareEditor()

/**
 * Comes out of the browser as a serialised copy, so a result held by a test doesn't follow later
 * edits.
 */
const slide = (): Promise<Slide> => canvas.page.evaluate(() => part.copyRecord(part.session.slide()!))
const status = () => canvas.page.locator('#slide-inspector-text-status').textContent()
const body = () => canvas.page.getByRole('textbox', { name: '正文', exact: true })
const rich = (action: string) => canvas.page.locator(`[data-rich="${action}"]`)

/** Opens the page with the caret in the field for its body. */
async function openBody(page: Partial<Slide>): Promise<void> {
  await canvas.show([], page)
  // The field lies in a details element, and a click needs it to be visible.
  await canvas.page.locator('.slide-page-text-fallback').evaluate(section => section.setAttribute('open', ''))
  await body().click()
}

/**
 * Selects by key presses in whatever has the focus, with the end left out: 1 and 3 give one step
 * right and two extending steps, which covers the second and third letters. Equal numbers only
 * place the caret.
 */
async function select(start: number, end: number): Promise<void> {
  await canvas.page.keyboard.press('Control+Home')
  for (let at = 0; at < start; at += 1) await canvas.page.keyboard.press('ArrowRight')
  for (let at = start; at < end; at += 1) await canvas.page.keyboard.press('Shift+ArrowRight')
}

/** On the canvas, at the place where the text was drawn. */
async function editOnCanvas(field: 'title' | 'body'): Promise<void> {
  // The canvas keeps the places of the drawn texts on its element. The name of the field goes in
  // as an argument, since a function run in the browser can't see variables of the test.
  const region = await canvas.page.evaluate(field => {
    const preview = document.querySelector('#slide-editor-preview') as import('./types.ts').EditorCanvas
    return preview.editableRegions!.find(region => region.field === field)!
  }, field)
  await canvas.click(region.x + 40, region.y + region.height / 2, { clickCount: 2 })
  // Keys pressed before the editor has the focus would go elsewhere, so the callers may type only
  // after this.
  await expect.poll(canvas.focused).toBe('slide-canvas-text-editor')
}

test('line ends of the body are kept where they are typed, also at its very end', async () => {
  const { page } = canvas
  await openBody({ body: '' })
  await page.keyboard.type('abc')
  await page.keyboard.press('Enter')
  await page.keyboard.type('x')
  expect((await slide()).body).toBe('abc\nx')
  // With Shift or without, Enter adds one line end. Two of them at the very end must both be
  // stored, though nothing follows them.
  await page.keyboard.press('Shift+Enter')
  await page.keyboard.press('Enter')
  expect((await slide()).body).toBe('abc\nx\n\n')
  // Takes away one of the two line ends, so the next letter lands on the line directly below the
  // x.
  await page.keyboard.press('Backspace')
  await page.keyboard.type('y')
  expect((await slide()).body).toBe('abc\nx\ny')
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Delete')
  // An emptied body keeps an empty list of runs, with no line end left over from the browser.
  expect(await slide()).toMatchObject({ body: '', bodyRuns: [] })
})

test('another field of the same kind leaves that of the page alone', async () => {
  const { page } = canvas
  // The handle keeps the second field itself in the browser. It is filled before the page's body
  // is loaded, so state shared between the two would show in the comparison below.
  const other = await page.evaluateHandle(() => {
    const field = document.createElement('div')
    const toolbar = document.querySelector('#slide-rich-inline')!.cloneNode(true) as HTMLElement
    part.setupRichBody(field, toolbar, document.createElement('p'), () => {}).load([{ text: '恩典' }])
    return field
  })
  await openBody({ body: '人若渴了' })
  expect([await body().textContent(), await other.textContent()]).toEqual(['人若渴了', '恩典'])
})

test('letters of the body get a look of their own, switched on for all and then off', async () => {
  const { page } = canvas
  await openBody({ body: '人若渴了', bodyRuns: [{ text: '人若', bold: true, highlight: '#ffee00' }, { text: '渴了' }] })
  // There is only a caret so far: the button changes no run and asks for a selection.
  await rich('italic').click()
  expect(await status()).toBe('请先选中正文中的文字，再设置格式。')
  const runs = async () => (await slide()).bodyRuns

  // Covers the last letter of the first run and the first letter of the second, so both runs have
  // to be split.
  await select(1, 3)
  await rich('bold').click()
  await expect.poll(() => rich('bold').getAttribute('aria-pressed')).toBe('true')
  // One of the two letters was bold already. A mixed selection becomes bold as a whole, each
  // letter keeps its own highlight, and the equal neighbours at the front stay separate runs.
  expect(await runs()).toEqual([
    { text: '人', bold: true, highlight: '#ffee00' },
    { text: '若', bold: true, highlight: '#ffee00' },
    { text: '渴', bold: true },
    { text: '了' },
  ])
  // Now both are bold, so the same command turns it off. It stores false instead of dropping the
  // property, which lets letters differ from a bold body.
  await page.keyboard.press('Control+B')
  expect((await runs())!.slice(1, 3).map(({ bold }) => bold)).toEqual([false, false])

  // The field for the colour has the focus by then.
  await page.locator('#slide-bodyStyle-color').evaluate(field => {
    // Two input events in a row, as a colour picker sends them while the user is still choosing.
    for (const value of ['#112233', '#445566']) {
      Object.assign(field, { value })
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }
  })
  expect((await runs())!.map(({ color }) => color)).toEqual([undefined, '#445566', '#445566', undefined])
  await rich('clear').click()
  // Clearing sets the three switches to false and removes the colour, but leaves the highlight.
  expect((await runs())![1]).toEqual({
    text: '若',
    bold: false,
    italic: false,
    underline: false,
    highlight: '#ffee00',
  })

  // Looking for a colour was one step.
  for (let step = 0; step < 4; step += 1) await rich('undo').click()
  // The four steps are bold, bold off, both colours together and the clearing. The click on italic
  // without a selection added none, so the button is disabled now.
  await expect.poll(() => rich('undo').isDisabled()).toBe(true)
  expect(await runs()).toEqual([{ text: '人若', bold: true, highlight: '#ffee00' }, { text: '渴了' }])
})

test('what an input method writes is one step, and what it takes back leaves nothing', async () => {
  const { page } = canvas
  // Ordinary key presses don't compose text; the protocol of Chromium can act as an input method.
  const keyboard = await page.context().newCDPSession(page)
  async function compose(...texts: string[]): Promise<void> {
    for (const text of texts) {
      // Each call replaces the unfinished text of the one before, and an empty text withdraws it.
      await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    }
  }
  await openBody({ body: '' })
  await compose('n', '')
  // The hint shows only where there is nothing.
  expect(await body().evaluate(field => field.childNodes.length)).toBe(0)

  await openBody({ body: '渴' })
  await page.keyboard.press('Control+End')
  await compose('n', 'ni', 'ni h', 'ni hao')
  // Commits the composition: the two characters take the place of the letters typed so far.
  await keyboard.send('Input.insertText', { text: '你好' })
  expect((await slide()).body).toBe('渴你好')
  await rich('undo').click()
  expect((await slide()).body).toBe('渴')
  // A single undo removed the whole word, and none of the unfinished spellings is left as a step.
  expect(await rich('undo').isDisabled()).toBe(true)
})

test('only plain text is pasted, and only into what has the focus', async () => {
  const { page } = canvas
  await openBody({ body: '渴' })
  // An event made by a script inserts nothing by itself, so what appears was written by the
  // editor's own handler. The target is always the body's field, wherever the focus is.
  const paste = () =>
    page.evaluate(() => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text/html', '<b>人</b>')
      // Four kinds of line end, each of which becomes one \n. The last stands at the end, so the
      // old text moves to a line of its own: five lines in all.
      clipboardData.setData('text/plain', '人\r\n若\v渴\u2028了\r')
      const target = document.querySelector('#slide-body')!
      target.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    })
  await select(0, 0)
  await paste()
  expect((await slide()).body).toBe('人\n若\n渴\n了\n渴')
  // With everything selected, an accepted paste would replace the body. The unchanged text
  // therefore shows that this one was ignored.
  await page.keyboard.press('Control+A')
  await page.locator('#slide-editor-preview').focus()
  await paste()
  expect((await slide()).body).toBe('人\n若\n渴\n了\n渴')
})

test('on the canvas a colour goes to the selected letters, a size to the whole title', async () => {
  const { page } = canvas
  await canvas.show([], { title: '三种干渴', titleRuns: [{ text: '三种干渴', color: '#ff0000' }] })
  await editOnCanvas('title')
  // From 2 up to 4 are the last two of the four letters.
  await page.evaluate(() =>
    document.querySelector<HTMLTextAreaElement>('.slide-canvas-text-editor')!.setSelectionRange(2, 4),
  )
  // The editor learns of the new selection through an event, so the colour may be set only once
  // the hint has changed.
  await expect.poll(() => page.locator('#slide-format-scope').textContent()).toBe('字体和颜色应用到选中文字。')
  const set = (property: string, value: string) =>
    page.locator(`#slide-titleStyle-${property}`).evaluate((field, value) => {
      Object.assign(field, { value })
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }, value)
  await set('color', '#00ff00')
  expect(await status()).toBe('已仅修改选中文字的颜色。')
  // The first three lie outside the 16 to 160 allowed for page texts. Size isn't a property of
  // letters, so 72 goes to the style of the title although two letters are selected.
  for (const size of ['1', '15', '161', '72']) await set('size', size)
  expect(await slide()).toMatchObject({
    titleRuns: [
      { text: '三种', color: '#ff0000' },
      { text: '干渴', color: '#00ff00' },
    ],
    titleStyle: { size: 72 },
  })

  const tools = page.locator('.slide-floating-tools')
  await tools.getByRole('button', { name: '加粗' }).click()
  // The switch is stored as false in the run, beside the colour set before, and overrides the
  // weight of the title for these letters alone.
  expect((await slide()).titleRuns![1]).toEqual({ text: '干渴', color: '#00ff00', bold: false })

  // A colour for all takes that of the letters away.
  await canvas.click(1500, 850)
  // Makes the title as a whole the target, with no letters selected.
  await page.evaluate(() => part.setFormatTarget('titleStyle'))
  await set('color', '#0000ff')
  expect(await slide()).toMatchObject({
    titleStyle: { color: '#0000ff' },
    titleRuns: [{ text: '三种' }, { text: '干渴' }],
  })
  await page.locator('[data-command="format"]').click()
  await page.locator('#slide-format-reset').click()
  const reset = await slide()
  // Resetting removes runs and style altogether instead of emptying them, and the words stay.
  expect([reset.title, reset.titleRuns, reset.titleStyle]).toEqual(['三种干渴', undefined, undefined])
})

test('a title written on two lines of the canvas keeps its words apart, and Escape leaves it as it was', async () => {
  const { page } = canvas
  await canvas.show([], { title: '活水', body: '渴' })
  await editOnCanvas('title')
  await page.keyboard.press('Control+A')
  await page.keyboard.type('living')
  // The editor on the canvas accepts a second line, but a title is stored on one: the line end
  // becomes a space.
  await page.keyboard.press('Enter')
  await page.keyboard.type('water')
  // Ends the writing and gives the focus back to the canvas, unlike Enter alone.
  await page.keyboard.press('Control+Enter')
  expect(await canvas.focused()).toBe('slide-editor-preview')
  expect((await slide()).title).toBe('living water')

  await editOnCanvas('body')
  await page.keyboard.type('……')
  await page.keyboard.press('Escape')
  expect((await slide()).body).toBe('渴')
  expect(await page.locator('.slide-canvas-text-editor').count()).toBe(0)
  // The key may have been a slip.
  expect(await canvas.status()).toBe('已取消刚才输入的文字，按 Ctrl / ⌘ + Z 可以找回。')
  // The first undo brings back what Escape dropped, the second takes back the typing itself.
  await page.keyboard.press('Control+z')
  expect((await slide()).body).toMatch(/……/)
  await page.keyboard.press('Control+z')
  expect((await slide()).body).toBe('渴')
})

test('the menu of a title makes a text box of it, and deletes it', async () => {
  const { page } = canvas
  await canvas.show([], { title: '活水' })
  const choose = async (entry: string) => {
    await page.evaluate(() => {
      const preview = document.querySelector('#slide-editor-preview') as import('./types.ts').EditorCanvas
      // The page has a title and no body, so the first region is that of the title.
      const [region] = preview.editableRegions!
      part.openBaseMenu(region!, { clientX: 500, clientY: 300 }, () => {})
    })
    await page.getByRole('menuitem', { name: entry, exact: true }).click()
  }
  await choose('复制为文本框')
  // The text box is a copy: the title is still there for the next entry to delete.
  expect((await canvas.objects())[0]).toMatchObject({ kind: 'text', name: '标题副本', text: '活水' })
  await choose('删除标题')
  expect((await slide()).title).toBe('')
  await page.locator('#slide-edit-undo').click()
  await expect.poll(async () => (await slide()).title).toBe('活水')
})

test('sixteen colours of the document are offered, those of the page first', async () => {
  const colors = await canvas.page.evaluate(() => {
    // Gives #000000 to #000013 for the twenty runs, all of them different.
    const number = (value: number) => `#0000${value.toString(16).padStart(2, '0')}`
    part.edit([
      {
        title: '一',
        titleStyle: { color: '#ABCDEF' },
        overlays: [{ fill: 'none', stroke: '#abcdef', x: 0, y: 0, width: 9, height: 9 }],
      },
      { title: '二', titleRuns: Array.from({ length: 20 }, (_, index) => ({ text: '二', color: number(index) })) },
    ])
    // The order depends on the current page, so the list is read once from each of the two.
    part.session.index = 1
    const second = part.usedSlideTextColors()
    part.session.index = 0
    return [part.usedSlideTextColors(), second]
  })
  expect(colors[0]).toHaveLength(16)
  // The page's own colour counts once, whatever its case, and a fill of none isn't a colour. The
  // other page then supplies fifteen of its twenty.
  expect(colors[0]!.slice(0, 2)).toEqual(['#abcdef', '#000000'])
  // Twenty colours of its own fill the sixteen places before the other page gets a turn.
  expect(colors[1]).not.toContain('#abcdef')
})
