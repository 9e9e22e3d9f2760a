// Objects on the canvas as the operator works with them: pointer, keys, menu and clipboard.
import { beforeAll, expect, test } from 'vitest'
import { newSlideTable } from '../../slides/slide-data-objects.ts'
import type { SlideObject } from '../../slides/types.ts'
import { canvas } from '../../testing/editor-canvas.ts'
import type { EditorParts } from '../../testing/editor-page.ts'
import { shareEditor } from '../../testing/shared-editor.ts'

/**
 * A global of the browser page, not of the test process. It can be used only inside functions
 * handed to evaluate, which run in the page and can't see the variables around them; what they
 * need goes in as an argument.
 */
declare const part: EditorParts

shareEditor()
beforeAll(async () => {
  // The tests read and write navigator.clipboard from the page, which the browser refuses or asks
  // about unless this is granted.
  await canvas.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
})

/**
 * Covers x 200 to 600 and y 200 to 400, so a press at (300, 300) hits it away from its edges and
 * corners. With x at 900 it covers 900 to 1300 and no longer overlaps the default one. Fields
 * given last win over the defaults.
 */
const shape = (id: string, fields: Partial<SlideObject> = {}): SlideObject => ({
  id,
  kind: 'shape',
  shape: 'rectangle',
  fill: '#335577',
  x: 200,
  y: 200,
  width: 400,
  height: 200,
  ...fields,
})
/**
 * The list runs from the back of the page to the front, so its order shows the layers as well.
 * Tests pick x from a box by its index 1.
 */
const boxes = async () => (await canvas.objects()).map(({ id, x, y, width, height }) => [id, x, y, width, height])
const ids = async () => (await canvas.objects()).map(({ id }) => id)
/**
 * Goes straight to the history, without a key or button, so it also works while the mouse button
 * is held down.
 */
const undo = () => canvas.page.evaluate(() => part.session.travelHistory(-1))
const menu = () => canvas.page.getByRole('menu')
const entry = (name: string) => menu().getByRole('menuitem', { name, exact: true })

test('a drag moves by whole units and is one step', async () => {
  await canvas.show([shape('one'), shape('two', { x: 900 })])
  // Two units are too short for a drag: the press selects the object but must leave its position
  // and the history alone.
  await canvas.drag([
    [300, 300],
    [302, 300],
  ])
  expect(await canvas.selected()).toBe('one')
  expect(await boxes(), 'a click that trembles').toEqual([
    ['one', 200, 200, 400, 200],
    ['two', 900, 200, 400, 200],
  ])

  // The path wanders, but only its ends count: from 300 to 100 is -200 on both axes, which takes
  // the corner from (200, 200) to about (0, 0).
  await canvas.drag([
    [300, 300],
    [350, 300],
    [400, 360],
    [100, 100],
  ])
  const [, x, y] = (await boxes())[0]!
  expect([x, y].every(Number.isInteger)).toBe(true)
  // A precision of -1 accepts a difference below 5, room for the conversion between screen pixels
  // and page units. That the values are whole is checked exactly, one line earlier.
  expect(x).toBeCloseTo(0, -1)
  expect(y).toBeCloseTo(0, -1)
  expect(await canvas.page.locator('#slide-object-x').inputValue(), 'in the inspector').toBe(String(x))
  await expect.poll(() => canvas.page.locator('#slide-edit-undo').isEnabled()).toBe(true)
  // One step back undoes the whole path. That nothing is left to undo then shows that the
  // trembling click added no step either.
  await undo()
  expect((await boxes())[0]).toEqual(['one', 200, 200, 400, 200])
  expect(await canvas.page.locator('#slide-edit-undo').isEnabled()).toBe(false)
})

test('a value that counts when its field is left goes to the object for which it was typed', async () => {
  await canvas.show([shape('one'), shape('two', { x: 900 })])
  await canvas.click(300, 300)
  await canvas.page.evaluate(() => {
    const field = document.createElement('input')
    // The browser sends change when a field with typed text loses the focus, here through the
    // press on the other object.
    field.addEventListener('change', () => {
      // Asks for the selection at the moment of the event. If the press selected 'two' before the
      // field was left, the value would land there, so the order of the two is what is tested.
      part.selectedObject()!.name = field.value
      field.remove()
    })
    document.querySelector('#slide-editor')!.append(field)
    field.focus()
  })
  await canvas.page.keyboard.type('48')
  await canvas.click(1000, 300)
  expect(await canvas.selected()).toBe('two')
  expect((await canvas.objects()).map(({ name }) => name)).toEqual(['48', undefined])
})

test('undo in the middle of a drag is not written over', async () => {
  await canvas.show([shape('one')])
  // The last argument leaves the mouse button down, so that the step back falls into an open drag.
  await canvas.drag(
    [
      [300, 300],
      [500, 500],
    ],
    false,
  )
  await undo()
  // The pointer is still pressed and moves on. A drag that kept its starting point would now write
  // a new position over the one that undo brought back.
  await canvas.page.mouse.move(700, 500)
  await canvas.page.mouse.up()
  expect(await boxes()).toEqual([['one', 200, 200, 400, 200]])
})

test('a corner resizes, Shift keeps the proportions, Escape takes it back', async () => {
  await canvas.show([shape('one')])
  await canvas.click(300, 300)
  await canvas.page.keyboard.down('Shift')
  // Takes the lower right corner, (600, 400), to (700, 410). Freely that would be 500 by 210; with
  // Shift the height follows the width to 250, which keeps the ratio of 400 to 200.
  await canvas.drag([
    [600, 400],
    [650, 405],
    [700, 410],
  ])
  await canvas.page.keyboard.up('Shift')
  const [resized] = await canvas.objects()
  expect(resized).toMatchObject({ x: 200, y: 200 })
  expect(resized!.width).toBeCloseTo(500, -1)
  expect(resized!.width / resized!.height).toBeCloseTo(2)
  // The canvas must have the focus again after the drag, or the Escape further down would not be
  // heard.
  await expect.poll(canvas.focused).toBe('slide-editor-preview')

  // Now the upper left corner is held, so x changes along with the size: the left edge goes to
  // about 300. The button stays down for the Escape.
  await canvas.drag(
    [
      [200, 200],
      [300, 350],
    ],
    false,
  )
  expect((await canvas.objects())[0]!.x).toBeGreaterThan(250)
  await canvas.page.keyboard.press('Escape')
  // Letting go after Escape must not finish the resize that was just taken back.
  await canvas.page.mouse.up()
  expect((await canvas.objects())[0]).toEqual(resized)
})

test('the keys arrange the selected object, and leave a locked one alone', async () => {
  await canvas.show([shape('one'), shape('two', { x: 900 }), shape('three', { y: 600 })])
  await canvas.click(300, 300)
  const { keyboard } = canvas.page
  // An arrow moves by 1 and with Shift by 10, so (200, 200) becomes (201, 190). The bracket lifts
  // the object by one layer, over 'two' but not over 'three'.
  for (const key of ['ArrowRight', 'Shift+ArrowUp', 'Control+]']) await keyboard.press(key)
  expect(await boxes()).toEqual([
    ['two', 900, 200, 400, 200],
    ['one', 201, 190, 400, 200],
    ['three', 200, 600, 400, 200],
  ])
  // Here the browser reports another character.
  await keyboard.press('Control+Shift+BracketRight')
  expect(await ids()).toEqual(['two', 'three', 'one'])
  await keyboard.press('Control+d')
  const copy = await canvas.selected()
  // The copy lies on top and is 24 units off on both axes: 201 + 24 = 225 and 190 + 24 = 214. It
  // is selected, so the Delete that follows removes the copy and not its source.
  expect((await boxes()).at(-1)).toEqual([copy, 225, 214, 400, 200])
  await keyboard.press('Delete')
  expect(await ids()).toEqual(['two', 'three', 'one'])
  expect(await canvas.selected()).toBeUndefined()

  // A locked object withstands the pointer as well as the keys, and Shift+F10 opens no menu for
  // it.
  await canvas.show([shape('locked', { locked: true })])
  await canvas.drag([
    [300, 300],
    [500, 500],
  ])
  for (const key of ['ArrowRight', 'Control+d', 'Delete', 'Shift+F10']) await keyboard.press(key)
  expect(await boxes()).toEqual([['locked', 200, 200, 400, 200]])
  expect(await menu().isVisible()).toBe(false)
})

test('cells are chosen by clicks and arrows and emptied together', async () => {
  // Three columns in 600 units and three rows in 300 make cells of 200 by 100. A press at (450,
  // 250) is therefore in row 0, column 1.
  const table = { ...newSlideTable('日程', 3, 3), id: 'table', x: 200, y: 200, width: 600, height: 300 }
  // Joins rows 1 and 2 of the middle column, right below the cell that is clicked later.
  table.tableData.merges = [{ row: 1, column: 1, rowSpan: 2, columnSpan: 1 }]
  for (const cell of table.tableData.cells.flat()) cell.text = 'x'
  await canvas.show([table])
  const range = () => canvas.page.evaluate(() => part.readTable().range)
  const { keyboard } = canvas.page

  await canvas.click(250, 250)
  expect(await range(), 'the first click selects the table').toBeUndefined()
  // Only a click on a table that is already selected chooses a cell.
  await canvas.click(450, 250)
  expect(await range()).toEqual({ row: 0, column: 1, rowSpan: 1, columnSpan: 1 })
  // One step down would reach row 1 and cut the merged cell in two, so the range grows to its end:
  // rows 0 to 2, a rowSpan of 3.
  await keyboard.press('Shift+ArrowDown')
  expect(await range(), 'no merge is cut').toEqual({ row: 0, column: 1, rowSpan: 3, columnSpan: 1 })
  // With cells chosen, Delete empties them and keeps the table. Once Escape has given up the
  // cells, the same key removes the table itself.
  await keyboard.press('Delete')
  // The dash stands for an empty text, whether it is '' or absent.
  const texts = async () => (await canvas.objects())[0]!.tableData!.cells.map(row => row.map(({ text }) => text || '-'))
  expect(await texts()).toEqual(Array(3).fill(['x', '-', 'x']))

  await keyboard.press('Escape')
  expect(await range()).toBeUndefined()
  await keyboard.press('ArrowRight')
  expect((await boxes())[0]![1], 'without chosen cells the table moves').toBe(201)
  await keyboard.press('Delete')
  expect(await ids()).toEqual([])
})

test('the menu reaches what others cover, and does nothing for an object that is no longer selected', async () => {
  await canvas.show([shape('back'), shape('middle'), shape('front')])
  // All three lie on the same spot. The first round starts from 'front' and goes down to 'middle'.
  // In the second the right click must keep 'middle' selected, or the entry would lead to 'middle'
  // again and never reach 'back'.
  for (const expected of ['middle', 'back']) {
    await canvas.click(300, 300, { button: 'right' })
    await entry('选择下层对象').click()
    expect(await canvas.selected()).toBe(expected)
    expect(await canvas.focused()).toBe('slide-editor-preview')
  }
  await canvas.click(300, 300, { button: 'right' })
  expect(await canvas.selected(), 'the selected one among them stays').toBe('back')
  // Nothing lies below 'back', so the entry is left out, while sending it to the back is shown but
  // disabled.
  expect(await entry('选择下层对象').count()).toBe(0)
  expect(await entry('置于底层').isDisabled()).toBe(true)
  // Done in one evaluate, so that the button is still at hand when the selection changes. The
  // entry was made for 'back'; pressed after 'front' was selected it must change neither of them.
  await canvas.page.evaluate(() => {
    const entry = [...document.querySelectorAll<HTMLElement>('.slide-layer-menu button')].at(-1)!
    // Selecting closes the menu, so an entry that was held on to is pressed.
    part.selectObject('front')
    entry.click()
  })
  expect(await ids()).toEqual(['back', 'middle', 'front'])

  // An empty spot near the lower right end of the page, which has a menu of its own.
  await canvas.click(1500, 850, { button: 'right' })
  expect(await menu().getAttribute('aria-label')).toBe('画布')
  await canvas.page.keyboard.press('Escape')
  expect(await menu().isVisible()).toBe(false)
  expect(await canvas.focused()).toBe('slide-editor-preview')

  await canvas.click(1500, 850, { button: 'right' })
  const window = canvas.page.viewportSize()!
  // A change of 20 pixels in height is enough to close the menu. The old size is set again at the
  // end because the tests share one editor.
  await canvas.page.setViewportSize({ ...window, height: window.height - 20 })
  await menu().waitFor({ state: 'hidden' })
  expect(await canvas.focused(), 'where the keys are heard').toBe('slide-editor-preview')
  await canvas.page.setViewportSize(window)
})

test('the menu of a layer outlives what its selection scrolls, and closes when its layer is scrolled away', async () => {
  const { page } = canvas
  const tooSmall = { text: '恩典', width: 20, height: 20 }
  // Every seventh object, from index 0, gets a text and a box of 20 by 20. The thirty entries make
  // the layer list long enough to scroll.
  await canvas.show(Array.from({ length: 30 }, (_, index) => shape(String(index), index % 7 ? {} : tooSmall)))
  const inspector = page.locator('#slide-inspector')
  await inspector.evaluate(element => element.scrollTo(0, 60))
  // The first callback runs before the next frame is painted, the second one frame later. By then
  // layout and scroll events of the last action have happened.
  const frames = () =>
    page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))))
  await frames()
  const scrolled = await inspector.evaluate(element => element.scrollTop)
  // The right click also selects the layer. The inspector then shows other fields and its scroll
  // position drops, which must not count as scrolling the menu's layer away.
  await page.locator('.slide-layer-list button').nth(5).click({ button: 'right' })
  await frames()
  // Makes sure that the inspector really scrolled; otherwise the open menu would prove nothing.
  expect(await inspector.evaluate(element => element.scrollTop), 'the fields of a shape are fewer').toBeLessThan(
    scrolled,
  )
  expect(await menu().isVisible()).toBe(true)
  // This time the list that holds the layer is scrolled, and the menu would point at the wrong
  // place.
  await page.locator('.slide-layer-list').evaluate(list => list.scrollBy(0, 40))
  await menu().waitFor({ state: 'hidden' })
})

test('on an imported page a new object lies below those added before, a pasted one above them', async () => {
  // Such a page has two lists: elements, and overlays above them. 'added' starts in the overlays.
  await canvas.show([shape('added')], { sourceMode: 'elements', elements: [shape('imported')] })
  const order = await canvas.page.evaluate(() => {
    const slide = part.session.slide()!
    part.addObject({ kind: 'text', name: 'new', x: 0, y: 0, width: 100, height: 100 })
    // A snapshot from before the paste, since the paste changes the lists of the same slide.
    const { elements, overlays } = structuredClone(slide)
    part.copyToClipboard()
    // To lie above 'added', the pasted object needs one common list: the overlays move into the
    // elements and are left empty. The second 'new' is the pasted copy, which keeps its name.
    part.pasteObject()
    return [elements, overlays, slide.elements, slide.overlays].map(list => list!.map(({ id, name }) => name ?? id))
  })
  expect(order).toEqual([['imported', 'new'], ['added'], ['imported', 'new', 'added', 'new'], []])
})

test('a copied object is pasted until something else is copied, and only where the focus is', async () => {
  const { page } = canvas
  await canvas.show([shape('one', { locked: true, text: '活水' })], { body: '一段正文' })
  await canvas.click(300, 300)
  await page.keyboard.press('Control+c')
  // Waits for the message before the clipboard is read, as the copying may still be going on when
  // the key press returns.
  await expect.poll(canvas.status).toBe('已复制对象，可切换页面或文档后粘贴。')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('活水')

  // The browser sends a paste to the selected words.
  await page.evaluate(() => {
    // Marks words in the body field while the focus is on the canvas. The paste must bring the
    // object and leave the marked words as they are.
    const body = document.querySelector<HTMLElement>('#slide-body')!
    body.textContent = '一段正文'
    document.getSelection()!.selectAllChildren(body)
    document.querySelector<HTMLElement>('#slide-editor-preview')!.focus()
  })
  await page.keyboard.press('Control+v')
  await expect.poll(async () => (await boxes()).length).toBe(2)
  // The copy is 24 units off its source and unlocked, although the source is locked.
  expect((await canvas.objects())[1]).toMatchObject({ x: 224, y: 224, locked: false, text: '活水' })
  expect(await page.locator('#slide-body').textContent()).toBe('一段正文')

  // Stands for a copy made in another program. From here on the key no longer pastes the object,
  // but the menu does: 2 objects, none from the key, one from the menu, makes 3.
  await page.evaluate(() => navigator.clipboard.writeText('别处的文字'))
  await page.keyboard.press('Control+v')
  await canvas.click(1500, 850, { button: 'right' })
  await entry('粘贴对象').click()
  expect(await boxes(), 'only the menu still pastes it').toHaveLength(3)
  expect(await page.locator('#slide-body').textContent()).toBe('一段正文')
})

test('a second finger leaves the choice and the drag of the first one alone', async () => {
  await canvas.show([shape('one')])
  await canvas.click(300, 300)
  // Sent by hand because the mouse of the test is always the primary pointer. Apart from isPrimary
  // and the pointer id it looks like an ordinary press away from the object, which must not touch
  // the selection.
  await canvas.page.locator('#slide-editor-preview').dispatchEvent('pointerdown', {
    pointerId: 9,
    pointerType: 'touch',
    isPrimary: false,
    button: 0,
    clientX: 0,
    clientY: 0,
  })
  expect(await canvas.selected()).toBe('one')
})

test('a key and a paste are meant for the canvas after a press on a button, and an object never becomes text', async () => {
  const { page } = canvas
  const { keyboard } = page
  await canvas.show([shape('one', { name: '矩形' })])
  await page.evaluate(() => {
    // Puts a second page into the model directly, to have somewhere to paste. The page must be
    // drawn anew for the buttons to know of it.
    part.session.model!.slides.push({ ...part.newSlide(), title: '第二页' })
    part.renderPage()
  })
  await canvas.click(300, 300)
  await keyboard.press('Control+c')
  await page.locator('#slide-next-page').click()
  // The focus is on the button that was just pressed, not on the canvas, and yet the paste counts
  // for the page.
  await keyboard.press('Control+v')
  await expect.poll(async () => (await boxes()).length).toBe(1)
  await page.locator('#slide-inspector-toggle').click()
  await keyboard.press('ArrowLeft')
  // Pasted at (224, 224), then moved left by 1 although the toggle was pressed in between.
  expect((await canvas.objects())[0]).toMatchObject({ x: 223, y: 224 })
  await page.locator('#slide-inspector-toggle').click()
  await keyboard.press('Delete')
  expect(await ids()).toEqual([])

  const name = page.locator('#slide-deck-title')
  // In a text field the keys belong to the field. The copied object has a name but no text:
  // neither may its name appear as words nor the object on the page.
  await name.fill('')
  await keyboard.press('Control+v')
  await keyboard.press('Delete')
  expect(await name.inputValue()).toBe('')
  expect(await ids()).toEqual([])
})

test('in the panels beside the canvas no key deletes or moves the selected object, and a paste still brings it', async () => {
  const { page } = canvas
  await canvas.show([shape('one')])
  await canvas.click(300, 300)
  await page.keyboard.press('Control+c')
  const before = await boxes()
  // Tries the keys that would delete or move a selected object if the canvas took them.
  async function expectNothingFrom(place: string): Promise<void> {
    for (const key of ['Delete', 'Backspace', 'ArrowLeft', 'ArrowUp']) await page.keyboard.press(key)
    expect(await boxes(), place).toEqual(before)
  }
  for (const control of ['.slide-layer-list button', '#slide-inspector summary', '.slide-group-toggle']) {
    // Some of the matching controls are hidden and can't take the focus, so the first visible one
    // is used.
    await page.locator(control).locator('visible=true').first().focus()
    await expectNothingFrom(control)
  }
  // Headings take no focus themselves. A press on one must still count as being in the panel.
  for (const gap of ['.slide-inspector-layers h4', '#slide-pages-title']) {
    await page.locator(gap).click()
    await expectNothingFrom(gap)
  }
  // Pasting is the exception: it brings the object even from a control in the panel.
  await page.locator('#slide-inspector summary').locator('visible=true').first().press('Control+v')
  await expect.poll(async () => (await boxes()).length).toBe(2)
})

test('marked words are copied as words until another control is pressed', async () => {
  const { page } = canvas
  await canvas.show([shape('one', { text: '活水' })])
  await canvas.click(300, 300)
  const hint = page.locator('.slide-canvas-hint')
  await hint.dblclick()
  const words = await page.evaluate(() => String(getSelection()))
  // Without marked words the comparison that follows would say nothing.
  expect(words).not.toBe('')
  const copied = async () => {
    await page.keyboard.press('Control+c')
    return page.evaluate(() => navigator.clipboard.readText())
  }
  expect(await copied()).toBe(words)
  // The press on a layer ends the precedence of the marked words, so the same key now copies the
  // text of the selected object.
  await page.locator('.slide-layer-list button').first().click()
  expect(await copied()).toBe('活水')
})

test('into a text that is written comes what a copied object says, else the object itself', async () => {
  const { page } = canvas
  const box = { id: 'box', kind: 'text' as const, text: '愿', x: 900, y: 200, width: 600, height: 300 }
  await canvas.show([shape('one', { text: '活水' }), shape('two', { y: 600 }), box])
  // The height picks the object: 300 hits 'one', 700 hits 'two'. The first has words, which go
  // into the box, and the count stays 3. The second has none, so it is pasted itself, the count
  // becomes 4 and the box keeps the text of the first round.
  for (const [y, text, count] of [
    [300, '愿活水', 3],
    [700, '愿活水', 4],
  ] as const) {
    await canvas.click(300, y)
    await page.keyboard.press('Control+c')
    await page.evaluate(() => {
      part.selectObject('box')
      part.editText()
    })
    // Opening the text selects all of it. Without this key the paste would replace '愿' instead of
    // following it.
    await page.keyboard.press('End')
    // The text stays open while a tool has the focus.
    await page.locator('#slide-format-fields [role="radio"]').locator('visible=true').first().focus()
    await page.keyboard.press('Control+v')
    await expect.poll(async () => (await boxes()).length).toBe(count)
    await expect.poll(async () => (await canvas.objects()).find(({ id }) => id === 'box')?.text).toBe(text)
  }
})
