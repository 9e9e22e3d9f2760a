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

/** The console is started so many days later, or was left open; answers what it would bring onto the screens. */
async function after(days: number, isStart = true): Promise<unknown[]> {
  today += days * 86_400_000
  await setTime(page, today)
  return page.evaluate(isStart => {
    part.host.status = 'closed'
    part.host.push()
    if (isStart) part.outputState.sceneActive = false
    // At the first look the console may find what it has to leave at the next.
    for (let second = 0; second < 2; second++) part.leaveSession()
    const { text, visible } = part.read(part.noticeKey, {}) as { text: string; visible: boolean }
    return [text, visible, part.read('hanxing-stage-message-v1', '')]
  }, isStart)
}

async function write(text: string, message = ''): Promise<void> {
  await page.evaluate(
    ([text, message]) => {
      part.save(part.noticeKey, { text, visible: true })
      part.save('hanxing-stage-message-v1', message)
    },
    [text, message] as const,
  )
}

async function useScreens(): Promise<void> {
  await page.evaluate(() => void part.screens.send({ kind: 'quick-page', title: '欢迎', text: '' }))
  await passTime(page, 1000)
}

test("a former service's notice and message to the speaker are off, what was prepared since stands", async () => {
  await setTime(page, today)
  await write('请移车', '请结束')
  await useScreens()
  // It may have been a rehearsal.
  expect(await after(1)).toEqual(['请移车', true, '请结束'])
  await useScreens()
  expect(await after(2)).toEqual(['请移车', false, ''])
  // For Sunday, also when the program is started on the days between, or left open.
  await write('请移车', '欢迎新朋友')
  for (const isStart of [true, false, true]) expect(await after(1, isStart)).toEqual(['请移车', true, '欢迎新朋友'])
  await useScreens()
  // A lid was closed over a session that nobody had ended.
  expect(await after(2, false)).toEqual(['请移车', false, ''])
  await write('请移车')
  await useScreens()
  await page.evaluate(() => part.closeSession())
  await write('主日爱宴')
  for (const days of [1, 1, 1]) expect(await after(days)).toEqual(['主日爱宴', true, ''])
  // The windows were closed, but the session wasn't ended.
  await useScreens()
  await after(0)
  await write('请带圣经')
  for (const days of [1, 1, 1]) expect(await after(days)).toEqual(['请带圣经', true, ''])
})

test('a service takes nothing off that people see, whatever the clock says', async () => {
  await write('请移车')
  await useScreens()
  // The computer had started with a wrong date.
  await setTime(page, today + 365 * 86_400_000)
  await page.evaluate(() => {
    for (let second = 0; second < 2; second++) part.leaveSession()
  })
  expect(await page.evaluate(() => part.read(part.noticeKey, {}))).toMatchObject({ text: '请移车', visible: true })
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
