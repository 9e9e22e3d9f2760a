/*
 * Drives the console in a browser page and checks that Alt+B and the button in the top bar turn
 * the screens black and bring the picture back. The tests start from a sent quick page with the
 * focus in the search box, then press, let page time pass and compare the stored frame through
 * `shown`. Some hold back the displays' answers with `setStuck`, so that a press falls into a
 * running delivery. Sends are not awaited to their end, so time must pass before a result is read.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import { eachOutput, storedLive } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

declare const part: typeof Part

let page: Page

/** Both screens show a page, and the cursor stands in the search box. */
eachOutput(async opened => {
  page = opened
  await send('欢迎')
  await passTime(page, 300)
  await page.evaluate(() => {
    const search = document.querySelector<HTMLInputElement>('#search')!
    // A disabled field can't take the focus, so this has to come first.
    search.disabled = false
    search.focus()
  })
})

/**
 * Resolves before the delivery ends, and swallows its failure, which one test brings about on
 * purpose.
 */
const send = (title: string) =>
  page.evaluate(title => void part.screens.send({ kind: 'quick-page', title, text: '' }).catch(() => {}), title)

const setStuck = (stuck: boolean) =>
  page.evaluate(stuck => {
    for (const display of part.host.displays) display.stuck = stuck
    if (!stuck) part.host.answer()
  }, stuck)

async function press(passingMs = 300): Promise<void> {
  await page.keyboard.press('Alt+b')
  await passTime(page, passingMs)
}

const shown = async () => {
  const live = await storedLive(page)
  return live.kind === 'black' ? `black over ${live.covered?.title}` : live.title
}

test('the key makes the screens black from within a field and brings the picture back', async () => {
  await press()
  expect(await shown()).toBe('black over 欢迎')
  expect(await page.inputValue('#search')).toBe('')
  // A room that covers the console leaves the operator no other way.
  await page.evaluate(() => document.body.classList.add('flow-workspace-open'))
  await press()
  expect(await shown()).toBe('欢迎')

  await page.evaluate(() => document.querySelector<HTMLDialogElement>('#end-scene-dialog')?.showModal())
  await press()
  expect(await shown()).toBe('欢迎')
})

test('the button in the top bar does the same, and a double click does it once', async () => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // Two click events arrive, with `detail` 1 and 2; only the first may toggle, or the picture
  // would be back at once.
  await button('黑屏').dblclick()
  await passTime(page, 300)
  expect(await shown()).toBe('black over 欢迎')
  // The keys still belong to what the operator had before.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('search')
  await button('恢复画面').click()
  await passTime(page, 300)
  expect(await shown()).toBe('欢迎')
  await button('黑屏').waitFor()
})

test('during a push the key waits for slow screens, and pressing it again changes nothing', async () => {
  await setStuck(true)
  await send('来得慢')
  await passTime(page, 500)
  await press()
  // The first press is still waiting for the delivery to end, so this one returns early instead of
  // queueing a second toggle.
  await press()
  expect(await shown()).toBe('来得慢')
  await setStuck(false)
  await passTime(page, 300)
  expect(await shown()).toBe('black over 来得慢')

  // Nor does a second press bring the picture back before any screen has turned black.
  await press()
  await setStuck(true)
  await press(500)
  // Black is sent but not shown, so this press also asks for black. When the delivery ends it
  // finds black already there and stops.
  await press(500)
  await setStuck(false)
  await passTime(page, 300)
  expect(await shown()).toBe('black over 来得慢')
})

test('a push that fails over black leaves the screens black', async () => {
  await press()
  await setStuck(true)
  await send('来不了')
  // Pressed while the push is pending, so it asks for black. Once the push has failed, the black
  // frame is back and nothing is left to do.
  await press(4200)
  await setStuck(false)
  await passTime(page, 300)
  expect(await shown()).toBe('black over 欢迎')
})

test('a film goes on where the black has stopped it', async () => {
  await page.evaluate(() => {
    const film = { kind: 'video', mediaId: 'film', title: '见证', playing: true, time: 20 } as const
    void part.screens.send(film)
  })
  await passTime(page, 11_000)
  await press(30_000)
  await press()
  const { time } = await storedLive(page)
  // The clock runs on between the steps of the test, but not for half a minute.
  expect(time).toBeGreaterThanOrEqual(30)
  // 20 s at the start and 11 s of play make about 31. Had the 30 s under black counted too, it
  // would be 61 or more.
  expect(time).toBeLessThan(55)
})

test('a long text comes back where somebody had scrolled it to on a screen', async () => {
  await page.evaluate(() => {
    const verse = { id: 'PSA', bookName: '诗篇', chapter: 119, number: 1, text: '行为完全的人有福。' } as Verse
    void part.screens.send({ kind: 'scripture', groups: [[verse]] })
  })
  await passTime(page, 300)
  // The screen stores it, and the console hears of it later.
  await page.evaluate(
    live => localStorage.setItem('hanxing-live-v1', JSON.stringify({ ...live, scroll: 0.6 })),
    await storedLive(page),
  )
  await press()
  await press()
  // Covering must pick up the stored position, since the frame was sent without one.
  expect((await storedLive(page)).scroll).toBe(0.6)
})
