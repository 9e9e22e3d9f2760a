/*
 * Runs the console's output code in a real browser page and checks what a push leaves behind: the
 * delivery's result, the stored live frame, the requests that reached the host, and the controls.
 * A test opens a page, sets up trouble through `part.host`, starts a delivery without awaiting it
 * inside the page, and then moves the page's clock with `passTime`, since timeouts and heartbeats
 * wait for that. Results are kept on the page's `window` and read back afterwards. Messages
 * between windows take real time, so some tests also wait for them or poll. The last tests call
 * the media and history functions directly.
 */
import type { Page } from 'playwright-core'
import { afterEach, expect, test } from 'vitest'
import type { Frame, LiveState } from '../common/frames/live-state.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type { Verse } from '../common/frames/scripture.ts'
import type { DeliveryResult } from '../common/screens.ts'
import type { StorageSpace } from '../common/storage-types.ts'
import type { PartPage } from '../testing/browser.ts'
import { openOutput, storedLive } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

/**
 * Exists only inside the page, so it can be used in callbacks given to `evaluate` but not in the
 * test's own process. Whatever such a callback needs from the test has to be passed as an
 * argument.
 */
declare const part: typeof Part

/**
 * The page of the running test, set by `open` and taken down by `afterEach`; a test that needs its
 * error list reads it from here.
 */
let opened: PartPage | undefined

// A page error fails a test even when its own expectations hold. A test that provokes errors on
// purpose has to empty `opened.errors` before it ends.
afterEach(async () => {
  expect(opened?.errors).toEqual([])
  await opened?.close()
  opened = undefined
})

/**
 * `stored` is the live state that the page finds when it starts, as after a reload; leave it out
 * to begin with no frame.
 */
async function open(stored?: LiveState): Promise<Page> {
  opened = await openOutput(stored)
  return opened.page
}

/** Sends a quick page and lets the time pass that a delivery may take; answers its result or its error. */
async function send(page: Page, title: string, passingMs = 4100) {
  // The callback returns nothing, so `evaluate` comes back while the delivery is still running.
  // Returning the promise would block here: its timers need the `passTime` that follows.
  await page.evaluate(title => {
    Object.assign(window, { published: 0, outcome: undefined })
    part.screens
      .send({ kind: 'quick-page', title, text: '' }, () => Object.assign(window, { published: 1 }))
      .then(
        result =>
          Object.assign(window, { outcome: { ...result, retry: result.retry !== undefined, run: result.retry } }),
        error => Object.assign(window, { outcome: { error: error.message } }),
      )
  }, title)
  // The default of 4100 ms lies just past the 4000 ms after which `confirmFrame` stops waiting, so
  // the delivery has then settled even with silent screens. Tests that pass 300 see either an
  // early confirmation or a delivery still under way.
  await passTime(page, passingMs)
  return outcome(page)
}

/**
 * While the delivery runs, `outcome` is undefined and spreads to nothing, so a result of just `{
 * published: 1 }` means that a first screen has answered and the push still waits. `run` is
 * blanked because a function can't leave the page.
 */
const outcome = (page: Page) => page.evaluate('({ ...outcome, run: undefined, published })')

test('a push opens the windows, waits for every screen and opens the session', async () => {
  const page = await open()
  // 300 ms is far below the 4000 ms limit, so a result here proves that the answers ended the
  // wait, not the timeout.
  expect(await send(page, '欢迎', 300)).toMatchObject({
    confirmed: 2,
    expected: 2,
    message: '已上屏 · 2 块屏幕',
    missing: [],
    retry: false,
    published: 1,
  })
  expect(await page.evaluate(() => part.host.asked)).toContain('show')
  expect(await page.locator('#end-scene').isVisible()).toBe(true)
  expect(await page.locator('#show-live').innerText()).toBe('正在上屏')
})

test('a push opens the window of a screen anew that alone has lost it', async () => {
  const page = await open()
  await send(page, '欢迎')
  await page.evaluate(() => {
    // The display stays connected and remains a target. Without a new window for it the count
    // would stop at 1 of 2.
    part.host.windows.delete(2)
    part.host.push()
  })
  expect(await send(page, '下一项')).toMatchObject({ confirmed: 2, expected: 2 })
})

test('a second push in the same turn is refused, and so are edits in place', async () => {
  const page = await open()
  const outcomes = await page.evaluate(async () => {
    const { send, publish } = part.screens
    // Both calls happen before any await. `holdOutput` stores `pendingDelivery` synchronously and
    // starts its work a microtask later, so the second call already finds the lock taken.
    const first = send({ kind: 'quick-page', title: 'first', text: '' })
    const second = send({ kind: 'quick-page', title: 'second', text: '' }).catch(error => error.message)
    const edited = publish({ kind: 'black' })
    // Kept on `window` and not awaited here, because it may need page time that passes only after
    // this `evaluate` has returned.
    Object.assign(window, { first })
    return [await second, edited]
  })
  await passTime(page, 300)
  expect(outcomes).toEqual(['投影操作正在进行，请稍候。', false])
  expect(await page.evaluate('first.then(result => result.confirmed)')).toBe(2)
  expect(await storedLive(page)).toMatchObject({ title: 'first' })
})

test('a fault in the rest of the console does not take a confirmed frame off the screens', async () => {
  const page = await open()
  await page.evaluate(() => {
    const calls = new Set<string>()
    // Notes the call before it throws, so that the test can tell a follower that ran and failed
    // from one that was never called.
    const fail = (call: string) => () => {
      calls.add(call)
      throw new Error('broken')
    }
    const { outputState, whenChanged } = part
    whenChanged(() => outputState.sent, fail('frame'))
    whenChanged(() => outputState.pendingDelivery, fail('lock'))
    whenChanged(() => outputState.sceneActive, fail('session'))
    Object.assign(window, { calls })
  })
  expect(await send(page, '欢迎', 300)).toMatchObject({ confirmed: 2, published: 1 })
  expect(await page.evaluate('[...calls].sort()')).toEqual(['frame', 'lock', 'session'])
  expect(await storedLive(page)).toMatchObject({ title: '欢迎' })
  // `splice(0)` empties the list that `afterEach` checks, and its length shows that the faults
  // were reported, not swallowed.
  expect(opened!.errors.splice(0).length).toBeGreaterThan(0)
})

test('when no screen confirms, the previous frame is back under its old id', async () => {
  const previous: LiveState = { kind: 'quick-page', title: '之前', text: '', frameId: 'old' }
  const page = await open(previous)
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = true
  })
  // With no receipt at all the count stays 0, so the callback given to `send` never runs and
  // `published` remains 0. Both screens are listed by name, and a retry is offered.
  expect(await send(page, '新的')).toMatchObject({
    confirmed: 0,
    message: '大屏未确认画面，请检查屏幕或素材后重试。',
    missing: ['会堂', '讲台'],
    retry: true,
    published: 0,
  })
  // Equality covers the `frameId` too. Receipts name the frame they belong to, so the old picture
  // has to return as `old` and not as a new frame.
  expect(await storedLive(page)).toEqual(previous)
  expect(await page.locator('#end-scene').isVisible()).toBe(false)
})

/** Settles when a window has answered a ping: these messages take real time. */
const nextAnswer = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>(resolve => {
        // A `BroadcastChannel` does not replay messages, so this has to be listening before the
        // step whose answer it waits for.
        new BroadcastChannel('hanxing-projection-v1').onmessage = ({ data }) => data.type === 'hello' && resolve()
      }),
  )

test.each(['a retry', 'another push'])(
  '%s rebuilds a crashed window first, and no window that answers',
  async again => {
    const page = await open()
    // Neither screen confirms, but for different reasons: the first says nothing, the second is
    // stuck. Just the first may be rebuilt, which the expected list `recover 1`, `status` without
    // a `recover 2` checks below.
    await page.evaluate(() => {
      part.host.displays[0]!.silent = true
      part.host.displays[1]!.stuck = true
    })
    expect(await send(page, '欢迎')).toMatchObject({ confirmed: 0 })
    const answered = nextAnswer(page)
    await page.evaluate(isRetry => {
      const { outcome } = window as unknown as { outcome: { run(): Promise<DeliveryResult> } }
      // Emptied in place, so that the list compared at the end holds only what the second attempt
      // asked of the host.
      part.host.asked.length = 0
      part.host.displays[1]!.stuck = false
      const sent = isRetry ? outcome.run() : part.screens.send({ kind: 'quick-page', title: '欢迎', text: '' })
      Object.assign(window, { sent })
    }, again === 'a retry')
    // Page time and real time alternate: 100 ms let the delivery begin, the real wait lets a
    // window's message arrive, and 2000 ms more let the delivery finish within its limit.
    await passTime(page, 100)
    await answered
    await passTime(page, 2000)
    expect(await page.evaluate('sent.then(result => result.confirmed)')).toBe(2)
    expect(await page.evaluate(() => part.host.asked)).toEqual(['recover 1', 'status'])
    expect(await storedLive(page)).toMatchObject({ title: '欢迎' })
  },
)

test('the first push after a window has crashed brings it back', async () => {
  const page = await open()
  expect(await send(page, '欢迎', 300)).toMatchObject({ confirmed: 2 })
  await page.evaluate(() => {
    part.host.displays[0]!.silent = true
    part.host.asked.length = 0
  })
  // Long enough for several of the one-second heartbeats, so the silent window's earlier receipt
  // has gone stale and no longer passes for an answer.
  await passTime(page, 8000)
  const answered = nextAnswer(page)
  await send(page, '下一页', 100)
  await answered
  await passTime(page, 2000)
  expect(await outcome(page)).toMatchObject({ confirmed: 2 })
  expect(await page.evaluate(() => part.host.asked)).toEqual(['recover 1', 'status'])
})

test('one of two screens is enough to stay on air, and the missing one is rebuilt by itself', async () => {
  const page = await open()
  await page.evaluate(() => {
    part.host.displays[1]!.silent = true
  })
  expect(await send(page, '欢迎')).toMatchObject({
    confirmed: 1,
    expected: 2,
    message: '部分屏幕未确认 · 1/2 块',
    missing: ['讲台'],
    retry: true,
    published: 1,
  })
  // Kept to show further down that retrying one screen sends the same frame again, with its id,
  // and leaves the stored state as it was.
  const live = await storedLive(page)
  await page.click('#show-live')
  await page.click('.screen-status > summary')
  expect(await page.locator('.screen-status').innerText()).toContain('主投影 · 讲台')
  await page.evaluate('part.host.asked.length = 0')
  await page.getByRole('button', { name: '重试此屏' }).click()
  // Each poll has to move the page's clock itself, or the retry would stand still between two
  // looks.
  const outcome = async () => {
    await passTime(page, 200)
    return page.locator('.screen-status-feedback').innerText()
  }
  await expect.poll(outcome).toBe('已上屏 · 2 块屏幕')
  // The test never resets `silent`; the second screen answers because its window was rebuilt. The
  // first screen is left alone.
  expect(await page.evaluate(() => part.host.asked)).toEqual(['recover 2', 'status'])
  expect(await storedLive(page)).toEqual(live)
  expect(await page.locator('.screen-status > summary').innerText()).toBe('投影屏幕均已确认')
  // The windows were not open for a moment: what the operator looks at is still there.
  expect(await page.locator('.screen-status-feedback').isVisible()).toBe(true)
  expect(await page.locator('#monitor-preview-panel').innerText()).toBe('欢迎')

  await page.evaluate(() => {
    part.host.displays[1]!.silent = true
  })
  // The rebuilt window has fallen silent again. Once its receipt is too old, the status names the
  // screen and the earlier success message has to go.
  await passTime(page, 8000)
  await page.getByText('待确认：主投影').waitFor()
  expect(await page.locator('.screen-status-feedback').isVisible()).toBe(false)
})

test('nobody waits for a screen that is unplugged, before the push or meanwhile', async () => {
  const page = await open()
  await page.evaluate(async () => {
    // With a saved selection, a screen that is unplugged later still counts as intended, so the
    // result reads 1 of 2 and not 1 of 1.
    await window.projectionWindowControl.saveSelection([1, 2])
    part.host.displays[1]!.silent = true
  })
  // Still pending: screen 1 has confirmed, which set `published`, while screen 2 is connected and
  // silent.
  expect(await send(page, '欢迎', 300)).toEqual({ published: 1 })
  await page.evaluate(() => {
    part.host.displays[1]!.connected = false
    part.host.push()
  })
  const partly = { confirmed: 1, expected: 2, message: '部分屏幕未确认 · 1/2 块', missing: ['讲台'], retry: true }
  // `confirmFrame` looks again at least every 60 ms and doesn't wait for a disconnected target, so
  // 200 ms are enough to settle with 1 of 2.
  await passTime(page, 200)
  expect(await outcome(page)).toMatchObject(partly)
  expect(await send(page, '下一页', 300)).toMatchObject(partly)
})

test('a chosen screen that comes back under another number while a push runs still counts', async () => {
  const page = await open()
  await page.evaluate(async () => {
    await window.projectionWindowControl.saveSelection([1, 2])
    part.host.displays[1]!.silent = true
  })
  expect(await send(page, '欢迎', 300)).toEqual({ published: 1 })
  await page.evaluate(() => {
    // Display, selection and window all move from 2 to 9. The running delivery still holds 2 in
    // its targets and has to follow the change, which it can because it passes them through
    // `stillIntended` on each round.
    Object.assign(part.host.displays[1]!, { id: 9, silent: false })
    part.host.selection![1]!.id = 9
    part.host.windows.delete(2)
    part.host.open(9)
    part.host.push()
    part.host.answer()
  })
  await passTime(page, 200)
  expect(await outcome(page)).toMatchObject({ confirmed: 2, expected: 2, missing: [] })
})

test('without a display, and with a window that does not open, nothing changes on the screens', async () => {
  const page = await open()
  await page.evaluate(() => part.host.failures.set('show', '屏幕已断开'))
  expect(await send(page, '欢迎', 300)).toMatchObject({ error: '屏幕已断开' })
  // The host's own error reaches the caller unchanged, and the new frame is not left in storage.
  expect(await storedLive(page)).toBeNull()
  await page.evaluate(() => {
    for (const display of part.host.displays) display.connected = false
    part.host.push()
  })
  expect(await send(page, '欢迎', 300)).toMatchObject({ error: '请先选择投影屏幕。' })
})

test('without the projector of the session nobody gets the screens, and the host is asked for no window', async () => {
  const page = await open()
  await page.evaluate(() => void window.projectionWindowControl.saveSelection([1]))
  await send(page, '欢迎', 300)
  // As a reload of the console in the middle of a test leaves it.
  await page.evaluate(() => void part.screens.send({ kind: 'quick-page', title: '测试', text: '', screenTest: true }))
  await passTime(page, 300)
  // The raw text is compared, not the parsed state, so that even rewriting the same frame with
  // another detail would be noticed.
  const readText = () => page.evaluate(() => localStorage.getItem('hanxing-live-v1'))
  const before = await readText()
  await page.evaluate(() => {
    const { host } = part
    host.displays[0]!.connected = false
    host.windows.clear()
    host.status = 'closed'
    host.push()
    host.asked.length = 0
  })
  await passTime(page, 100)

  const refusal = '已断开：会堂'
  // `holdOutput` refuses before it takes the lock or starts the work, so nothing is stored and the
  // callback never runs.
  expect(await send(page, '下一页', 300)).toEqual({ error: refusal, published: 0 })
  await page.evaluate(() => part.screens.show())
  expect(await page.textContent('#projection-display-feedback')).toBe(refusal)
  expect(await page.evaluate(() => part.runOutputCheck().catch(error => error.message))).toBe(refusal)
  // The test frame is still in storage, but with its projector gone it must not be reported as a
  // test in progress.
  expect(await page.evaluate(async () => (await part.inspectOutputReadiness()).testing)).toBe(false)
  expect([await readText(), await page.evaluate(() => part.host.asked)]).toEqual([before, []])
})

test('ending the session stops a delivery, puts its previous frame back and closes the windows', async () => {
  const page = await open()
  await page.evaluate(() => part.save(part.noticeKey, { text: '请移车', visible: true }))
  await send(page, '欢迎', 300)
  const before = await storedLive(page)
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = true
  })
  // After 100 ms the silent screens still have most of their 4000 ms left, so the session is ended
  // in the middle of this delivery.
  await send(page, '来不及', 100)
  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  await passTime(page, 200)
  // Ending the session makes the frame count as no longer live, so `confirmFrame` throws the error
  // for a replaced delivery instead of returning a count.
  await expect.poll(() => outcome(page)).toMatchObject({ error: '本次发送已被新的投屏操作替换。' })
  await expect.poll(() => page.locator('#end-scene').isVisible()).toBe(false)
  await page.waitForSelector('#show-live:focus')
  expect(await storedLive(page)).toEqual(before)
  const [status, record] = await page.evaluate(() => [part.host.status, part.outputState.sceneRecord])
  expect([status, record]).toMatchObject(['closed', { active: false, ppt: null, ended: true }])
  // The notice is a setting of its own and has to survive the end of the session.
  const notice = await page.evaluate(() => part.read(part.noticeKey, null))
  expect(notice).toEqual({ text: '请移车', visible: true })

  // The last frame stays stored: editing it behind closed windows must not open a session.
  expect(await page.evaluate(() => part.screens.publish({ kind: 'quick-page', title: '改', text: '' }))).toBe(true)
  expect(await page.evaluate(() => part.outputState.sceneActive)).toBe(false)

  // Whoever opens the windows has it on the screens again, and must be able to end it.
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = false
  })
  await page.getByText('投影窗口未打开').first().click()
  await passTime(page, 1500)
  await expect.poll(() => page.locator('#end-scene').isVisible()).toBe(true)
  expect(await page.locator('#scripture-push-temporary').isVisible()).toBe(true)
})

test('a film waits for the screen that sounds, and no more than moments for one in trouble', async () => {
  const page = await open()
  const sendFilm = (isStuck: boolean) =>
    page.evaluate(isStuck => {
      part.host.displays[0]!.stuck = isStuck
      void part.screens.send({ kind: 'video', mediaId: 'film', title: '', playing: true, time: 0 })
    }, isStuck)
  // Gives the start relative to this call, or undefined while the film has not started. `sent`
  // comes from the page's `Date.now`, the clock that `passTime` moves.
  const startedAfter = async (ms: number) => {
    const sent = await page.evaluate(() => Date.now())
    await passTime(page, ms)
    const { startedAt } = await storedLive(page)
    return startedAt && startedAt - sent
  }
  await sendFilm(false)
  expect(await startedAfter(300)).toBeLessThan(300)
  // The next one comes later in the service.
  await passTime(page, 5000)
  await sendFilm(true)
  // Not started 600 ms after the push. The next line measures from here, so its bound of 2000
  // means at most about 2600 ms after the push, well before the 4000 ms limit.
  expect(await startedAfter(600)).toBeUndefined()
  expect(await startedAfter(3000)).toBeLessThan(2000)
})

test('after a power cut the frame that was sent last is live, not the one that the browser had got to write', async () => {
  const page = await open()
  const readText = () => page.evaluate(() => localStorage.getItem('hanxing-live-v1')!)
  const restore = (written: string) =>
    page.evaluate(written => {
      localStorage.setItem('hanxing-live-v1', written)
      // When `restoreLive` has nothing to put back, the answer is what storage holds then: null if
      // the written frame was removed.
      return part.restoreLive() ?? localStorage.getItem('hanxing-live-v1')
    }, written)

  // The first frame ever, which no screen has shown.
  const setSilent = (silent: boolean) =>
    page.evaluate(silent => {
      for (const display of part.host.displays) display.silent = silent
    }, silent)
  await setSilent(true)
  await send(page, '没有显示', 300)
  const withdrawn = await readText()
  // Passes the 4000 ms limit, so the unconfirmed frame is withdrawn. Its text, written back
  // afterwards, must not bring it to life again.
  await passTime(page, 5000)
  expect(await restore(withdrawn)).toBeNull()
  await setSilent(false)

  await send(page, '第一', 300)
  const old = await readText()
  await send(page, '第二', 1000)
  expect(await restore(old)).toMatchObject({ title: '第二' })
  // Its copy had not been saved yet.
  await send(page, '第三', 100)
  expect(await restore(await readText())).toMatchObject({ title: '第三' })
  // Another page has written its frame since.
  const { write: _, ...other } = JSON.parse(old)
  expect(await restore(JSON.stringify({ ...other, title: '别的页面' }))).toMatchObject({ title: '别的页面' })
  expect(await restore('')).toMatchObject({ title: '第二' })
})

test('an old frame that a scrolling window writes over the new one is taken off again', async () => {
  const page = await open()
  await send(page, '第一', 300)
  const old = await storedLive(page)
  await send(page, '第二', 300)
  const current = await storedLive(page)

  // Another window of the origin, whose process still read the old frame when its reader scrolled.
  const other = await page.context().newPage()
  // The same origin shares `localStorage`, and the browser sends the `storage` event to the other
  // documents, not to the one that wrote. The write therefore has to come from a second page.
  await other.goto('http://localhost/')
  const write = (state: object) =>
    other.evaluate(text => localStorage.setItem('hanxing-live-v1', text), JSON.stringify(state))
  await write({ ...old, scroll: 0.4 })
  await expect.poll(() => storedLive(page)).toEqual(current)
  expect(await page.evaluate(() => part.outputState.sent?.frameId)).toBe(current.frameId)

  // A scroll of the frame on air, and a frame that the console does not know, are taken over.
  await write({ ...current, scroll: 0.7 })
  await expect.poll(() => page.evaluate(() => part.outputState.sent?.scroll)).toBe(0.7)
  await write({ ...current, frameId: 'unknown' })
  await expect.poll(() => page.evaluate(() => part.outputState.sent?.frameId)).toBe('unknown')
})

test('the passages of a service are remembered, the newest five', async () => {
  const page = await open()
  const titles = await page.evaluate(() => {
    // After 1 to 5 the repeated 2 moves to the end, giving 1, 3, 4, 5, 2. Then 6 makes six entries
    // and the oldest, 1, drops out.
    for (const number of [1, 2, 3, 4, 5, 2, 6]) {
      const verse = { id: 'PSA', bookName: '诗篇', chapter: 23, number } as Verse
      part.rememberPassage({ ranges: [{ from: number, to: number }], groups: [[verse]], bibleVersion: 'cuvs' })
    }
    return [...part.outputState.sceneScripture.values()].map(passage => passage.title)
  })
  expect(titles).toEqual(['诗篇 23:3', '诗篇 23:4', '诗篇 23:5', '诗篇 23:2', '诗篇 23:6'])
})

const slide: PresentationFrame = { kind: 'presentation', deckId: 'd', revision: 'r', title: '', page: 2, pages: 9 }
const playing = { mediaIndex: 0, mediaTriggered: true, mediaPlaying: true, mediaTime: 12, mediaStartedAt: 500 }
/**
 * Has no `step`. The case below that sends `step: 1` expects a fresh start as the same step, so a
 * missing step counts as the first.
 */
const live: LiveState = { ...slide, ...playing, frameId: 'f' }

const score = { kind: 'hymn', songId: 's', songRevision: '', title: '', format: 'staff' } as const

/** Opens the windows and answers the stored frame. */
async function reopen(page: Page) {
  await page.click('#open-projector')
  await expect.poll(() => page.evaluate(() => part.outputState.desktopState.status)).toBe('visible')
  return storedLive(page)
}

test.each<[string, Frame, StorageSpace, string, unknown]>([
  ['page', live, 'presentations', 'd', { deckId: 'd', revision: 'r', slides: [{}, {}] }],
  ['film', { kind: 'video', mediaId: 'm', title: '', playing: false }, 'mediaFiles', 'm', 'film'],
  ['score', { ...score, sections: [{ image: 'page' }] }, 'hymnScores', 'page', 'score'],
])('windows that open again show the last %s only while the library has it', async (_, frame, space, key, record) => {
  const page = await open({ ...frame, frameId: 'f' } as LiveState)
  await page.evaluate(([space, key, record]) => part.storage.write(access => access.put(space, key, record)), [
    space,
    key,
    record,
  ] as const)
  expect(await reopen(page)).toMatchObject({ frameId: 'f' })
  await page.evaluate(
    async ([space, key]) => {
      // The record goes while the windows still show the frame; its absence matters at the next
      // opening, when the stored frame is dropped.
      await part.storage.write(access => access.delete(space, key))
      await window.projectionWindowControl.close()
      part.host.push()
    },
    [space, key] as const,
  )
  expect(await reopen(page)).toBeNull()
})

test('a shipped score, of which the library has nothing, is still on the screens when they open again', async () => {
  // The section names a `localScore` where the library case has an `image`, so a missing library
  // record must not count against it.
  const page = await open({ ...score, sections: [{ localScore: '12-1.webp', scoreBook: 'new' }], frameId: 'f' })
  expect(await reopen(page)).toMatchObject({ frameId: 'f' })
})

test('slide media go on with another step of their page, else they start anew', async () => {
  const cases: [string, Partial<PresentationFrame>, object][] = [
    ['another step of the page keeps the position', { step: 2 }, playing],
    ['another page starts anew', { page: 3 }, { mediaPlaying: true, mediaTime: 0, mediaStartedAt: 900 }],
    ['the same step again starts anew', { step: 1 }, { mediaPlaying: true, mediaTime: 0, mediaStartedAt: 900 }],
    ['another medium starts anew', { step: 2, mediaIndex: 1 }, { mediaIndex: 1, mediaTime: 0, mediaStartedAt: 900 }],
    [
      'a state with its own clock stays',
      { step: 2, mediaStartedAt: 7, mediaTime: 3 },
      { mediaStartedAt: 7, mediaTime: 3 },
    ],
  ]
  const page = await open()
  const states = cases.map(([, change]) => ({ ...slide, ...change }))
  const next = await page.evaluate(([states, live]) => states.map(state => part.withSlideMedia(state, live, 900)), [
    states,
    live,
  ] as const)
  // The case's name is passed to `expect`, so a failure in the loop tells which case it was.
  for (const [index, [name, , expected]] of cases.entries()) expect(next[index], name).toMatchObject(expected)
})

test('slide media start when they are delivered, unless the page only moves on; a film waits for its screens', async () => {
  const video = { kind: 'video', mediaId: 'v', title: '', startedAt: 1 } as const
  const frames = [
    { ...video, playing: true },
    { ...video, playing: false },
    { ...slide, ...playing, page: 3 },
    { ...slide, ...playing, step: 2 },
  ]
  const page = await open()
  const starts = await page.evaluate(
    ([frames, live]) =>
      frames.map(frame => {
        const next = part.startingNow(frame, live, 900)
        return next.kind === 'video' ? next.startedAt : next.kind === 'presentation' && next.mediaStartedAt
      }),
    [frames, live] as const,
  )
  // In order: a playing film loses its start time until its screens are ready, a paused one keeps
  // its 1, page 3 after live page 2 starts at the given 900, and another step of page 2 keeps the
  // running 500.
  expect(starts).toEqual([undefined, 1, 900, 500])
})
