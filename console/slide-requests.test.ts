/*
 * Plays what is pressed on an output window and checks which frame is live afterwards. The setup
 * puts a two-page document on the screens. `say` then posts a message on the channel as an output
 * window would, and `place` reads the page and step back from the stored live frame. Some tests
 * replace functions of `part.storage` inside the page, to decide what the library answers and
 * when.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { OutputMessage } from '../output/messages.ts'
import { eachOutput, storedLive } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

declare const part: typeof Part

let page: Page

eachOutput(async opened => {
  page = opened
  await page.evaluate(() => {
    // The first page has two steps and the second has one, so the way forward is page 1 step 1,
    // page 1 step 2, page 2 step 1.
    const slide = { kind: 'presentation', deckId: 'd', revision: 'r', title: '信息', page: 1, pages: 2 } as const
    void part.screens.send({ ...slide, revealCounts: [2, 1] })
  })
  await passTime(page, 300)
})

/** What an output window says; by default the first one, about the frame on air. */
async function say(message: Partial<OutputMessage>): Promise<void> {
  await page.evaluate(message => {
    const windowId = part.host.windows.get(1)
    const frameId = part.outputState.sent?.frameId
    // The given message is spread last, so a test can put a wrong window or frame in place of the
    // right one. A channel object doesn't hear its own messages, hence a new one for the sender.
    new BroadcastChannel('hanxing-projection-v1').postMessage({ windowId, frameId, ...message })
  }, message)
  await passTime(page, 200)
}
const place = async () => {
  // A frame without a step counts as being at its first.
  const { page: number, step = 1 } = await storedLive(page)
  return [number, step]
}

test('a click on a screen steps through the document and stops at its end', async () => {
  const places = []
  for (const direction of [1, 1, 1, -1] as const) {
    await say({ type: 'slide-step', direction })
    places.push(await place())
  }
  // The third press finds nothing after the last step and changes nothing. The way back enters
  // page 1 at its last step, not at its first.
  expect(places).toEqual([
    [1, 2],
    [2, 1],
    [2, 1],
    [1, 2],
  ])
})

test('who presses again before the next page stands is two pages on', async () => {
  await page.evaluate(async () => {
    // Without `revealCounts` each press is a whole page, and nine pages leave room for four
    // presses: 1 to 3, then 3 to 5.
    const slide = { kind: 'presentation', deckId: 'd', revision: 'r', title: '信息', page: 1, pages: 9 } as const
    part.screens.publish(slide)
  })
  await passTime(page, 300)
  const pressTwice = () =>
    page.evaluate(() => {
      const channel = new BroadcastChannel('hanxing-projection-v1')
      // Both presses name the same frame, since it is read once before the loop.
      const { frameId } = part.outputState.sent!
      const message = { type: 'slide-step', direction: 1, windowId: part.host.windows.get(1), frameId }
      for (let press = 0; press < 2; press++) channel.postMessage(message)
    })
  // The library is asked only once, and the second press comes sooner or later than its answer.
  for (const number of [3, 5]) {
    await pressTwice()
    await expect.poll(place).toEqual([number, 1])
  }
})

test('a page that the library finds late leaves what was pushed meanwhile on the screens', async () => {
  await page.evaluate(() => {
    const { promise, resolve } = Promise.withResolvers<undefined>()
    part.storage.get = () => promise
    Object.assign(window, { answerLate: resolve })
  })
  // The first press only goes to step 2 of the same page and needs no library. The second has to
  // turn the page and hangs on the promise, so the place stays at page 1, step 2.
  for (let press = 0; press < 2; press++) await say({ type: 'slide-step', direction: 1 })
  expect(await place()).toEqual([1, 2])
  await page.evaluate(() => void part.screens.send({ kind: 'quick-page', title: '诗歌', text: '' }))
  await passTime(page, 300)
  await page.evaluate('answerLate()')
  await passTime(page, 300)
  expect(await storedLive(page)).toMatchObject({ kind: 'quick-page', title: '诗歌' })
})

test('only a window that shows the frame on air can step, and nobody during a delivery', async () => {
  await say({ type: 'slide-step', direction: 1, frameId: 'older' })
  await say({ type: 'slide-step', direction: 1, windowId: 'unknown' })
  // The cast gets a direction past the type checker that the type doesn't allow. All four messages
  // are judged by the one check at the end: had any of them counted, the place would have moved.
  await say({ type: 'slide-step', direction: 2 as 1 })
  await page.evaluate(() => {
    part.outputState.pendingDelivery = new Promise(() => {})
  })
  await say({ type: 'slide-step', direction: 1 })
  expect(await place()).toEqual([1, 1])
})

test('a trigger counts once, and only when an animation of the page waits for it', async () => {
  await page.evaluate(() => {
    part.storage.presentationPage = async () => ({ title: '', body: '', animations: [{ triggerObject: 'bell' }] })
  })
  // The second `bell` is already among the active triggers, and no animation waits for `other`.
  for (const id of ['bell', 'bell', 'other']) await say({ type: 'slide-trigger', id })
  expect((await storedLive(page)).activeAnimationTriggers).toEqual(['bell'])
})

test('the page that a link on a screen leads to is the one that can be reopened', async () => {
  await page.evaluate(() => {
    const slides = [{ flowPageId: 'first' }, { flowPageId: 'second' }]
    part.storage.presentationOutline = async () => ({ title: '', slides }) as never
    part.consoleState.mode = 'presentation'
  })
  await say({ type: 'slide-link', target: 'second' })
  await expect.poll(place).toEqual([2, 1])
  await passTime(page, 1000)
  // Matching a list also compares its length, so a further entry for page 1 would fail here.
  expect(await page.evaluate(() => part.recentEntries())).toMatchObject([{ deckId: 'd', page: 2 }])
})
