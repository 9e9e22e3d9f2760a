/*
 * Runs the whole program with one console and three output screens, and checks what the windows
 * really show after a push, a scroll, a hang, a reload and the end of the session. The tests drive
 * the console through its page or through the exposed `parts`, then compare the output windows
 * with the live state. They share one program and run in order: each begins with the screens, the
 * session and the stored frame that the one before it left. A test that disturbs a window or
 * reloads the console therefore has to leave both usable for the next.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ConsoleParts, openExposed } from '../testing/console-parts.ts'
import { hang, type Program, startProgram } from '../testing/program.ts'

declare const parts: ConsoleParts

/**
 * Both are shared by all tests. The last test starts the program again and puts the new console
 * page in `page`.
 */
let program: Program
let page: Page

/** The booth's own display, and three that show the output, each in a process of its own. */
beforeAll(async () => {
  // The screens stand side by side without a gap: 1440 + 1280 = 2720, and 2720 + 1024 = 3744. Side
  // has another shape than the other two, so the same text breaks and scrolls differently there.
  program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1024x768 label=Side}{3744,0 1280x720 label=Gallery}',
    outputs: { Hall: 'audience', Side: 'audience', Gallery: 'audience' },
    exposed: true,
  })
  page = await openExposed(program)
})
afterAll(() => program.close())

/** Other work on the machine may slow the windows down. */
const soon = { timeout: 15_000 }

/**
 * Forty verses numbered 1 to 40, too long for one screen. Later tests count them and look for
 * their book and chapter on the stage.
 */
const verses = Array.from({ length: 40 }, (_, index) => ({
  id: 'PSA',
  bookName: '诗篇',
  chapter: 119,
  number: index + 1,
  text: '行为完全、遵行耶和华律法的，这人便为有福。遵守他的法度、一心寻求他的，这人便为有福。',
  language: 'zh-CN',
}))

/** A passage that is longer than a screen, sent as the push button sends it. */
async function send(title: string, from = 0) {
  // `from` leaves out that many verses at the start: 3 begins with verse 4.
  return page.evaluate(
    async ([title, groups]) => {
      const result = await parts.screens.send({ title, groups, scroll: 0 } as never)
      // A function can't leave the page, so `retry` stays on its window, where a reload loses it,
      // and the test gets only whether there is one.
      Object.assign(window, { retry: result.retry })
      return { ...result, retry: result.retry !== undefined }
    },
    [title, [verses.slice(from)]] as const,
  )
}

/**
 * Takes `retry` out of the new result as well, for the same reason. The script is a string because
 * the compiler doesn't know this global.
 */
const retry = () => page.evaluate('retry().then(({ retry, ...result }) => result)')
const liveState = () => page.evaluate(() => parts.outputState.sent!)

test('a push reaches every screen, and a scroll on one moves the others', async () => {
  expect(await send('第一')).toMatchObject({ confirmed: 3, expected: 3, missing: [], retry: false })
  const [hall, side] = await program.outputs(3)
  const viewport = '.stage-scroll-viewport'
  await hall!.locator(viewport).evaluate(element => element.scrollTo(0, element.scrollHeight / 2))
  const offset = () => side!.locator(viewport).evaluate(element => element.scrollTop)
  // Side was not touched, so its movement shows that the scroll on Hall has travelled. The next
  // check is for the console's own copy of it.
  await expect.poll(offset, soon).toBeGreaterThan(100)
  await expect.poll(async () => (await liveState()).scroll, soon).toBeGreaterThan(0.2)
})

test('a long text is led on until every screen, whatever its shape, has shown each verse', async () => {
  await send('长诗')
  const outputs = await program.outputs(3)
  // One set for each screen, so a verse that stays visible over several steps counts once.
  const seen = outputs.map(() => new Set<number>())
  const read = async () => {
    for (const [index, output] of outputs.entries()) {
      const whole = await output.locator('.stage-scroll-viewport').evaluate(viewport => {
        const { top, bottom } = viewport.getBoundingClientRect()
        // A verse counts only when it is whole within the viewport, give or take a quarter of the
        // font size: 10 pixels at a size of 40.
        const room = Number.parseFloat(getComputedStyle(viewport.firstElementChild!).fontSize) / 4
        return [...viewport.querySelectorAll('.stage-text')].flatMap((verse, index) => {
          const box = verse.getBoundingClientRect()
          return box.top > top - room && box.bottom < bottom + room ? [index + 1] : []
        })
      })
      for (const verse of whole) seen[index]!.add(verse)
    }
  }
  const more = page.locator('#assistant-more-below')
  const place = () => outputs[1]!.locator('.stage-scroll-viewport').evaluate(({ scrollTop }) => scrollTop)
  if (!(await page.isVisible('#live-assistant'))) await page.click('#workbench-toggle')
  await more.waitFor()
  // Reads before each press, since the press may move verses off the screen. The wait for Side to
  // move keeps the next round from reading the old place.
  while (await more.isEnabled()) {
    await read()
    const before = await place()
    await more.click()
    await expect.poll(place, soon).toBeGreaterThan(before)
    // The console hears of it, too.
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  // Reads again until the sets are full, as the last movement may still be under way when the
  // button goes off.
  await expect
    .poll(async () => {
      await read()
      return seen.map(({ size }) => size)
    }, soon)
    .toEqual([40, 40, 40])
  // One press too many meets no row of the list.
  expect(await more.isVisible()).toBe(true)
})

test('one key takes everything off the screens, and brings it back, also after a reload of the console', async () => {
  const outputs = await program.outputs(3)
  const black = () => Promise.all(outputs.map(output => output.locator('#output').getAttribute('class')))
  // The key has to work from within a text field, too.
  await page.focus('#search')
  await page.keyboard.press('Alt+b')
  await expect.poll(black, soon).toEqual(Array(3).fill(expect.stringContaining('is-black')))
  await page.reload()
  await page.locator('#end-scene').waitFor(soon)
  await page.keyboard.press('Alt+b')
  // `allTextContents` gives an empty list while there is no title, so the poll goes on instead of
  // failing.
  await expect.poll(async () => (await outputs[0]!.locator('.stage-ref').allTextContents())[0], soon).toBeTruthy()
  // The next test calls `parts`, which the reload took away for a while.
  await page.waitForFunction('window.parts')
})

test('no new frame is lost while somebody scrolls', async () => {
  const [hall] = await program.outputs(3)
  await hall!.evaluate(() => {
    let offset = 0
    setInterval(() => {
      // Moves on by 37 pixels every 8 ms and wraps at 900: after 888 comes 925 % 900 = 25.
      offset = (offset + 37) % 900
      document.querySelector('.stage-scroll-viewport')?.scrollTo(0, offset)
    }, 8)
  })
  for (let number = 1; number <= 12; number++) {
    // Each push leaves out one verse more, so that no two of them carry the same text.
    const { frameId, confirmed } = await send(`第 ${number} 次`, number)
    expect(confirmed, `push ${number}`).toBeGreaterThan(0)
    // A scroll that wrote an older frame back would show here as another id.
    expect((await liveState()).frameId, `push ${number}`).toBe(frameId)
  }
  // Ends the timer, which would go on scrolling Hall in the tests that follow.
  await hall!.reload()
})

test('a window that hangs leaves the push partly confirmed, and only that window is rebuilt', async () => {
  // After a push that all have shown, the next one doesn't look for silent windows first.
  await expect.poll(async () => (await send('之前')).confirmed, soon).toBe(3)
  const before = await program.outputs(3)
  await hang(before[1]!)
  const sent = await send('有一块没有显示')
  // Two of three is enough to keep the frame on air. The retry then recovers that frame and
  // doesn't send a new one, which the unchanged `frameId` below proves.
  expect(sent).toMatchObject({ confirmed: 2, expected: 3, retry: true })
  expect(sent.missing).toEqual([expect.stringContaining('Side')])
  expect(await retry()).toMatchObject({ confirmed: 3, expected: 3, frameId: sent.frameId })
  const after = await program.outputs(3)
  // A rebuilt window has another address, so only the middle one, Side, may differ.
  expect(after.map((output, position) => output.url() === before[position]!.url())).toEqual([true, false, true])
})

test('when no window can show the frame, all go back to the previous one', async () => {
  await send('之前')
  const { frameId } = await liveState()
  const failed = await page.evaluate(async () => {
    // No screen can load this image, so none confirms. The delivery then returns a result with 0
    // confirmed, and doesn't throw.
    const { message, confirmed } = await parts.screens.send({
      kind: 'quick-page',
      title: '图片不见了',
      text: '',
      imageId: 'missing',
    })
    return { message, confirmed }
  })
  expect(failed).toEqual({ message: '大屏未确认画面，请检查屏幕或素材后重试。', confirmed: 0 })
  expect((await liveState()).frameId).toBe(frameId)
  for (const output of await program.outputs(3)) {
    // The id alone tells only what is stored. The text shows that the windows went back as well.
    await expect.poll(() => output.locator('.stage').innerText(), soon).toContain('诗篇 119')
  }
})

test('a reloaded console finds the frame on air and goes on with the session', async () => {
  await send('重新载入')
  const { frameId } = await liveState()
  await page.reload()
  await page.locator('#end-scene').waitFor(soon)
  await page.waitForFunction('window.parts')
  expect((await liveState()).frameId).toBe(frameId)
  await expect.poll(() => page.locator('#show-live').innerText(), soon).toBe('正在上屏')
})

test('the session ends during a delivery: the windows close and the frame before it stays stored', async () => {
  const { frameId } = await liveState()
  await page.click('#end-scene')
  // Pressed by the page itself: on a busy machine the delivery would be over before a hand from outside is there.
  await page.evaluate(async () => {
    const frame = { kind: 'quick-page', title: '来不及', text: '', imageId: 'missing' } as const
    // Not awaited, so that the end can come while the delivery is waiting. The `catch` turns the
    // failure into its message, which the test can fetch later.
    const outcome = parts.screens.send(frame).catch(error => error.message)
    Object.assign(window, { outcome })
    // Lets the delivery get under way before the end is pressed.
    await new Promise(requestAnimationFrame)
    document.querySelector<HTMLButtonElement>('#end-scene-dialog button[value="end"]')!.click()
  })
  expect(await page.evaluate('outcome')).toBe('本次发送已被新的投屏操作替换。')
  await program.outputs(0)
  await expect.poll(() => page.locator('#end-scene').isVisible(), soon).toBe(false)
  expect((await liveState()).frameId).toBe(frameId)
})

// The session before has closed the windows, so this push also has to open all three again.
test('a passage found by its place is on every screen with one key', async () => {
  await page.click('#mode-bible')
  await page.fill('#search', '诗 23 1 3')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.locator('#preview-caption').innerText(), soon).toBe('诗篇 23:1–3')
  await page.keyboard.press('Alt+Enter')
  // The line names three screens only after they have confirmed, so the outputs below can be read
  // without polling.
  await expect.poll(() => page.locator('#projection-display-feedback').innerText(), soon).toBe('已上屏 · 3 块屏幕')
  for (const output of await program.outputs(3)) {
    expect(await output.locator('.stage-ref').innerText()).toBe('诗篇 23:1–3')
  }
  expect(await page.locator('#preview-frame').getAttribute('data-state')).toBe('live')
})

test('the next screen of a song on air goes to every screen with one click, and into the preview', async () => {
  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.click('.hymn-formats > :text("歌词")')
  // `force` skips the checks of whether the list can be operated by hand.
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  await page.click('#hymn-section-send')
  await page.getByRole('button', { name: '下一屏', exact: true }).click(soon)
  const second = await page.locator('#hymn-section-pages > :nth-child(2)').innerText()
  for (const shown of [
    page.locator('#preview'),
    ...(await program.outputs(3)).map(output => output.locator('#output')),
  ]) {
    // Two pages may be there while one replaces the other. The last is the one that moves in.
    const label = () => shown.locator('.stage-scroll-viewport').last().getAttribute('data-lyric-page-label')
    await expect.poll(label, soon).toBe(second)
  }
  // The screen that moves in fits, and offers no scrolling.
  expect(await page.isVisible('#preview-scroll')).toBe(false)

  // The operator goes on from there after a reload, too.
  await page.reload()
  await page.getByText(`正在上屏 · ${second}`).waitFor(soon)
  await page.locator('#hymn-section-next.primary').waitFor(soon)
})

/**
 * Brings a passage into the preview without sending it.
 */
const follow = async (text: string) => {
  await page.fill('#search', text)
  await page.press('#search', 'Enter')
}

test('the theme passage returns to every screen by its key, and a reload finds it and the chosen one', async () => {
  const shows = (passage: string) =>
    expect
      .poll(async () => {
        const titles = (await program.outputs(3)).map(output => output.locator('.stage-ref'))
        return Promise.all(titles.map(title => title.textContent()))
      }, soon)
      .toEqual([passage, passage, passage])
  /** Until then the next push is refused. */
  const pushEnded = () => page.locator('#projection-display-feedback[data-feedback="success"]').waitFor()
  await page.click('#mode-bible')
  await follow('约 3 16 18')
  await page.getByText('设为主题经文').click()
  await page.keyboard.press('Alt+Enter')
  await shows('约翰福音 3:16–18')
  await pushEnded()

  await follow('诗篇二十三篇')
  await page.keyboard.press('Alt+Enter')
  await shows('诗篇 23:1–6')
  await pushEnded()
  // Takes the focus out of the search field before the key is pressed.
  await page.focus('.verse')
  await page.keyboard.press('Alt+t')
  await shows('约翰福音 3:16–18')

  // A choice made just before the page goes is kept too.
  await follow('诗 1 1 3')
  await page.reload()
  // The two differ on purpose: the preview holds the passage chosen last, which was never sent,
  // while the theme passage is still the one on air.
  await expect.poll(() => page.textContent('#preview-caption'), soon).toBe('诗篇 1:1–3')
  await expect.poll(() => page.textContent('#sermon-topic-action'), soon).toBe('正在上屏')
})

test('a choice made just before the window closes is there at the next start', async () => {
  await page.click('#mode-bible')
  await follow('诗 1 1 2')
  await program.act('close', 'hanxing://app/')
  // The new start has to wait until the old program is gone, and its page can't be used any more.
  await program.ended()
  program.start()
  page = await program.console()
  await expect.poll(() => page.textContent('#preview-caption'), soon).toBe('诗篇 1:1–2')
})
