/*
 * Works the dialogs for tables, charts and cropped pictures as an operator would, and checks what
 * reaches the page. openData() lays out fresh pages and opens the dialog; fields are then filled
 * or pasted into, press() clicks a button, and stored() reads the first object back. Callbacks of
 * page.evaluate() run in the browser, where they see the global 'part' and the arguments handed
 * over as copies. The tests of chartGrid() and cropPicture() call these functions directly and
 * need no page.
 */
import { expect, test } from 'vitest'
import type { ImportedChart } from '../slides/chart-types.ts'
import { newSlideChart, newSlideTable } from '../slides/slide-data-objects.ts'
import type { SlideObject } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { page, shareEditor } from '../testing/shared-editor.ts'
import { chartGrid } from './object-dialogs/chart-grid.ts'
import { cropPicture } from './object-dialogs/crop.ts'

declare const part: EditorParts

shareEditor()

/** Opens the data of an object that is alone on its page, or of a new one. */
const openData = (object: SlideObject, insert = false, otherPages = 0) =>
  page.evaluate(
    ({ object, insert, otherPages }) => {
      // For a new object the page starts empty, and the object is only handed to the dialog. The
      // other pages are blank and serve tests that turn the page.
      part.edit([
        { overlays: insert ? [] : [object as SlideObject] },
        ...Array.from({ length: otherPages }, () => ({})),
      ])
      if (!insert) part.selectObject((object as SlideObject).id)
      // Prefers the selected object of the document, because the argument is merely a copy that
      // was sent into the browser.
      part.openSlideData(part.selectedObject() ?? (object as SlideObject), insert)
    },
    { object: object as object, insert, otherPages },
  )
/**
 * The first object of the current page as a copy, or undefined on an empty page.
 */
const stored = () => page.evaluate(() => part.session.slide()?.overlays?.[0])
/** What one step back leads to. */
const undone = () =>
  page.evaluate(() => {
    // Really moves the history, so whatever a test reads afterwards is the earlier state.
    part.session.travelHistory(-1)
    return part.session.slide()?.overlays?.[0]
  })
const dialog = () => page.getByRole('dialog')
/**
 * Exact, because a name would otherwise also match buttons that merely contain it.
 */
const press = (name: string) => dialog().getByRole('button', { name, exact: true }).click()

test('a merged cell has one field, what it covers keeps its text, and the grid grows to its limits', async () => {
  const table = newSlideTable('日程', 3, 11)
  // Each text names its place, row before column: '10' is the first cell of the second row.
  for (const [y, row] of table.tableData.cells.entries()) for (const [x, cell] of row.entries()) cell.text = `${y}${x}`
  table.tableData.merges = [{ row: 0, column: 0, rowSpan: 2, columnSpan: 2 }]
  await openData({ ...table, id: 'table' })
  // The merge spans 2 by 2 cells but has one field, so 3 of the 33 cells have none.
  expect(await dialog().getByRole('textbox').count()).toBe(33 - 3)
  const first = dialog().getByLabel('第 1 行，第 1 列', { exact: true })
  await expect.poll(() => first.evaluate(field => field === document.activeElement)).toBe(true)
  await first.fill('上午')
  await press('添加列')
  // The table started with 11 columns, and the twelfth is the last that can be added.
  expect(await dialog().getByRole('button', { name: '添加列' }).isDisabled()).toBe(true)
  await dialog().getByLabel('第 3 行，第 12 列').fill('晚上')
  await press('应用')
  await dialog().waitFor({ state: 'hidden' })
  const object = await stored()
  const texts = object?.tableData?.cells.map(row => row.map(({ text }) => text))
  // Columns 0, 1 and 11. '01', '10' and '11' lie under the merged cell and must come through
  // unchanged.
  expect(texts?.map(row => [row[0], row[1], row[11]])).toEqual([
    ['上午', '01', ''],
    ['10', '11', ''],
    ['20', '21', '晚上'],
  ])
  // The new column makes the table wider by one part in eleven instead of squeezing the others.
  expect(object?.width).toBeCloseTo((table.width * 12) / 11)
  expect(await undone()).toMatchObject({ width: table.width })
})

/** Pastes into the field as from a spreadsheet, which also gives the cells as a table. */
const paste = (name: string, text: string) =>
  dialog()
    .getByLabel(name, { exact: true })
    .evaluate((field, text) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text/plain', text)
      // Offered beside the plain text, to show that its presence doesn't keep the text from being
      // spread over the cells.
      clipboardData.setData('text/html', '<table><td>')
      // An event made by script inserts nothing by itself, so all that appears comes from the
      // dialog's own handler.
      field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    }, text)

test('cells from a spreadsheet spread over the grid from the field on, as far as it can grow', async () => {
  const table = newSlideTable('日程', 2, 2)
  await openData({ ...table, id: 'table' })
  // Tabs part cells and line ends part rows. \v is a line break within a cell, quotes enclose a
  // cell with a break, and a doubled quote stands for one. The last line end adds no row. Two rows
  // and columns from the second field on make the 2 by 2 table 3 by 3.
  await paste('第 2 行，第 2 列', '时间\t内容\v地点\r\n9:30\t"唱诗\n""活水""的江河"\r\n')
  await press('应用')
  await dialog().waitFor({ state: 'hidden' })
  const object = await stored()
  expect(object?.tableData?.cells.map(row => row.map(({ text }) => text))).toEqual([
    ['', '', ''],
    ['', '时间', '内容\n地点'],
    ['', '9:30', '唱诗\n"活水"的江河'],
  ])

  await openData({ ...newSlideChart('柱状图', number => `类别 ${number}`), id: 'chart' })
  // Twenty lines from the second row on would need 21 rows, so the last is left out, as is the
  // third column. The first line reads '1,100.5' and must become 1100.5.
  await paste(
    '第 2 行，第 1 列',
    Array.from({ length: 20 }, (_, index) => `${index}年\t1,${index + 100}.5\t多余`).join('\n'),
  )
  await dialog().getByText('只能粘贴到第 20 行、第 2 列，其余内容未粘贴。').waitFor()
  await press('应用')
  await dialog().waitFor({ state: 'hidden' })
  const { chartData } = (await stored())!
  expect(chartData).toHaveLength(20)
  expect(chartData?.slice(0, 2)).toEqual([expect.anything(), { label: '0年', value: 1100.5 }])
})

test('money is a number in a chart, however a spreadsheet shows it', async () => {
  // What is pasted, and what the number field must then hold. Brackets mean a negative amount, and
  // a dash beside a currency sign means zero, while a dash alone is no number. Text that can't be
  // read for certain leaves the field empty.
  const amounts: [string, string][] = [
    [' 12,340.00 ', '12340.00'],
    ['¥9,870.50', '9870.50'],
    [' ¥ (1,234.00)', '-1234.00'],
    ['-US$ 1,234,567.5', '-1234567.5'],
    [' ￥-   ', '0'],
    ['-', ''],
    ['1.5E+06', '1.5E+06'],
    ['第 3 季', ''],
    // Other languages part their thousands and decimals in other ways: better none than another amount.
    ['1.234 €', ''],
    ['12€50', ''],
    ['0,125', ''],
    ['1.234,567', ''],
  ]
  await openData({ ...newSlideChart('柱状图', number => `类别 ${number}`), id: 'chart' })
  // One amount for each line, so the grid grows to twelve rows and the fields come back in the
  // same order.
  await paste('第 1 行，第 2 列', amounts.map(([shown]) => shown).join('\r\n'))
  const fields = await dialog()
    .locator('[type="number"]')
    .evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value))
  expect(fields).toEqual(amounts.map(([, number]) => number))
})

test('Escape closes the dialog only while nothing was typed, the button drops it', async () => {
  await openData({ ...newSlideTable('日程', 2, 2), id: 'table' })
  // Kept to compare with at the end, when a typed text has been dropped.
  const before = await stored()
  const cell = dialog().getByLabel('第 1 行，第 1 列', { exact: true })
  await cell.fill('上午')
  // The browser lets a page hold a dialog against the first press alone.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape')
  expect(await cell.inputValue()).toBe('上午')
  // Back to the text it opened with. Escape closes now, so what counts is the difference in
  // content and not that keys were pressed.
  await cell.fill('')
  await page.keyboard.press('Escape')
  await dialog().waitFor({ state: 'hidden' })
  await page.evaluate(() => part.openSlideData(part.selectedObject()!))
  await cell.fill('上午')
  await press('取消')
  await dialog().waitFor({ state: 'hidden' })
  expect(await stored()).toEqual(before)
})

test('rows grow with what is written into them', async () => {
  const table = newSlideTable('日程', 2, 2)
  await openData({ ...table, id: 'table', y: 100 })
  // Long enough to wrap over several lines in a narrow column.
  await dialog().getByLabel('第 2 行，第 1 列').fill('人若渴了，可以到我这里来喝。'.repeat(12))
  await press('应用')
  await dialog().waitFor({ state: 'hidden' })
  const object = await stored()
  const [first, second] = object!.tableData!.rows
  expect(object!.height).toBeGreaterThan(table.height)
  // Only the row with the long text needs the room, so it has to end up higher than the empty one.
  expect(second).toBeGreaterThan(first!)
})

test('cells that an older import left apart are edited as one table, which takes their place', async () => {
  await page.evaluate(() => {
    const box = (id: string, x: number): SlideObject => ({
      id,
      kind: 'text',
      text: id,
      x,
      y: 0,
      width: 100,
      height: 50,
    })
    // The shared id in tablePart is what makes these single text boxes one table; row and column
    // give their places.
    const cell = (id: string, column: number): SlideObject => ({
      ...box(id, column * 100),
      tablePart: { id: 'old', name: '日程', row: 0, column },
    })
    // Objects stand before and after the cells, so that the result shows where in the order the
    // table lands.
    part.edit([{ overlays: [box('below', 0), cell('上午', 0), cell('下午', 1), box('above', 0)] }])
    part.selectObject('下午')
    // Opened from the second cell, yet the dialog must show the first as well.
    part.openSlideData(part.selectedObject()!)
  })
  await dialog().getByLabel('第 1 行，第 2 列').fill('晚上')
  await press('应用')
  await dialog().waitFor({ state: 'hidden' })
  // A table is shown by its texts and anything else by its id, which checks the order and the
  // content at once.
  const objects = await page.evaluate(() =>
    part.session.slide()?.overlays?.map(({ id, tableData }) => tableData?.cells.flat().map(({ text }) => text) ?? id),
  )
  expect(objects).toEqual(['below', ['上午', '晚上'], 'above'])
  expect(await page.evaluate(() => part.selectedObject()?.kind)).toBe('table')
})

test('a new chart goes in when it is applied, and only whole: an empty number is refused', async () => {
  await openData(
    newSlideChart('柱状图', number => `类别 ${number}`),
    true,
  )
  await press('添加数据项')
  // A new chart starts with three items, so the added one is in row 4.
  const value = dialog().getByLabel('第 4 行，第 2 列')
  await value.fill('')
  await press('插入')
  expect(await dialog().isVisible()).toBe(true)
  // The refused dialog stays open, and the page is still without an object.
  expect(await stored()).toBeUndefined()
  await value.fill('-2.5')
  await press('插入')
  await dialog().waitFor({ state: 'hidden' })
  expect((await stored())?.chartData?.at(-1)).toEqual({ label: '类别 4', value: -2.5 })
})

test('nothing is applied once another page shows, another object is selected or something runs', async () => {
  const table: SlideObject = { ...newSlideTable('日程', 1, 1), id: 'table' }
  // Each of these makes the open dialog outdated. The last keeps the session busy until
  // window.done() is called; 'void' keeps page.evaluate() from waiting for that promise, which
  // would never end.
  const changes: (() => unknown)[] = [
    () => part.selectPage(1),
    () => part.clearSelection(),
    () => void part.session.whileBusy(() => new Promise(done => Object.assign(window, { done }))),
  ]
  for (const change of changes) {
    await openData(table, false, 1)
    await page.evaluate(change)
    await press('应用')
    expect(await dialog().isVisible()).toBe(true)
    // Ends the busy state before the page is read. The optional call does nothing where no 'done'
    // was set.
    await page.evaluate(() => Reflect.get(window, 'done')?.())
    // Reads the first page by its index, since stored() would look at the second one after the
    // page was turned.
    expect(
      await page.evaluate(() => part.session.model?.slides[0]?.overlays?.[0]?.tableData?.cells[0]?.[0]?.text),
    ).toBe('')
    await press('取消')
  }
  // The data of a locked object doesn't open at all.
  await openData({ ...table, locked: true })
  expect(await dialog().isVisible()).toBe(false)
})

test('an imported chart keeps gaps, and its colours and labels follow the number of rows', () => {
  const chart: ImportedChart = {
    type: 'scatter',
    title: '',
    labels: ['1', '2'],
    series: [{ name: '甲', color: '#000000', values: [1, 2], xValues: [3, null], pointColors: ['#ff0000', null] }],
  }
  const grid = chartGrid({ pptxChart: chart })
  expect([0, 1].map(index => grid?.content.column(index).label)).toEqual(['甲 · X', '甲 · Y'])
  // Each row is one point with X before Y, and a gap becomes an empty field.
  expect(grid?.content.values).toEqual([
    ['3', '1'],
    ['', '2'],
  ])
  // The way back with one more row: an empty field becomes null again, while '0' remains the
  // number 0. The third point gets the label '3' and null as its colour.
  const next = grid?.toChart([
    ['3', ''],
    ['4.5', '2'],
    ['0', '0'],
  ])?.pptxChart
  expect(next).toMatchObject({
    labels: ['1', '2', '3'],
    series: [{ xValues: [3, 4.5, 0], values: [null, 2, 0], pointColors: ['#ff0000', null, null] }],
  })
})

test('what a crop leaves visible keeps its scale and its place, also turned or mirrored', () => {
  const picture: SlideObject = { kind: 'image', x: 100, y: 50, width: 400, height: 200 }
  const crop = { left: 0.25, top: 0, right: 0, bottom: 0 }
  // The centre is compared because turning leaves it in place, whereas x and y belong to the box
  // before it is turned.
  const middle = ({ x, y, width, height }: SlideObject) => [x + width / 2, y + height / 2].map(Math.round)
  // A quarter off the left leaves 300 of 400, with the centre 50 further right: 300 + 50 = 350.
  // Mirrored, the cut side lies on the right, so it is 250. Turned by 90 degrees the 50 point
  // downwards: 150 + 50 = 200.
  const cases: [Partial<SlideObject>, number[]][] = [
    [{}, [350, 150]],
    [{ flipH: true }, [250, 150]],
    [{ rotation: 90 }, [300, 200]],
  ]
  for (const [fields, expected] of cases) {
    const cropped = { ...picture, ...fields, ...cropPicture({ ...picture, ...fields }, crop) }
    expect(cropped.width).toBe(300)
    expect(middle(cropped)).toEqual(expected)
    // Taking the crop away must bring back the first box, so nothing about the hidden part is
    // lost.
    const back = cropPicture(cropped, { left: 0, top: 0, right: 0, bottom: 0 })
    expect([back.x, back.y, back.width].map(Math.round)).toEqual([100, 50, 400])
  }
})

test('the crop dialog takes what the document holds, and refuses to cut everything off', async () => {
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(40, 20)
    canvas.getContext('2d')?.fillRect(0, 0, 40, 20)
    const picture: SlideObject = {
      id: 'picture',
      kind: 'image',
      ...{ x: 0, y: 0, width: 440, height: 200 },
      blob: await canvas.convertToBlob(),
      // An imported picture with an empty edge.
      crop: { left: -0.1, top: 0, right: 0, bottom: 0 },
    }
    part.edit([{ overlays: [picture] }])
    part.selectObject('picture')
    part.openPictureCrop(part.selectedObject()!)
  })
  // The field takes percent. The box of 440 shows 1.1 of the picture, so the whole is 400 wide;
  // with left at -0.1 and right at 0.5 there remain 0.6 of it, which is 240.
  await dialog().getByLabel('右侧').fill('50')
  await press('应用')
  await dialog().waitFor({ state: 'hidden' })
  expect(await stored()).toMatchObject({ crop: { left: -0.1, right: 0.5 } })
  expect((await stored())?.width).toBeCloseTo(240)

  await page.evaluate(() => part.openPictureCrop(part.selectedObject()!))
  // 50 on the left and the 50 already on the right make 100 percent. The dialog refuses, and the
  // stored width stays at 240.
  await dialog().getByLabel('左侧').fill('50')
  await press('应用')
  await dialog().getByText('同一方向的裁剪总量必须小于 100%。').waitFor()
  expect((await stored())?.width).toBeCloseTo(240)
})
