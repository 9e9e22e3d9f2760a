/*
 * Tests how long a notice, a message to the speaker and a live frame outlast their use on the
 * screens, by moving the page's clock and calling followDay. The helpers set the host's status,
 * its displays and sceneActive by hand to play a restart, an unplugged screen or a move to the
 * hall. In the table each step is a function, run in order by the test, so nothing happens while
 * the table is built. The date is carried on from case to case.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime, setTime } from '../testing/page-clock.ts'

/**
 * Exists only inside the page: callbacks given to evaluate run there and see none of this file's
 * variables, so values have to go in as arguments.
 */
declare const part: typeof Part

let page: Page
eachOutput(opened => {
  page = opened
})

/**
 * A Sunday at nine, as months count from 0. The helpers only add days to it, and no test sets it
 * back.
 */
let today = new Date(2027, 0, 3, 9).getTime()

/** The console is started so many days later, or was left open; answers what it would bring onto the screens. */
async function after(days: number, isStart = true): Promise<unknown[]> {
  today += days * 86_400_000
  await setTime(page, today)
  return page.evaluate(isStart => {
    part.host.status = 'closed'
    part.host.push()
    // A fresh start has no active scene. A console left open keeps the flag, though its windows
    // are closed in both cases.
    if (isStart) part.outputState.sceneActive = false
    // At the first look the console may find what it has to leave at the next.
    for (let second = 0; second < 2; second++) part.followDay()
    const { text, visible } = part.read(part.noticeKey, {}) as { text: string; visible: boolean }
    return [text, visible, part.read('hanxing-stage-message-v1', '')]
  }, isStart)
}

async function write(text: string, message = ''): Promise<void> {
  await page.evaluate(
    ([text, message]) => {
      // Goes straight to storage without a followDay, so the part meets the new text at its next
      // look. Leaving out the message empties the stored one.
      part.save(part.noticeKey, { text, visible: true })
      part.save('hanxing-stage-message-v1', message)
    },
    [text, message] as const,
  )
}

async function useScreens(): Promise<void> {
  // The void keeps evaluate from waiting for send; the second on the page's clock comes after it.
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
  // This is three days after the first use and two after the second. The notice keeps its text and
  // is only hidden, while the message is emptied.
  expect(await after(2)).toEqual(['请移车', false, ''])
  // For Sunday, also when the program is started on the days between, or left open.
  await write('请移车', '欢迎新朋友')
  for (const isStart of [true, false, true]) expect(await after(1, isStart)).toEqual(['请移车', true, '欢迎新朋友'])
  await useScreens()
  // A lid was closed over a session that nobody had ended.
  expect(await after(2, false)).toEqual(['请移车', false, ''])
  await write('请移车')
  await useScreens()
  // Once the session is closed, the text written next belongs to no earlier showing and stands for
  // three days.
  await page.evaluate(() => part.closeSession())
  await write('主日爱宴')
  for (const days of [1, 1, 1]) expect(await after(days)).toEqual(['主日爱宴', true, ''])
  // The windows were closed, but the session wasn't ended.
  await useScreens()
  // A start on the same day, with no day passed, comes between the showing and the new text.
  await after(0)
  await write('请带圣经')
  for (const days of [1, 1, 1]) expect(await after(days)).toEqual(['请带圣经', true, ''])
})

const windows = (status: typeof part.host.status) => () =>
  page.evaluate(status => {
    // The push has to come before followDay, so that the look already finds the new status.
    part.host.status = status
    part.host.push()
    part.followDay()
  }, status)
const [opened, putAway, unplugged] = [windows('visible'), windows('minimized'), windows('closed')]

const onDisplay = (console: boolean) => () =>
  page.evaluate(console => {
    // Marks every display as the console's own, or none, which decides whether a showing counts as
    // one in the hall.
    for (const display of part.host.displays) display.console = console
    part.host.push()
  }, console)
const [laptop, hall] = [onDisplay(true), onDisplay(false)]

const writes = (text: string, message?: string) => async () => {
  await write(text, message)
  // This look comes before the next step, so the text is known before a later frame is sent.
  await page.evaluate(() => part.followDay())
}
const [car, lunch] = [writes('请移车', '请结束'), writes('主日爱宴')]

/** So many days later, with the windows as they are. */
const later = (days: number) => async () => {
  // Unlike after, this leaves the host's status and sceneActive alone and looks once.
  today += days * 86_400_000
  await setTime(page, today)
  await page.evaluate(() => part.followDay())
}
const starts = (days: number) => () => after(days)
const edit = () => page.evaluate(() => part.screens.publish({ kind: 'quick-page', title: '欢迎光临', text: '' }))

// The days count from the first reading that matters. On a laptop alone the notice stands after 6
// days and is off after 7; if the hall reads it on day 6, it still stands on day 7. With a
// rehearsal on day 0 and a second showing on day 1, it is off on day 2, as the second does not
// start the count again.
test.each([
  {
    when: 'a picture was tried and put away before',
    steps: [laptop, useScreens, putAway, lunch, starts(4)],
    stands: true,
  },
  { when: 'it was looked at on a laptop alone', steps: [laptop, lunch, useScreens, starts(6)], stands: true },
  { when: 'one display showed it last Sunday', steps: [laptop, lunch, useScreens, starts(7)], stands: false },
  {
    when: 'the hall reads it after a laptop',
    steps: [laptop, lunch, useScreens, starts(6), hall, useScreens, starts(1)],
    stands: true,
  },
  {
    when: 'the hall has read it two days ago',
    steps: [laptop, lunch, useScreens, hall, useScreens, starts(2)],
    stands: false,
  },
  { when: 'it was written after a loose cable', steps: [useScreens, unplugged, opened, car, starts(2)], stands: false },
  {
    when: "Saturday's rehearsal had it, too",
    steps: [useScreens, car, starts(1), useScreens, starts(1)],
    stands: false,
  },
  {
    when: 'the windows stand open over an empty hall',
    steps: [useScreens, later(4), lunch, later(3), useScreens],
    stands: true,
  },
  {
    when: 'a text is enlarged there meanwhile',
    steps: [useScreens, later(4), edit, lunch, later(3), useScreens],
    stands: true,
  },
  {
    when: 'a page was corrected behind windows that were away',
    steps: [useScreens, putAway, later(4), edit, lunch, opened, starts(3)],
    stands: true,
  },
  {
    when: 'a new picture comes two days later',
    steps: [useScreens, car, later(2), useScreens, later(0)],
    stands: false,
  },
])('a notice stands until the day after people first read it: $when', async ({ steps, stands }) => {
  // The page's clock must be at the carried date before the first step, since some steps send or
  // write without setting it.
  await setTime(page, today)
  for (const step of steps) await step()
  expect(await page.evaluate(() => part.read(part.noticeKey, {}))).toMatchObject({ visible: stands })
})

test('a service takes nothing off that people see, whatever the clock says', async () => {
  await write('请移车')
  await useScreens()
  // The computer had started with a wrong date.
  await setTime(page, today + 365 * 86_400_000)
  // The status and sceneActive stay as the showing left them, so the date jumps a year within a
  // running session.
  await page.evaluate(() => {
    for (let second = 0; second < 2; second++) part.followDay()
  })
  expect(await page.evaluate(() => part.read(part.noticeKey, {}))).toMatchObject({ text: '请移车', visible: true })
})

test('a service that lasts until after midnight goes on after a crash, but not on the next morning', async () => {
  const liveAt = async (hour: number, minute: number) => {
    // Hour -1 rolls back to the day before: -1 and 50 give 23:50 on 6 March, ahead of the midnight
    // under test.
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
  // The awaits run in order, so the clock only moves forward. The frame is still live at 3:50 and
  // gone at 4:10.
  expect([await liveAt(0, 10), await liveAt(3, 50), await liveAt(4, 10)]).toEqual([
    'quick-page',
    'quick-page',
    undefined,
  ])
})
