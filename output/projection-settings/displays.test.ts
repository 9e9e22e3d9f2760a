/*
 * Checks the texts and choices that the display dialog derives from plain status objects, without
 * a page. Two displays, one with the console and one without, pass through the functions for the
 * list, the recommendation and the current output. The expected texts are those of the Chinese
 * interface.
 */
import { expect, test } from 'vitest'
import type { DisplayStatus } from '../../common/projection-status.ts'
import { currentDisplays, displayRows, recommendedDisplay } from './displays.ts'

/**
 * The marks are spread last, so they replace the defaults, while the name keeps its 1920 × 1080.
 */
const display = (id: number, name: string, marks: Partial<DisplayStatus> = {}): DisplayStatus => ({
  id,
  name: `${name}（1920 × 1080）`,
  width: 1920,
  height: 1080,
  console: false,
  primary: false,
  number: id,
  ...marks,
})
const booth = display(1, '控制台', { console: true, primary: true })
/** Its system enlarges everything by half. */
const hall = display(2, '会堂', { width: 1280, height: 720 })

test('the list has the connected displays first, then the selected ones that are unplugged', () => {
  const selection = [
    { id: 8, name: '讲台（1280 × 720）' },
    { id: 2, name: '会堂' },
  ]
  // The size in the name wins over the fields: display 2 is 1280 wide here and still reads 1920 ×
  // 1080.
  expect(displayRows({ displays: [booth, hall], selection })).toEqual([
    { id: 1, number: '1', name: '控制台', details: '1920 × 1080 · 控制台所在屏 · 主屏' },
    { id: 2, number: '2', name: '会堂', details: '1920 × 1080' },
    { id: 8, number: '—', name: '讲台', details: '未连接' },
  ])
})

test('the display without the console is recommended, a single one all the same', () => {
  expect(recommendedDisplay([booth, hall])).toBe(hall)
  expect(recommendedDisplay([booth])).toBe(booth)
  expect(recommendedDisplay([])).toBeUndefined()
})

test('windows on other displays than the chosen ones are named', () => {
  const shown = (visible: number[], targetIds: number[]) =>
    currentDisplays({
      status: 'visible',
      displays: [booth, hall],
      selection: null,
      targetIds,
      visible: visible.map(id => ({ id, receiptId: String(id) })),
    })
  expect(shown([2], [1])).toEqual([hall.name])
  // The order of the ids does not count.
  expect(shown([2, 1], [1, 2])).toEqual([])
  // The counts 0 and 1 differ, but with no window open there is nothing to name.
  expect(shown([], [1])).toEqual([])
})
