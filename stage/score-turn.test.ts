import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import type * as turning from './score-turn.ts'

declare const part: typeof turning

test('a score is turned between two systems, there and back', async () => {
  const { page, close } = await openPart('stage/score-turn.ts', {
    html: '<div class="hymn-score"><div id="viewport" style="height: 700px; overflow: auto"></div></div>',
  })
  // Eight systems of 300 px: a staff, words as far below it as the next system is below them.
  const stops = await page.evaluate(() => {
    const score = Object.assign(document.createElement('canvas'), { width: 1000, height: 2400 })
    score.style.display = 'block'
    const context = score.getContext('2d')!
    context.fillStyle = 'white'
    context.fillRect(0, 0, 1000, 2400)
    context.fillStyle = 'black'
    for (let top = 60; top < 2400; top += 300) {
      for (let line = 0; line < 5; line++) context.fillRect(50, top + line * 12, 900, 3)
      context.fillRect(100, top + 130, 300, 50)
    }
    const viewport = document.querySelector<HTMLElement>('#viewport')!
    viewport.append(score)
    return ([1, 1, -1, -1, -1] as const).map(direction => {
      viewport.scrollBy({ top: part.scoreTurn(viewport, direction) })
      return viewport.scrollTop
    })
  })
  /** How far into a system the screen begins: the words end at 240, the staff begins at 60. */
  const isBetween = (top: number) => top % 300 >= 240 || top % 300 <= 60
  expect(stops.filter(isBetween)).toEqual(stops)
  expect(stops.map(top => Math.round(top / 300))).toEqual([2, 4, 2, 0, 0])
  await close()
})
