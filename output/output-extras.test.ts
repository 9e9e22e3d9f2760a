/*
 * Drives the notice, the settings, their announcements and the projection clock in a real browser
 * page, since they depend on layout, storage, channels and media preferences. Callbacks given to
 * evaluate run in that page, where the module is reached as part; their results come back and are
 * compared here. The first five tests share one page, 1000 px wide, so a test that swaps a
 * function or emulates a preference puts it back. The clock test opens its own page and moves its
 * time by hand.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import { passTime, setClock } from '../testing/page-clock.ts'
import { pageStyles } from '../testing/page-styles.ts'
import type * as extras from './output-extras.ts'

declare const part: typeof extras

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('output/output-extras.ts', { css: pageStyles, width: 1000, height: 600 })
  page = opened.page
})
afterAll(() => expect(opened.errors).toEqual([]))

test('a notice is one clean line with known settings, whatever was stored', async () => {
  const notices = await page.evaluate(() =>
    [
      undefined,
      { text: '  请\v移车\r\n 谢  两次 ', visible: true, position: 'top', palette: 'amber', backgroundOpacity: 150 },
      { text: `${'字'.repeat(299)}🎵`, visible: 'yes', palette: 'constructor', backgroundOpacity: 42.5 },
      { text: '\u2028 \u0085', visible: true, backgroundOpacity: -3 },
    ].map(part.normalizeNotice),
  )
  const standard = { text: '', visible: false, position: 'bottom', broadcast: false, palette: 'charcoal' }
  // Line breaks become one space, but the inner double space stays. Opacity 150 is clamped to 100
  // and -3 to 0, while the fraction 42.5 gives the default 90. The third text has 301 UTF-16
  // units, and its emoji goes as a whole, leaving no half pair. The inherited name constructor is
  // no palette, 'yes' is not true, and a notice without text is not visible.
  expect(notices).toEqual([
    { ...standard, backgroundOpacity: 90 },
    {
      ...standard,
      text: '请 移车 谢  两次',
      visible: true,
      position: 'top',
      palette: 'amber',
      backgroundOpacity: 100,
    },
    { ...standard, text: '字'.repeat(299), backgroundOpacity: 90 },
    { ...standard, backgroundOpacity: 0 },
  ])
})

test('unreadable settings read as their defaults, and a broadcast background is always a colour', async () => {
  const settings = await page.evaluate(() => {
    part.save('hanxing-projection-clock-v1', { visible: 0, size: 'huge' })
    const backgrounds = [
      {},
      { mode: 'green', color: '#123456' },
      { mode: 'custom', color: '#AbCdEf' },
      { mode: 'custom', color: 'red; background: url(x)' },
      { mode: 'transparent' },
    ]
    return { clock: part.readProjectionClock(), colors: backgrounds.map(part.broadcastBackground) }
  })
  // A visible of 0 is no boolean and reads as true. Green ignores the colour stored beside it;
  // custom keeps a hex colour with its letter case, and the string that is more than a colour
  // falls back to black.
  expect(settings).toEqual({
    clock: { visible: true, size: 'normal' },
    colors: ['#000000', '#00ff00', '#AbCdEf', '#000000', 'transparent'],
  })
})

test('a save is announced to everyone, and a failed one to nobody', async () => {
  const heard = await page.evaluate(async () => {
    const messages: unknown[] = []
    // A channel object does not hear its own messages, so a second one of the same name stands in
    // for another window.
    const other = new BroadcastChannel('hanxing-output-extras-v1')
    other.onmessage = ({ data }) => messages.push(data)
    part.noticeChanges.addEventListener('change', event => messages.push((event as CustomEvent).detail))
    const { save } = window.localPreferences
    part.save(part.noticeKey, { text: '一' })
    // This save reports its failure as a result; part.save has to turn that into a thrown error
    // before it tells anyone.
    window.localPreferences.save = () => ({ ok: false, error: '磁盘已满', name: 'StorageError' })
    let failure = ''
    try {
      part.save(part.noticeKey, { text: '二' })
    } catch (error) {
      failure = String(error)
    }
    window.localPreferences.save = save
    // Channel messages arrive in a later task. The wait also gives a wrong announcement of the
    // second text time to show up.
    await new Promise(done => setTimeout(done, 100))
    other.close()
    return { messages, failure, stored: part.read(part.noticeKey, null) }
  })
  expect(heard.failure).toContain('磁盘已满')
  expect(heard.stored).toEqual({ text: '一' })
  // The local event is heard first, because it is dispatched synchronously, and carries the bare
  // value; the channel message adds the key.
  expect(heard.messages).toEqual([{ text: '一' }, { key: 'hanxing-output-notice-v1', value: { text: '一' } }])
})

test('a notice shows where its role allows it, and runs only when it is too long', async () => {
  const facts = await page.evaluate(() => {
    document.body.innerHTML = ''
    const look = (role: 'audience' | 'stage' | 'broadcast', value: object) => {
      const view = part.createNoticeView(role, document.body)
      view.render({ text: '请移车', visible: true, ...value })
      const { banner } = view
      const line = banner.querySelector<HTMLElement>('.output-notice-line')!
      const fact = {
        shown: !banner.hidden,
        runs: banner.hasAttribute('data-overflow'),
        loop: Number.parseFloat(banner.style.getPropertyValue('--notice-distance')) - line.offsetWidth,
        seconds: Number.parseFloat(banner.style.getPropertyValue('--notice-duration')),
      }
      view.dispose()
      return fact
    }
    return {
      short: look('audience', {}),
      // At 1000 px the text has 32 px: 32 characters are wider than the window.
      long: look('audience', { text: '字'.repeat(32) }),
      longer: look('audience', { text: '字'.repeat(93) }),
      stage: look('stage', { broadcast: true }).shown,
      broadcast: [look('broadcast', {}).shown, look('broadcast', { broadcast: true }).shown],
      left: document.body.childElementCount,
    }
  })
  // The gap is 3 characters of 32 px, so 96 px. At 2.4 characters a second, 32 characters and the
  // gap take 35 / 2.4 s, and 93 take 96 / 2.4, which is 40 s. The short text never gets the two
  // properties, and parsing an empty value gives NaN.
  expect(facts).toEqual({
    short: { shown: true, runs: false, loop: Number.NaN, seconds: Number.NaN },
    long: { shown: true, runs: true, loop: expect.closeTo(96, 1), seconds: expect.closeTo(35 / 2.4) },
    longer: { shown: true, runs: true, loop: expect.closeTo(96, 1), seconds: expect.closeTo(96 / 2.4) },
    stage: false,
    broadcast: [false, true],
    left: 0,
  })
})

test('with reduced motion a long notice stands still and is scrolled by hand', async () => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.evaluate(() => {
    document.body.innerHTML = ''
    const view = part.createNoticeView('audience', document.body)
    Object.assign(window, { view })
    view.render({ text: '字'.repeat(60), visible: true })
  })
  const viewport = page.locator('.output-notice-viewport')
  const state = () =>
    viewport.evaluate(element => [
      element.tabIndex,
      element.scrollLeft,
      element.getAnimations({ subtree: true }).length,
    ])
  await viewport.evaluate(element => element.scrollBy(200, 0))
  expect(await state()).toEqual([0, 200, 0])
  await page.evaluate(() => (window as never as { view: extras.NoticeView }).view.render({ text: '短', visible: true }))
  // A text that fits gives up its tab stop, and the 200 px scrolled by hand are taken back.
  expect(await state()).toEqual([-1, 0, 0])
  await page.emulateMedia({ reducedMotion: 'no-preference' })
})

test('the clock turns at the whole minute, changes only new digits and makes room for a notice', async () => {
  const { page: clockPage, close } = await openPart('output/output-extras.ts', {
    css: pageStyles,
    html: '<time id="clock" class="projection-clock" hidden></time>',
  })
  // 20 seconds before the turn, so the first passTime ends exactly on the minute.
  await setClock(clockPage, new Date(2027, 0, 3, 9, 58, 40).getTime())
  await clockPage.evaluate(() => {
    part.save(part.noticeKey, { text: '请移车', visible: true, position: 'top' })
    part.startProjectionClock(document.querySelector('time')!, part.startNoticeDisplay())
  })
  const clock = clockPage.locator('#clock')
  const read = () =>
    clock.evaluate(element => [element.textContent, element.querySelectorAll('.is-updating').length] as const)
  // The first drawing marks no digit, as the clock was hidden until then. Later 09:59 replaces one
  // digit and 10:00 replaces four.
  expect(await read()).toEqual(['09:58', 0])
  await passTime(clockPage, 20_000)
  expect(await read()).toEqual(['09:59', 1])
  await passTime(clockPage, 60_000)
  expect(await read()).toEqual(['10:00', 4])
  const top = () => clock.evaluate(element => element.getBoundingClientRect().top)
  const noticeHeight = () =>
    clockPage.locator('.output-notice').evaluate(element => (element as HTMLElement).offsetHeight)
  await expect.poll(top).toBeGreaterThan(await noticeHeight())

  await clockPage.evaluate(() => {
    // Posted without being stored: the clock must obey the message itself, not its next reading of
    // the settings.
    const other = new BroadcastChannel('hanxing-output-extras-v1')
    other.postMessage({ key: 'hanxing-projection-clock-v1', value: { visible: false } })
  })
  await expect.poll(() => clock.isHidden()).toBe(true)
  await close()
})
