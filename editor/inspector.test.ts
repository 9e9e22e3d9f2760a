// Command bar, inspector and floating tools, as the operator works with them.
import { expect, test } from 'vitest'
import { newSlideTable } from '../slides/slide-data-objects.ts'
import type { SlideObject } from '../slides/types.ts'
import { canvas } from '../testing/editor-canvas.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { shareEditor } from '../testing/shared-editor.ts'

/**
 * `part` lives in the page. It is used here just inside functions handed to `page.evaluate`, which
 * run in the browser; the declaration gives them types but no value, so reading it directly in a
 * test body would throw.
 */
declare const part: EditorParts

shareEditor()

/**
 * Page units, 1600 across. The text covers x 700–1100 and y 300–500, the shape x 200–600, the
 * chart x 1150–1550. So (900, 400), (300, 400) and (1300, 400) each hit one of them, and (1500,
 * 850) hits the bare page.
 */
const box = { x: 700, y: 300, width: 400, height: 200 }
const text: SlideObject = { id: 'text', kind: 'text', text: '人若渴了', ...box }
/**
 * `x` stands after the spread so that it wins over the one in `box`. The empty `text` counts too:
 * `hasFormattedText` trims it and finds nothing, so this shape brings up no text bar.
 */
const shape: SlideObject = { id: 'shape', kind: 'shape', shape: 'rect', fill: '#335577', text: '', ...box, x: 200 }
const chart: SlideObject = { id: 'chart', kind: 'chart', chartData: [{ label: '一', value: 1 }], ...box, x: 1150 }

const command = (name: string) => canvas.page.locator(`[data-command="${name}"]`)
const toggle = () => canvas.page.locator('#slide-inspector-toggle')
const inspector = () => canvas.page.locator('#slide-inspector')
const title = () => canvas.page.locator('#slide-inspector-title').textContent()
/**
 * `findAnchor` reads the same attribute: at `notes` or `animation` the floating tools get no
 * anchor and hide.
 */
const mode = () => canvas.page.locator('#slide-editor').getAttribute('data-inspector')
const tools = () => canvas.page.locator('.slide-floating-tools')
const target = () => canvas.page.evaluate(() => part.session.formatTarget)
const focusedCommand = () => canvas.page.evaluate(() => (document.activeElement as HTMLElement).dataset.command)
const undo = () => canvas.page.locator('#slide-edit-undo').click()
const kinds = async () => (await canvas.objects()).map(({ kind }) => kind)

test('what is inserted is selected and one step, and a text stands open for typing', async () => {
  const { page } = canvas
  await canvas.show([])
  await command('text').click()
  // At once: letter by letter the clock may record a step between them.
  await page.keyboard.insertText('欢迎')
  await page.keyboard.press('Control+Enter')
  const [box] = await canvas.objects()
  expect(box).toMatchObject({ kind: 'text', text: '欢迎', x: 120, width: 700, style: { size: 48, color: '#fff' } })
  expect(await canvas.focused()).toBe('slide-editor-preview')
  // The first undo takes back the typing and leaves the box with its initial words, the second
  // takes the box itself. Were both one step, the page would be empty after the first.
  await undo()
  await expect.poll(async () => (await canvas.objects())[0]?.text).toBe('输入文字')
  await undo()
  await expect.poll(kinds).toEqual([])

  await command('shape').click()
  await page.getByRole('button', { name: '圆形', exact: true }).click()
  await page.focus('#slide-insert-menu-toggle')
  await page.keyboard.press('Enter')
  // In a wide window text, shape and image stand in the bar, so the menu begins with lyrics. Two
  // steps down lead past scripture to the table.
  await expect.poll(focusedCommand).toBe('lyrics')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  expect(await focusedCommand()).toBe('table')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '2 行 × 4 列' }).click()
  await expect.poll(kinds).toEqual(['shape', 'table'])
  expect(await canvas.focused()).toBe('slide-editor-preview')
  // The table goes and the circle stays: each insertion is a step of its own.
  await undo()
  await expect.poll(kinds).toEqual(['shape'])
})

test('new objects lie beside each other, and words stand in the middle of a shape in a colour that can be read', async () => {
  const { page } = canvas
  await canvas.show([], { theme: 'light' })
  for (const _ of [1, 2]) {
    await command('text').click()
    await page.keyboard.press('Control+Enter')
  }
  // The second box is moved by 24 both ways, so it does not cover the first, which still stands at
  // (120, 120).
  const places = (await canvas.objects()).map(({ x, y }) => [x, y])
  expect(places).toEqual([
    [120, 120],
    [144, 144],
  ])
  expect(await page.locator('.slide-layer-list button').first().textContent()).toContain('输入文字')

  for (const [fill, color] of [
    ['#102040', '#ffffff'],
    ['#dbe6fa', '#000000'],
    ['none', '#20253b'],
  ]) {
    await canvas.show([], { theme: 'light' })
    await command('shape').click()
    await page.getByRole('button', { name: '圆形', exact: true }).click()
    // The fill is written straight into the object after it was inserted and before Enter opens
    // it. The same insertion must therefore end in three different text colours, which shows that
    // the colour follows the fill found when writing begins.
    await page.evaluate(fill => Object.assign(part.session.slide()!.overlays![0]!, { fill }), fill)
    await page.keyboard.press('Enter')
    await page.keyboard.insertText('活水')
    expect((await canvas.objects())[0]).toMatchObject({ verticalAlign: 'middle', style: { align: 'center', color } })
  }
})

test('the tools for the body leave its title to be read where there is room below', async () => {
  await canvas.show([], { title: '人若渴了', body: '渴，是一份邀请' })
  // The regions come from the canvas itself, title first and body second, so the test does not
  // depend on fixed heights. `end` is the lower edge of the title; `body` is the middle of the
  // body, where the click lands.
  const title = await canvas.page.evaluate(() => {
    const preview = document.querySelector('#slide-editor-preview') as import('./types.ts').EditorCanvas
    const [title, body] = preview.editableRegions!
    return { end: title!.y + title!.height, body: body!.y + body!.height / 2 }
  })
  await canvas.click(800, title.body)
  const page = (await canvas.page.locator('#slide-editor-preview').boundingBox())!
  // Turns screen pixels into page units, to compare with the regions. On a canvas 800 pixels wide,
  // tools 100 pixels below its top stand at 100 × 1600 / 800 = 200.
  const top = async () => ((await tools().boundingBox())!.y - page.y) * (1600 / page.width)
  // A bar prefers the place above its anchor, but `coversPageText` finds the title there and sends
  // it below. The body does not count against it, being the selected field.
  await expect.poll(top).toBeGreaterThan(title.end)
})

test('a table size chosen after a change of page inserts nothing', async () => {
  const { page } = canvas
  await canvas.show([])
  await page.locator('#slide-insert-menu-toggle').click()
  await command('table').click()
  const size = page.getByRole('button', { name: '2 行 × 2 列' })
  await size.waitFor()
  // The page changes through the session and not by a click, which leaves the picker open with the
  // page it was opened for. The choice must then be dropped by the comparison in
  // `openTablePicker`.
  await page.evaluate(() => {
    const { model } = part.session
    model!.slides.push({ ...part.newSlide(), title: '二' })
    part.session.index = 1
  })
  await size.click()
  await expect.poll(() => page.locator('#slide-table-size-picker').isVisible()).toBe(false)
  // Both pages are searched: the table must land neither on the page the picker was opened for nor
  // on the one now in view.
  const overlays = await page.evaluate(() => part.session.model!.slides.flatMap(({ overlays }) => overlays ?? []))
  expect(overlays).toEqual([])
})

test('the inspector follows the selection, but stays where notes or the page are worked on', async () => {
  await canvas.show([text, shape, chart])
  await canvas.click(900, 400)
  expect([await mode(), await title(), await target()]).toEqual(['text', '文字框', 'elementStyle'])
  await canvas.click(1300, 400)
  // A chart has no text of its own to format, so the target falls back to the body of the page.
  expect([await mode(), await title(), await target()]).toEqual(['object', '图表', 'bodyStyle'])
  await canvas.click(300, 400)
  expect([await mode(), await title(), await target()]).toEqual(['object', '形状', 'elementStyle'])
  await canvas.click(1500, 850)
  expect([await mode(), await title()]).toEqual(['page', '页面外观'])
  await canvas.click(900, 400)
  const objectFields = canvas.page.locator('.slide-object-properties')
  expect(await objectFields.isVisible()).toBe(true)
  // The text is still selected here. The page mode was asked for by command, so neither deleting
  // the object nor bringing it back may switch the panel; just the format target moves to the
  // body.
  await command('background').click()
  expect(await objectFields.isVisible()).toBe(false)
  await canvas.page.locator('#slide-editor-preview').press('Delete')
  expect([await mode(), await target()]).toEqual(['page', 'bodyStyle'])
  await undo()
  expect(await mode()).toBe('page')

  await canvas.page.locator('#slide-speaker-notes-open').click()
  // The click does select the text, as the format command below shows by opening its panel. While
  // notes are written, though, the panel stays with them and the tools keep away.
  await canvas.click(900, 400)
  expect(await mode()).toBe('notes')
  expect(await tools().isVisible()).toBe(false)
  await command('format').click()
  expect([await mode(), await title(), await target()]).toEqual(['text', '文字框', 'elementStyle'])
  expect(await tools().isVisible()).toBe(true)
})

test('the floating tools fit what is selected, and go with it', async () => {
  // The locked text covers y 600–800, so the click at (900, 700) reaches it without touching the
  // first one.
  await canvas.show([text, { ...shape, id: 'blank' }, chart, { ...text, id: 'locked', y: 600, locked: true }])
  // Names what a user would see in the tools: the label of a button, or the class of a bar, which
  // has no label here. A closed popover counts as empty, whatever its children say.
  const shown = () =>
    tools().evaluate(tools => {
      if (!tools.matches(':popover-open')) return []
      const members = [...tools.children].filter(
        member => member.checkVisibility() && member.className !== 'kit-popups',
      )
      return members.map(member => member.ariaLabel || member.className)
    })
  // In order: a text gets its bar, a shape without words nothing, a chart its one button, and a
  // locked text nothing although an unlocked one would have the bar.
  const cases = [
    [900, 400, ['slide-floating-text']],
    [300, 400, []],
    [1300, 400, ['编辑图表数据']],
    [900, 700, []],
  ] as const
  for (const [x, y, members] of cases) {
    await canvas.click(x, y)
    await expect.poll(shown).toEqual(members)
    if (x === 1300) expect((await tools().boundingBox())!.width, 'a button, no menu').toBeLessThan(60)
  }
  // The locked text is still selected from the last case. Its selection does not change when the
  // lock does, so the tools can only follow because `positionFloatingTools` compares the lock with
  // the one it saw last.
  const lock = canvas.page.getByRole('toolbar', { name: '图层快捷操作' }).locator('button').nth(2)
  await lock.click()
  await expect.poll(shown).toEqual(['slide-floating-text'])
  await lock.click()
  await expect.poll(shown).toEqual([])
  await canvas.click(900, 400)
  await expect.poll(shown).toEqual(['slide-floating-text'])
  const [frame, bar] = await Promise.all([
    canvas.page.locator('.slide-object-selection').boundingBox(),
    tools().boundingBox(),
  ])
  // With the bar above the frame, its lower edge must have the smaller y.
  expect(bar!.y + bar!.height).toBeLessThan(frame!.y)

  // They stay in their place while lists are open in them.
  const further = canvas.page.locator('#slide-floating-text-options')
  // Reads the inline `top` of both panels, which is what placing them sets. Equal values before
  // and after mean that neither moved, even though the text itself was changed.
  const tops = () =>
    Promise.all([tools(), further].map(panel => panel.evaluate((panel: HTMLElement) => panel.style.top)))
  await tools().getByRole('button', { name: '更多文字格式' }).click()
  const before = await tops()
  await further.getByRole('combobox').click()
  await canvas.page.keyboard.press('ArrowDown')
  await canvas.page.keyboard.press('Enter')
  await expect.poll(async () => (await canvas.objects())[0]!.verticalAlign).toBe('middle')
  expect(await tops()).toEqual(before)
  // Typing a character in the open list picks the font whose name it matches, and Enter takes it.
  await tools().getByRole('combobox', { name: '字体' }).click()
  await canvas.page.keyboard.type('楷')
  await canvas.page.keyboard.press('Enter')
  await expect.poll(async () => (await canvas.objects())[0]!.style?.font).toBe('kai')
  expect(await tops()).toEqual(before)

  // Writing goes on while the bar is used.
  await canvas.click(900, 400, { clickCount: 2 })
  // The point lies at the very edge of the bar, beside its buttons. Without the `preventDefault`
  // on `mousedown` such a press would take the focus from the text being written.
  await tools().click({ position: { x: 2, y: 10 } })
  await tools().getByRole('button', { name: '更多文字格式' }).click()
  expect(await canvas.focused()).toBe('slide-canvas-text-editor')
  expect(await tools().getByText('垂直对齐').isVisible()).toBe(true)
  // Ends the writing, so that the text editor does not stay open beyond this test.
  await canvas.page.evaluate(() => part.finishCanvasText())
})

test('chosen cells take their look from the text bar, as one step each', async () => {
  // Two rows and two columns in 600 × 200, from (200, 300): (650, 450) lies in the second row on
  // the right, (350, 450) in the same row on the left.
  const table = { ...newSlideTable('日程', 2, 2), id: 'table', x: 200, y: 300, width: 600, height: 200 }
  for (const cell of table.tableData.cells.flat()) cell.text = '人若渴了'
  await canvas.show([table])
  // Gives one string for each row, such as `700 400`, so that a failure shows at once which cell
  // differs.
  const looks = async (key: 'weight' | 'align') =>
    (await canvas.objects())[0]!.tableData!.cells.map(row => row.map(({ style }) => style?.[key]).join(' '))
  await canvas.click(650, 450)
  const bold = tools().getByRole('button', { name: '加粗' })
  expect(await bold.isVisible()).toBe(false)
  // The first click selected the table as a whole, which has no text bar. This second one chooses
  // a cell, and the click with Shift stretches the choice over the row.
  await canvas.click(650, 450)
  await canvas.page.keyboard.down('Shift')
  await canvas.click(350, 450)
  await canvas.page.keyboard.up('Shift')
  await bold.click()
  await expect.poll(() => looks('weight')).toEqual(['700 700', '700 700'])
  await tools().getByRole('button', { name: '对齐' }).click()
  await tools().getByRole('menuitemradio', { name: '右对齐' }).click()
  await expect.poll(() => looks('align')).toEqual(['left left', 'right right'])
  // Alignment and weight are one step each, though each touched two cells. Two undos bring the
  // second row back to 400; the first row was bold from the start.
  await undo()
  await undo()
  expect(await looks('weight')).toEqual(['700 700', '400 400'])
})

test('the colour of the text is marked among those to choose from', async () => {
  // Three digits on purpose: the swatches carry six, and `barLook` has to widen `#fff` to
  // `#ffffff` before one of them can match.
  await canvas.show([{ ...text, style: { color: '#fff' } }])
  await canvas.click(900, 400)
  await tools().getByRole('button', { name: '文字颜色和高亮' }).click()
  const pressed = canvas.page.locator('#slide-text-colors .color-swatch[aria-pressed="true"]')
  expect(await pressed.evaluateAll(swatches => swatches.map(({ ariaLabel }) => ariaLabel))).toEqual(['#ffffff'])
  await canvas.page.keyboard.press('Escape')
})

test('the floating tools stay with the object in a window of another height', async () => {
  const { page } = canvas
  await canvas.show([{ ...chart, x: 400 }])
  await canvas.click(600, 400)
  await tools().waitFor()
  // From the lower edge of the frame to the top of the tools, as a chart has a button but no bar
  // and gets its tools below. It is rounded because boxes may have fractions of a pixel.
  const distance = async () => {
    const frame = (await page.locator('.slide-object-selection').boundingBox())!
    return Math.round((await tools().boundingBox())!.y - frame.y - frame.height)
  }
  /** Where they come to rest: they slide there when they open. */
  const clearOfHandles = 14
  await expect.poll(distance).toBe(clearOfHandles)
  await page.setViewportSize({ width: 1000, height: 900 })
  await expect.poll(distance).toBe(clearOfHandles)
  // Only the height changes here, so the page can keep its size while its place moves. Watching
  // the canvas alone would miss that; the area around it is observed as well.
  await page.setViewportSize({ width: 1000, height: 700 })
  await expect.poll(distance).toBe(clearOfHandles)
  await page.setViewportSize({ width: 1440, height: 950 })
})

test('a message goes with what it is about', async () => {
  const { keyboard } = canvas.page
  await canvas.show([text, shape])
  await canvas.click(900, 400)
  await keyboard.press('Control+d')
  expect(await canvas.status()).toBe('已创建对象副本并选中，可撤销。')
  // The copy is what is selected, so Delete removes it, and the message about the copy must go
  // too. The original is still there for the next click.
  await keyboard.press('Delete')
  expect(await canvas.status()).toBe('')
  await canvas.click(900, 400)
  await keyboard.press('Control+c')
  await canvas.click(300, 400)
  expect(await canvas.status()).toBe('')

  // The list is passed as an argument because the function runs in the browser, where variables of
  // the test do not exist.
  const storeLooks = (list: string) =>
    canvas.page.evaluate(list => part.localState.setItem('hanxing-slide-object-presets-v1', list), list)
  // Valid JSON, but an object where a list is expected. The panel reports it on the next
  // selection, and that report must outlive the clearing of the older message.
  await storeLooks('{}')
  await canvas.click(900, 400)
  expect(await canvas.status(), 'told by the panel of the new selection').toBe('样式库格式有误。')
  await storeLooks('[]')
})

test('a page offers its empty places again when a text has been written', async () => {
  const place = canvas.page.getByRole('button', { name: '单击添加正文' })
  // The text covers y 40–140, near the top, so it leaves the empty body place free to be offered
  // and clicked.
  await canvas.show([{ ...text, y: 40, height: 100 }], { title: '渴', body: '' })
  await place.waitFor()
  await canvas.click(900, 60, { clickCount: 2 })
  await canvas.page.keyboard.type('人')
  await place.waitFor({ state: 'hidden' })
  await canvas.page.keyboard.press('Control+Enter')
  await place.waitFor()

  await canvas.page.keyboard.press('Control+d')
  const layers = canvas.page.locator('.slide-layer-list > button')
  await layers.last().click({ modifiers: ['Control'] })
  await canvas.click(800, 600)
  expect(await canvas.focused()).toBe('slide-canvas-text-editor')
  // `and` keeps the layers that are also pressed. Beginning the body text must have dropped the
  // objects chosen before, or formatting could still reach them.
  expect(await layers.and(canvas.page.locator('[aria-pressed="true"]')).count(), 'the body alone is chosen').toBe(0)
})

test('notes are kept as typed, and blank ones not at all', async () => {
  const { page } = canvas
  await canvas.show([])
  const notes = () => page.evaluate(() => part.session.slide()?.notes)
  const open = page.locator('#slide-speaker-notes-open')
  await open.click()
  const field = page.getByRole('textbox', { name: '本页讲员稿' })
  await expect.poll(() => field.evaluate(field => field === document.activeElement)).toBe(true)
  await page.keyboard.type('  停一下')
  expect(await notes()).toBe('  停一下')
  // `fill` replaces the whole value. Spaces alone remove the property instead of storing an empty
  // note, whereas the leading spaces above were kept.
  await field.fill('   ')
  expect(await notes()).toBeUndefined()
  // The button that opened the notes also closes them, and the focus returns to it rather than
  // being lost with the field.
  await open.click()
  expect(await mode()).toBe('text')
  expect(await canvas.focused()).toBe('slide-speaker-notes-open')
})

test('each width remembers whether the inspector shows, and narrow windows keep all insertions in the menu', async () => {
  const { page } = canvas
  await canvas.show([])
  expect(await inspector().isVisible()).toBe(true)
  await command('background').click()
  expect(await command('background').getAttribute('aria-current')).toBe('true')
  // The focus is put inside the panel, and the toggle is then clicked by script, which does not
  // move the focus as a real press could. The hiding itself has to rescue it.
  await page.locator('#slide-inspector-title').focus()
  await toggle().evaluate(toggle => (toggle as HTMLElement).click())
  expect(await inspector().isVisible()).toBe(false)
  expect(await canvas.focused()).toBe('slide-inspector-toggle')
  expect(await command('background').getAttribute('aria-current')).toBe('false')

  await page.setViewportSize({ width: 800, height: 900 })
  expect(await inspector().isVisible()).toBe(false)
  await toggle().click()
  await expect.poll(() => inspector().isVisible()).toBe(true)
  await page.locator('#slide-insert-menu-toggle').click()
  const entries = page.locator('#slide-insert-menu > button')
  expect(await entries.allTextContents()).toEqual(['文字', '形状', '图片', '诗歌', '经文', '表格', '图表'])

  await page.setViewportSize({ width: 1440, height: 900 })
  // The panel was opened at 800, but this width was left with it hidden and must come back that
  // way.
  await expect.poll(() => inspector().isVisible()).toBe(false)
  expect(await entries.first().isVisible()).toBe(false)
  expect(await page.locator('.slide-direct-commands > button').allTextContents()).toEqual(['文字', '形状', '图片'])
  // Shows the panel again, since its state is remembered for this width.
  await toggle().click()
})

test('a text has its bar on a canvas of any width', async () => {
  const { page } = canvas
  await canvas.show([text])
  await canvas.click(900, 400)
  // Returns the box itself when the bar is not within the canvas, so that the failing poll prints
  // where it stood, or null when it was hidden.
  const place = async () => {
    const [bar, room] = await Promise.all([tools().boundingBox(), page.locator('.slide-canvas-well').boundingBox()])
    return bar && bar.x >= room!.x && bar.x + bar.width <= room!.x + room!.width ? 'on the canvas' : bar
  }
  const density = () => tools().getAttribute('data-density')
  for (const [width, expected] of [
    [1440, 'regular'],
    [1070, 'compact'],
    [1024, 'compact'],
    [920, 'compact'],
  ] as const) {
    await page.setViewportSize({ width, height: 900 })
    await expect.poll(density, { message: `${width}` }).toBe(expected)
    await expect.poll(place, { message: `${width}` }).toBe('on the canvas')
  }
})

test('the floating tools wait beneath a dialog until it has closed', async () => {
  const { page } = canvas
  await canvas.show([text])
  await canvas.click(900, 400)
  await tools().waitFor()
  await page.locator('#slide-page-ratio').evaluate((list: HTMLSelectElement) => {
    list.value = '4:3'
    list.dispatchEvent(new Event('change'))
  })
  const dialog = page.locator('#slide-ratio-dialog')
  await dialog.waitFor()
  // The new size makes the tools place themselves anew while the dialog is modal; `findAnchor`
  // then gives them nothing to stand beside.
  await page.setViewportSize({ width: 1000, height: 900 })
  await tools().waitFor({ state: 'hidden' })
  await dialog.getByRole('button', { name: '取消' }).click()
  await tools().waitFor()
})

test('in a narrow window the floating tools leave the inspector over the canvas free', async () => {
  const { page } = canvas
  await page.setViewportSize({ width: 800, height: 900 })
  // The state at this width may be left from earlier use, so it is set and not assumed.
  await page.evaluate(() => part.setInspectorVisible(false))
  await canvas.show([text, { ...chart, x: 100 }])
  await canvas.click(900, 400)
  await tools().waitFor()
  await toggle().click()
  await tools().waitFor({ state: 'hidden' })

  // The chart covers x 100–500, to the left of the panel, so its tools still find room beside it.
  await canvas.click(300, 400)
  await tools().waitFor()
  const [bar, panel] = await Promise.all([tools().boundingBox(), inspector().boundingBox()])
  expect(bar!.x + bar!.width).toBeLessThanOrEqual(panel!.x)
  await toggle().click()
  await page.setViewportSize({ width: 1440, height: 900 })
})
