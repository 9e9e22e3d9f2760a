/*
 * Tests the projection at two levels. The first tests run `createFrameSync` alone, with a stored
 * text and renderers that the test answers by hand, so that frames can become ready in any order
 * or fail. The others start the whole program with a console page and two output windows of
 * different size. There `present` stores a frame, announces it on the broadcast channel and
 * gathers a receipt from each window, and the tests then measure what the windows show. Those
 * windows are shared, so each test leaves its state to the next.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import { type Program, startProgram } from '../testing/program.ts'
import { makeVerses } from '../testing/stage.ts'
import type { OutputMessage } from './messages.ts'
import { createFrameSync } from './projection/frame-sync.ts'

/**
 * Waits for a timer, which lets promise callbacks that are already due run first.
 */
const turn = (): Promise<void> => new Promise(resolve => setTimeout(resolve))

/** A stored text, and renderers that answer when the test says so. */
function openSync() {
  // One entry for each call of `render`, in the order of the calls.
  const renders: { frameId: string | undefined; answer(rendered: boolean): Promise<void> }[] = []
  const reports: (string | null)[] = []
  const store = { text: null as string | null }
  const frames = createFrameSync({
    read: () => store.text,
    render: live =>
      new Promise((resolve, reject) => {
        const answer = (rendered: boolean) => {
          if (rendered) resolve(true)
          else reject(new Error('unreadable'))
          // Whoever awaits the answer continues only after the frame sync has had time to react to
          // it.
          return turn()
        }
        renders.push({ frameId: live?.frameId, answer })
      }),
    report: frameId => reports.push(frameId),
  })
  const show = (frameId: string) => {
    store.text = JSON.stringify({ frameId, kind: 'hymn' })
    // Not awaited, because the renderer stays pending until the test answers it.
    void frames.sync()
  }
  return { frames, renders, reports, store, show }
}

test('only the newest frame is ever reported, also when an older one is ready last', async () => {
  const { frames, renders, reports, show } = openSync()
  show('early')
  // The stored frame is not drawn before `connect`.
  expect(renders, 'the console has not been heard').toEqual([])
  frames.connect()
  show('a')
  show('b')
  // A sync with the same stored frame while it is being drawn starts no second render.
  void frames.sync()
  expect(renders.map(render => render.frameId)).toEqual(['a', 'b'])
  await renders[1]!.answer(true)
  // The older frame is ready last, yet what is reported again is b and not a.
  await renders[0]!.answer(true)
  expect(reports).toEqual(['b', 'b'])
  // Back to the frame on the stage while another one is on its way over it.
  show('c')
  show('b')
  // Frame b is drawn anew although it was the last one reported, since c may already have touched
  // the stage.
  expect(renders).toHaveLength(4)
  await renders[2]!.answer(true)
  // The answer for c comes too late, as b has been asked for since, so nothing is reported.
  expect(reports).toHaveLength(2)
  // No frame counts as shown until the newest one is ready.
  expect(frames.shown()).toBeUndefined()
  await renders[3]!.answer(true)
  expect(reports).toEqual(['b', 'b', 'b'])
})

test('a frame that failed is never reported, and the one before it is drawn again', async () => {
  // In this module `console` is a page, so the global one is reached through `globalThis`. The spy
  // also keeps the expected error out of the test output.
  const told = vi.spyOn(globalThis.console, 'error').mockImplementation(() => {})
  onTestFinished(() => told.mockRestore())
  const { frames, renders, reports, store, show } = openSync()
  frames.connect()
  show('a')
  await renders[0]!.answer(true)
  expect(told).not.toHaveBeenCalled()
  show('b')
  await renders[1]!.answer(false)
  expect(told).toHaveBeenCalledWith(new Error('unreadable'))
  // The failed frame does not count as drawn, so the same stored text makes a new attempt.
  void frames.sync()
  expect(renders.map(render => render.frameId)).toEqual(['a', 'b', 'b'])
  await renders[2]!.answer(false)
  expect(reports).toEqual(['a'])
  // Frame a was reported before, but b has been tried over it, so it is rendered and reported once
  // more.
  show('a')
  await renders[3]!.answer(true)
  expect(reports).toEqual(['a', 'a'])
  store.text = 'not JSON'
  void frames.sync()
  // Text that cannot be parsed is rendered as no frame at all, and reported as null.
  expect(renders[4]!.frameId).toBeUndefined()
  await renders[4]!.answer(true)
  expect(reports.at(-1)).toBeNull()
})

let program: Program
/**
 * Hides the global `console` in the whole module.
 */
let console: Page
let outputs: Page[]

beforeAll(async () => {
  // Three screens side by side: Hall starts at 1600, where Booth ends, and Foyer at 3520, which is
  // 1600 + 1920.
  program = await startProgram({
    screens: '{0,0 1600x1000 label=Booth}{1600,0 1920x1080 label=Hall}{3520,0 1280x720 label=Foyer}',
    outputs: { Hall: 'audience', Foyer: 'audience' },
  })
  console = await program.console()
  // The windows are asked for before the test waits for two of them.
  await console.evaluate(() => window.projectionWindowControl.show())
  outputs = await program.outputs(2)
})
afterAll(() => program.close())

/** Puts a frame on air as the console does; answers with the receipts that came within the time. */
function present(live: LiveState, waitMs = 15_000): Promise<Extract<OutputMessage, { type: 'applied' }>[]> {
  // The function runs in the page and sees nothing of this module, so its values are handed over
  // as arguments.
  return console.evaluate(
    async ([live, waitMs]) => {
      const channel = new BroadcastChannel('hanxing-projection-v1')
      const receipts = new Map<string, Extract<OutputMessage, { type: 'applied' }>>()
      const answered = new Promise<void>(resolve => {
        // The time limit settles the promise as well, so missing receipts give a shorter list and
        // not an error.
        setTimeout(resolve, waitMs)
        channel.onmessage = ({ data }: MessageEvent<OutputMessage>) => {
          // Kept by window, so a window that answers twice counts once.
          if (data.type === 'applied' && data.frameId === live.frameId) receipts.set(data.windowId, data)
          if (receipts.size === 2) resolve()
        }
      })
      // The sync message carries no frame, so the frame must be stored before the message is sent.
      localStorage.setItem('hanxing-live-v1', JSON.stringify(live))
      channel.postMessage({ type: 'sync' })
      await answered
      channel.close()
      // The widest comes first, which puts Hall before Foyer whichever answered sooner.
      return [...receipts.values()].sort((a, b) => b.width - a.width)
    },
    [live, waitMs] as const,
  )
}

const passage: LiveState = { kind: 'scripture', frameId: 'passage', groups: [makeVerses(1, 12, { repeat: 4 })] }
const headings = (): Promise<string[]> =>
  Promise.all(outputs.map(page => page.locator('#output .stage-ref').innerText()))

test('every screen shows the frame and says so with its size', async () => {
  const receipts = await present(passage)
  expect(receipts).toMatchObject([
    { frameId: 'passage', width: 1920, height: 1080 },
    { frameId: 'passage', width: 1280, height: 720 },
  ])
  expect(await headings()).toEqual(['约翰福音 1:1–12', '约翰福音 1:1–12'])
  expect(await outputs[0]!.locator('#projection-wait').isVisible()).toBe(false)
})

test('a long title breaks before it comes under the clock', async () => {
  const readGaps = () =>
    Promise.all(
      outputs.map(page =>
        page.evaluate(() => {
          // A range measures the text itself, while the heading's own box may be wider than its
          // words.
          const title = document.createRange()
          title.selectNodeContents(document.querySelector('.stage-ref')!)
          const clock = document.querySelector('#projection-clock')!.getBoundingClientRect()
          return clock.left - title.getBoundingClientRect().right
        }),
      ),
    )
  const titles = [32, 34, 36, 38, 40].map(length => '晨'.repeat(length))
  // The last title is 120 letters without a space, so it can only break inside the word.
  for (const title of [...titles, 'Hallelujah'.repeat(12)]) {
    const sections = [{ lines: ['清晨的光照亮山岗'] }]
    const song = { kind: 'hymn', songId: 'custom:1', format: 'lyrics', title, sections } as const
    await present({ ...song, frameId: title } as LiveState)
    for (const gap of await readGaps()) expect(gap, title).toBeGreaterThan(0)
  }
})

test('the screens follow the one on which somebody scrolls, and do not answer each other', async () => {
  await present(passage)
  await outputs[0]!.keyboard.press('ArrowDown')
  await outputs[0]!.keyboard.press('ArrowDown')
  const readProgress = (): Promise<number[]> =>
    Promise.all(
      outputs.map(page =>
        page.evaluate(() => {
          // The share of the way that can be scrolled, from 0 to 1, which makes windows of
          // different size comparable.
          const viewport = document.querySelector('.stage-scroll-viewport')!
          return viewport.scrollTop / (viewport.scrollHeight - viewport.clientHeight)
        }),
      ),
    )
  const readStored = () => console.evaluate(() => JSON.parse(localStorage.getItem('hanxing-live-v1')!))
  // Until the browser has told of the scrolling, its position is not yet the reader's.
  await expect.poll(async () => (await readStored()).scroll === (await readProgress())[0]).toBe(true)
  const [scrolled] = await readProgress()
  expect(scrolled).toBeGreaterThan(0.05)
  await expect.poll(async () => (await readProgress())[1]).toBeCloseTo(scrolled!, 2)
  // Gives an answer from the second screen time to arrive, were there one. The exact comparison
  // below would then notice the smallest shift.
  await outputs[1]!.waitForTimeout(300)
  const progress = await readProgress()
  expect(progress[0], 'no screen answers the other').toBe(scrolled)
  expect(await readStored()).toMatchObject({ frameId: 'passage', scroll: progress[0] })
})

test('the words follow a display that changes its size', async () => {
  await present(passage)
  const [page] = outputs
  const height = async () => (await page!.locator('.stage-text').first().boundingBox())!.height
  const before = await height()
  // Half of 1920 × 1080 in both directions, so the text should be half as high.
  await page!.setViewportSize({ width: 960, height: 540 })
  await expect.poll(height).toBeCloseTo(before / 2, 0)
  await page!.setViewportSize({ width: 1920, height: 1080 })
  await expect.poll(height).toBeCloseTo(before, 0)
})

test('nothing on a screen can be marked', async () => {
  await present(passage)
  const [page] = outputs
  const verse = page!.locator('.stage-text').nth(1)
  const selected = () => page!.evaluate(() => getSelection()!.toString())
  // Three ways of marking are tried in turn: a double click, dragging the mouse and the select-all
  // key.
  await verse.dblclick()
  expect(await selected()).toBe('')
  const { x, y, width } = (await verse.boundingBox())!
  await page!.mouse.move(x + 10, y + 20)
  await page!.mouse.down()
  await page!.mouse.move(x + width - 10, y + 100, { steps: 4 })
  await page!.mouse.up()
  expect(await selected()).toBe('')
  await page!.keyboard.press('Control+A')
  expect(await selected()).toBe('')
})

test('a click on the picture and a key draw no frame round the verse', async () => {
  const [output] = outputs as [Page]
  await present({ ...passage, frameId: 'clicked' })
  const text = output.locator('.stage-scroll-viewport')
  const before = await text.screenshot()
  await text.click()
  // A key pressed after a click can make the browser show its focus ring, which the click alone
  // would not.
  await output.keyboard.press('b')
  expect((await text.screenshot()).equals(before)).toBe(true)
})

test.each(['bottom', 'top'])('a notice at the %s covers no text', async position => {
  const showNotice = (visible: boolean) => {
    const notice = JSON.stringify({ text: '请移车', visible, position })
    // Passed as text, so that the page resolves the import by its own address.
    return console.evaluate(`import('/output-extras.js').then(extras => extras.save(extras.noticeKey, ${notice}))`)
  }
  /** How far text reaches over the free part of each screen, or below the end of its own place. */
  const readCovered = () =>
    Promise.all(
      outputs.map(page =>
        page.evaluate(() => {
          const notice = document.querySelector('.output-notice')!.getBoundingClientRect()
          // A notice that starts below the top edge is the lower one and leaves the space above
          // it; otherwise the space below it is free.
          const [top, bottom] = notice.top > 0 ? [0, notice.top] : [notice.bottom, innerHeight]
          const texts = [...document.querySelectorAll('#output :is(h1, .stage-text, .hymn-line, .stage-quick-copy)')]
          const boxes = texts.map(text => text.getBoundingClientRect())
          const end = document.querySelector('.stage-scroll-viewport')?.getBoundingClientRect().bottom ?? bottom
          // Without a notice or any text the check would pass for nothing, so the result is made
          // too large to pass.
          if (!notice.height || !boxes.length) return Number.POSITIVE_INFINITY
          // The largest overhang in pixels. With the free part ending at 900, a line that ends at
          // 905 gives 5, and one that ends at 880 gives −20.
          return Math.max(...boxes.map(box => Math.max(top - box.top, box.bottom - Math.min(bottom, end))))
        }),
      ),
    )
  const lines = Array.from({ length: 8 }, () => '清晨的光照亮山岗')
  const song = { songId: 's', songRevision: '', title: '晨光颂', format: 'lyrics' as const, sections: [{ lines }] }
  const frames: LiveState[] = [
    // Full to its last line.
    { frameId: `full ${position}`, kind: 'scripture', groups: [makeVerses(1, 7, { repeat: 2 })] },
    { frameId: `song ${position}`, kind: 'hymn', ...song, lyricPage: 0 },
    { frameId: `full song ${position}`, kind: 'hymn', ...song, lyricPage: 0, lyricStyle: { lines: 8 } },
    { frameId: `page ${position}`, kind: 'quick-page', title: '家事报告', text: lines.concat(lines).join('\n') },
  ]
  for (const frame of frames) {
    await present(frame)
    // The notice comes after the frame is drawn, so text already on the screen has to make room.
    await showNotice(true)
    await expect.poll(async () => Math.max(...(await readCovered()))).toBeLessThan(2)
    await showNotice(false)
  }
})

/** Waits until both windows have told that they live. */
const ping = () =>
  console.evaluate(async () => {
    const channel = new BroadcastChannel('hanxing-projection-v1')
    const heard = new Set<string>()
    await new Promise<void>(resolve => {
      channel.onmessage = ({ data }: MessageEvent<OutputMessage>) => {
        if (data.type === 'hello') heard.add(data.windowId)
        if (heard.size === 2) resolve()
      }
      // Sent only after the listener is in place, so that no answer is missed.
      channel.postMessage({ type: 'ping' })
    })
    channel.close()
  })

test('a frame that cannot be drawn gets no answer, though a ping does, and the one before it comes back', async () => {
  await present(passage)
  const missing = { kind: 'quick-page', frameId: 'missing', title: '图片', text: '', imageId: 'gone' } as const
  // No receipt can end the wait early here, so it lasts the full 1500 milliseconds; hence the
  // shorter limit.
  expect(await present(missing, 1500)).toEqual([])
  for (const name of ['Hall', 'Foyer']) {
    expect(program.errors()).toMatch(new RegExp(`${name}.* audience 画面无法显示 quick-page`))
  }
  // Never settles unless both windows answer, so a window that stopped with the failed frame would
  // let the test time out.
  await ping()
  expect(await present(passage)).toHaveLength(2)
  expect(await headings()).toEqual(['约翰福音 1:1–12', '约翰福音 1:1–12'])
})

// Must stay the last test that uses the second window: it is left on another role, with its script
// blocked.
test('a broadcast window shows what lies behind it until its page knows the background', async () => {
  const page = outputs[1]!
  // Blocked before the page loads, so only its markup and styles decide the background.
  await page.route('**/projection.js', route => route.abort())
  await page.goto(page.url().replace('role=audience', 'role=broadcast'))
  const backgrounds = await page.evaluate(() =>
    [document.documentElement, document.body, document.querySelector('#output')!].map(
      element => getComputedStyle(element).background,
    ),
  )
  // All three lie over one another, so a single one with a colour or an image would hide what is
  // behind the window.
  for (const background of backgrounds) expect(background).toMatch(/^rgba\(0, 0, 0, 0\) none/)
})
