/*
 * Checks in a browser page that a list of 500 rows has every name at once but completes only part
 * of the rows. The page keeps the list and its rows between steps, while the test focuses a
 * distant row and then shows changed rows twice. Focus, scroll position and completion must
 * survive both changes.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as actions from '../ui-actions.ts'

declare const part: typeof actions
declare const list: actions.LongList
declare const makeRow: (name: string) => actions.LongRow
declare const rows: actions.LongRow[]

test('a long list has all its names, the rest where it is looked at, and stays in place when it changes', async () => {
  const { page } = await openPart('common/ui-actions.ts', {
    css: pageStyles,
    html: '<ul id="list" class="rows" style="height: 400px; overflow: auto"></ul>',
  })
  // A row counts as complete once it has its `small` element; fewer than 150 of the 500 may.
  const seen = () =>
    page.evaluate(() => {
      const rows = [...document.querySelectorAll('.row')]
      return {
        rows: rows.length,
        few: rows.filter(row => row.querySelector('small')).length < 150,
        focus: document.activeElement?.textContent,
        isWhole: document.activeElement?.parentElement?.querySelector('small')?.textContent,
      }
    })

  await page.evaluate(() => {
    const makeRow = (name: string) => {
      const row = part.element('li', 'row')
      row.append(part.button(name, () => {}))
      return { element: row, complete: () => row.append(part.element('small', '', 'MP3')) }
    }
    const list = part.createLongList(part.$('#list'))
    const rows = Array.from({ length: 500 }, (_, index) => makeRow(`第 ${index} 首`))
    // Later `evaluate` calls are separate functions, so they reach these values only as globals of
    // the page.
    Object.assign(window, { list, makeRow, rows })
    list.show(rows)
    rows[0]!.element.querySelector('button')!.focus()
  })
  expect(await seen()).toEqual({ rows: 500, few: true, focus: '第 0 首', isWhole: 'MP3' })

  await page.getByRole('button', { name: '第 300 首' }).focus()
  await expect.poll(seen).toEqual({ rows: 500, few: true, focus: '第 300 首', isWhole: 'MP3' })
  const moves = await page.evaluate(() => {
    const place = part.$('#list')
    const names = () => [...place.querySelectorAll('button')].map(each => each.textContent)
    const look = () => [
      names().slice(0, 2),
      names().length,
      document.activeElement?.textContent,
      place.scrollTop > 5000,
    ]
    // One row comes in and `第 1 首` goes, so the count stays 500 and `第 0 首` is second.
    list.show([makeRow('新歌'), ...rows.filter((_, index) => index !== 1)])
    const changed = look()
    // The same names on rows that are all new.
    list.show(names().map(name => makeRow(name ?? '')))
    // No old element is left here, so the focus can only be matched by name.
    return [changed, look()]
  })
  const expected = [['新歌', '第 0 首'], 500, '第 300 首', true]
  expect(moves).toEqual([expected, expected])
  expect(await seen()).toEqual({ rows: 500, few: true, focus: '第 300 首', isWhole: 'MP3' })
})
