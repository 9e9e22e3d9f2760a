import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { TableBorder, TableData, TableMerge } from '../slides/types.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import { pageStyles } from '../testing/page-styles.ts'
import type * as controls from './slide-table-controls.ts'

/**
 * These names exist only in the page. They can be used inside callbacks of page.evaluate, while
 * the test process itself has no such variables.
 */
declare const part: typeof controls
declare let data: TableData
declare let range: TableMerge | undefined
declare let inserted: unknown[]
declare const sync: () => void

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('editor/slide-table-controls.ts', {
    height: 2000,
    css: pageStyles,
    html: '<button id="insert">表格</button><div id="tools" style="margin-top: 450px"></div><aside></aside>',
  })
  page = opened.page
  await page.evaluate(() => {
    const source = {
      read: () => ({ data, range }),
      mutate(change: (table: TableData, cells?: TableMerge) => void) {
        change(data, range)
        sync()
      },
      // Fourteen colours, two more than the swatches of the document take.
      getColors: () => Array.from({ length: 14 }, (_, n) => `#0000${String(10 + n)}`),
    }
    // No table yet, so the sync that the inspector does on creation has to cope with none.
    Object.assign(window, { inserted: [], data: undefined, range: undefined })
    const inspector = part.createTableInspector(source)
    const toolbar = part.createTableToolbar({ ...source, edit() {}, showInspector() {} })
    Object.assign(window, {
      sync() {
        inspector.sync()
        toolbar.sync()
      },
    })
    document.querySelector('#tools')?.append(toolbar.bar)
    toolbar.bar.hidden = false
    document.querySelector('aside')?.append(inspector.section)
    // Opens the nested gradient part too, since fields in closed details can't be clicked.
    for (const details of document.querySelectorAll('aside details')) details.setAttribute('open', '')
    const picker = part.createTableSizePicker(document.body)
    const insert = document.querySelector<HTMLButtonElement>('#insert')
    // The picker compares this attribute with the id of its menu.
    insert?.setAttribute('aria-controls', picker.menu.id)
    insert?.addEventListener('click', () => picker.open(insert, (...size) => inserted.push(size)))
  })
})
// An exception in a handler of the page fails the run here, even if the expectations of each test
// were met.
afterAll(() => expect(opened.errors).toEqual([]))

/** A table without border or look of its own, and the cells that are selected in it. */
const show = (columns: number[], rows: number, cells?: TableMerge) =>
  page.evaluate(
    given => {
      // The callback runs in the page and can't see the variables of the test, so the values
      // travel as an argument.
      const { columns, rows, cells } = given
      data = {
        columns,
        rows: Array(rows).fill(1),
        cells: Array.from({ length: rows }, () => columns.map(() => ({ kind: 'text' as const, text: '' }))),
      }
      range = cells
      sync()
    },
    { columns, rows, cells },
  )
/**
 * Returns a serialised copy, so it has to be called again after each action.
 */
const table = () => page.evaluate(() => data)
const inspector = () => page.locator('.table-inspector')
const command = (name: string) => inspector().getByRole('button', { name, exact: true })

test('merging, splitting and equal columns are offered where they do something', async () => {
  // One column has nothing to equalise, and without selected cells there is nothing to merge.
  await show([1], 2)
  expect(await command('均分列宽').isDisabled()).toBe(true)
  expect(await command('合并单元格').isDisabled()).toBe(true)

  await show([1, 2, 3], 3, { row: 0, column: 0, rowSpan: 1, columnSpan: 1 })
  expect(await command('合并单元格').isDisabled()).toBe(true)
  await command('均分列宽').click()
  // The total of 6 is kept and split over three columns.
  expect((await table()).columns).toEqual([2, 2, 2])

  const cells = { row: 1, column: 1, rowSpan: 2, columnSpan: 2 }
  await show([1, 2, 3], 3, cells)
  await command('合并单元格').click()
  expect((await table()).merges).toEqual([cells])
  // The toolbar was synced by the same change, so its button has turned to splitting as well.
  expect(await page.locator('#tools [aria-label="拆分单元格"]').isEnabled()).toBe(true)
  await command('拆分单元格').click()
  expect((await table()).merges).toEqual([])
})

test('a chosen column gets a width of its own, as far as the others keep theirs', async () => {
  await show([1, 2, 3], 1)
  const width = inspector().getByLabel('列宽（%）')
  // Nothing is selected, so there is no column whose width could be meant.
  expect(await width.isVisible()).toBe(false)
  await show([1, 2, 3], 1, { row: 0, column: 1, rowSpan: 1, columnSpan: 1 })
  // The second column has 2 of 6, which is 33.3 and is rounded.
  expect(await width.inputValue()).toBe('33')
  // At 50 percent the column gets 3 of 6, and the other two share the remaining 3 in their old
  // ratio of 1 to 3. The others need 5 percent each, so 90 is the most and 91 changes nothing.
  for (const [typed, columns] of [
    ['50', [0.75, 3, 2.25]],
    ['91', [0.75, 3, 2.25]],
  ] as const) {
    await width.fill(typed)
    await width.press('Enter')
    expect((await table()).columns).toEqual(columns)
  }
})

test('a fill reaches the selected cells, or all of them', async () => {
  // One string for each row, with a dash for a cell without a fill.
  const fills = async () => (await table()).cells.map(row => row.map(cell => cell.fill ?? '-').join(' '))
  await show([1, 1], 2, { row: 1, column: 0, rowSpan: 1, columnSpan: 2 })
  const fill = inspector().locator('details').first()
  await fill.getByRole('button', { name: '#389e0d' }).click()
  expect(await fills()).toEqual(['- -', '#389e0d #389e0d'])
  expect(await fill.locator('[aria-pressed="true"]').evaluateAll(all => all.map(each => each.ariaLabel))).toEqual([
    '#389e0d',
  ])
  expect(await fill.locator('[aria-label="文稿颜色"] button').count()).toBe(12)

  // The range goes without a sync, which shows that a fill takes the range at the time of the
  // click.
  await page.evaluate(() => {
    range = undefined
  })
  await fill.getByLabel('方向').selectOption({ label: '向左下' })
  await fill.getByRole('button', { name: '应用渐变' }).click()
  // The colours are the defaults of the fields, as the cells had no gradient to show; the last two
  // digits make them opaque.
  const gradient = {
    angle: 135,
    stops: [
      { offset: 0, color: '#e6f4ffff' },
      { offset: 1, color: '#91caffff' },
    ],
  }
  expect((await table()).cells.flat().map(cell => cell.fillGradient)).toEqual(Array(4).fill(gradient))
  // A gradient is a fill too, so the button for none mustn't look pressed.
  expect(await fill.getByRole('button', { name: '无填充' }).getAttribute('aria-pressed')).toBe('false')
})

test('lines that are chosen for a table without borders become visible', async () => {
  // The border that a table without one is taken to have. The expected results are built on it.
  const plain: TableBorder = { mode: 'none', color: '#d9d9d9', pattern: 'solid', width: 1 }
  const border = inspector().locator('details', { has: page.getByLabel('边框宽度') })
  // A change of width or pattern turns the lines on as a grid, while a chosen range is kept as it
  // is. The width of 17 is above the limit of 16, so no border is written at all.
  const cases: [() => Promise<unknown>, Partial<TableBorder> | undefined][] = [
    [() => border.getByLabel('边框宽度').fill('3'), { mode: 'grid', width: 3 }],
    [() => border.getByLabel('边框宽度').fill('17'), undefined],
    [() => border.getByLabel('边框范围').selectOption('outline'), { mode: 'outline' }],
    [() => border.getByLabel('边框样式').selectOption('dotted'), { mode: 'grid', pattern: 'dotted' }],
    [() => border.getByRole('button', { name: '无边框' }).click(), {}],
  ]
  for (const [act, changes] of cases) {
    await show([1, 1], 2)
    await act()
    // Commits the typed width; on the button it merely repeats the same choice.
    await page.keyboard.press('Enter')
    expect((await table()).border).toEqual(changes && { ...plain, ...changes })
    // A focused width field isn't overwritten by a sync, so without this the typed number would
    // stay for the next table.
    await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  }
})

test('a preset is marked until the table is flipped, and the bar has the same controls', async () => {
  await show([1, 1], 2)
  // Counts in the inspector alone, because the toolbar has presets of its own.
  const preset = () => inspector().locator('[data-table-preset][aria-pressed="true"]').count()
  await page.getByRole('button', { name: '表格样式' }).click()
  await page.locator('#table-style').getByRole('button', { name: '深蓝表头' }).click()
  expect((await table()).preset).toBe('navy')
  expect(await preset()).toBe(1)
  await page.keyboard.press('Escape')
  await page.locator('#table-style').waitFor({ state: 'hidden' })
  await command('水平翻转').click()
  // The inspector's mark came from a choice in the toolbar, and goes once the table no longer
  // carries the key of a preset.
  expect(await preset()).toBe(0)
})

test('the size of a new table is pointed at, walked to or typed', async () => {
  const picker = page.locator('#slide-table-size-picker')
  const state = () =>
    picker.evaluate(menu => ({
      size: menu.querySelector('output')?.textContent,
      marked: menu.querySelectorAll('.is-within').length,
      current: menu.querySelector('[tabindex="0"]')?.ariaLabel,
      canInsert: !menu.querySelector<HTMLButtonElement>('.primary')?.disabled,
    }))
  const [rows, columns] = [picker.getByLabel('行数'), picker.getByLabel('列数')]
  // Empties the log while reading it, so each check sees only what was inserted since the last.
  const takeInserted = () => page.evaluate(() => inserted.splice(0))

  await page.click('#insert')
  await picker.waitFor()
  expect(await state()).toEqual({ size: '3 行 × 3 列', marked: 9, current: '3 行 × 3 列', canInsert: true })
  // A second click on the button closes the picker.
  await page.click('#insert')
  await picker.waitFor({ state: 'hidden' })

  // The pointer rests where the menu was whose entry opened the picker.
  await page.mouse.move(60, 150)
  // A click by script leaves the pointer where it is, whereas page.click would move it to the
  // button.
  await page.evaluate(() => document.querySelector<HTMLElement>('#insert')?.click())
  await picker.locator('.table-size-grid > :hover').waitFor()
  // A tile lies under the pointer, but the pointer hasn't moved, so the first size stands.
  expect((await state()).size).toBe('3 行 × 3 列')
  await page.keyboard.press('Escape')

  await page.focus('#insert')
  await page.keyboard.press('Enter')
  const focused = () => page.evaluate(() => document.activeElement?.ariaLabel)
  await expect.poll(focused).toBe('3 行 × 3 列')
  // From 3 by 3 two steps up reach the first row, the third finds no tile and leaves the focus,
  // and the step to the right gives 1 by 4.
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowRight']) await page.keyboard.press(key)
  expect(await focused()).toBe('1 行 × 4 列')
  await page.keyboard.press('Enter')
  expect(await takeInserted()).toEqual([[1, 4]])
  // Closing has given the focus back to the button.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('insert')

  await page.click('#insert')
  // An empty field marks nothing. With 2.5 rows the tiles of rows 1 and 2 are marked, 6 in all,
  // but no tile has that row, so the first one is current. Sizes beyond the grid mark all 81
  // tiles, whether they can be inserted or not.
  for (const [typedRows, typedColumns, expected] of [
    ['', '3', { size: '', marked: 0, current: '1 行 × 1 列', canInsert: false }],
    ['2.5', '3', { size: '2.5 行 × 3 列', marked: 6, current: '1 行 × 1 列', canInsert: false }],
    ['21', '13', { size: '21 行 × 13 列', marked: 81, current: '9 行 × 9 列', canInsert: false }],
    ['12', '10', { size: '12 行 × 10 列', marked: 81, current: '9 行 × 9 列', canInsert: true }],
  ] as const) {
    await rows.fill(typedRows)
    await columns.fill(typedColumns)
    expect(await state()).toEqual(expected)
  }
  // The pointer that rests on a tile doesn't overwrite what is typed.
  await picker.locator('.table-size-grid > button').nth(30).hover()
  // The tile at index 30 stands for 4 by 4, yet 12 by 10 is inserted, since the field still has
  // the focus.
  await columns.press('Enter')
  expect(await takeInserted()).toEqual([[12, 10]])
})
