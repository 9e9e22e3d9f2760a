import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime, setTime } from '../testing/page-clock.ts'

declare const part: typeof Part

let page: Page
eachOutput(opened => {
  page = opened
})

let today = new Date(2027, 0, 3, 9).getTime()

/** The program starts so many days later; answers what it would bring onto the screens, and the notice's text. */
async function startAfter(days: number): Promise<unknown[]> {
  today += days * 86_400_000
  await setTime(page, today)
  return page.evaluate(() => {
    part.leaveSession()
    const { text, visible } = part.read(part.noticeKey, {}) as { text: string; visible: boolean }
    return [text, visible, part.read('hanxing-stage-message-v1', '')]
  })
}
const write = (text: string) => page.evaluate(text => part.save(part.noticeKey, { text, visible: true }), text)

async function useScreens(): Promise<void> {
  await page.evaluate(() => void part.screens.send({ kind: 'quick-page', title: '欢迎', text: '' }))
  await passTime(page, 1000)
}

test("last week's notice and message to the speaker are off, what was prepared since stands", async () => {
  await setTime(page, today)
  await write('请移车')
  await page.evaluate(() => part.save('hanxing-stage-message-v1', '请结束'))
  await useScreens()
  expect(await startAfter(1)).toEqual(['请移车', true, '请结束'])
  await useScreens()
  // On Thursday the next service is prepared, without the screens.
  expect(await startAfter(3)).toEqual(['请移车', true, '请结束'])
  await write('欢迎新朋友')
  expect(await startAfter(3)).toEqual(['欢迎新朋友', true, ''])
  await useScreens()
  expect(await startAfter(7)).toEqual(['欢迎新朋友', false, ''])
  // Shown again on the day before, it is meant for the next one.
  await write('欢迎新朋友')
  expect(await startAfter(1)).toEqual(['欢迎新朋友', true, ''])
})

test('a service that lasts until after midnight goes on after a crash, but not on the next morning', async () => {
  const liveAt = async (hour: number, minute: number) => {
    await setTime(page, new Date(2027, 2, 7, hour, minute).getTime())
    return page.evaluate(() => part.screens.live()?.kind)
  }
  await liveAt(-1, 50)
  await useScreens()
  // The new console hears of no window.
  await page.evaluate(() => {
    part.host.status = 'closed'
    part.host.push()
    part.outputState.sceneActive = false
  })
  expect([await liveAt(0, 10), await liveAt(3, 50), await liveAt(4, 10)]).toEqual([
    'quick-page',
    'quick-page',
    undefined,
  ])
})
