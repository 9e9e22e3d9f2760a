/*
 * Runs the console in a browser page and checks the preview pane against what is stored for the
 * screens. `eachOutput` supplies the page, and its callback fills in the verses and a first
 * selection that the tests start from. A test changes the page's state or the simulated displays
 * inside `page.evaluate`, lets the page's time run on with `passTime`, then compares the DOM with
 * `storedLive`. The time has to pass before the comparison, since a push is confirmed only after
 * the displays answer.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import { eachOutput, storedLive } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'
import type { ConsoleMode } from './state.ts'

/**
 * Exists only in the browser page, so it may be used only inside functions handed to
 * `page.evaluate`; elsewhere in this file it would compile and then fail with a ReferenceError.
 */
declare const part: typeof Part

/**
 * Set by the `eachOutput` callback. The helpers read it when they are called, so they work on the
 * page opened last.
 */
let page: Page

/** An edition of thirty verses, three of them selected. */
eachOutput(async opened => {
  page = opened
  await page.evaluate(() => {
    // `mend` repeats this id and revision in its snapshot, so change them together.
    part.panelState.bibleEdition = { id: 'cuvs', title: '', language: 'zh-CN', file: '', sha256: '', revision: 6 }
    // Each verse has 64 characters, so that a long selection overflows the preview while a single
    // verse fits.
    part.panelState.verses = Array.from({ length: 30 }, (_, index) => {
      const text = '耶和华是我的牧者，我必不至缺乏。'.repeat(4)
      // `index` counts from 0 and `number` from 1: ranges in the tests use the index, captions the
      // number.
      return { id: 'PSA', bookName: '诗篇', chapter: 23, number: index + 1, text, index, language: 'zh-CN' } as Verse
    })
  })
  await select(0, 2)
})

/**
 * Both ends are included. The indexes go in as an argument because the function runs in the
 * browser and can't see variables of the test.
 */
const select = (from: number, to: number) =>
  page.evaluate(
    ([from, to]) => {
      part.panelState.selection = { start: part.panelState.verses[from]!, end: part.panelState.verses[to]! }
      // No draft ranges here, so the selection is previewed; the draft test passes its ranges
      // instead.
      part.updatePreview([])
      part.drawNow()
    },
    [from, to] as const,
  )

/**
 * For pushes whose displays answer in time. Tests that look at the moment before the answer click
 * the button themselves.
 */
async function push(): Promise<void> {
  await page.click('#push')
  await passTime(page, 300)
}
/** Other words for the first verse, in the preview. */
const mend = () =>
  page.evaluate(() => {
    const { preview } = part.panelState
    // Copied, so that the new words are in the snapshot alone and `preview.groups` keeps the
    // original ones.
    const groups = structuredClone(preview.groups)
    groups[0]![0]!.text = '改正了的经文'
    const edition = { bibleVersion: 'cuvs', scriptureRevision: 6 }
    preview.snapshot = { ranges: preview.ranges, groups, ...edition, manualEditId: 'edit' }
    part.drawNow()
  })
const frame = () => page.locator('#preview-frame').getAttribute('data-state')

test('the preview turns green only when a screen shows its passage, and back with the next selection', async () => {
  expect([await frame(), await page.locator('#preview-status').innerText()]).toEqual(['ready', '待上屏'])
  // The displays take the frame but don't confirm it. The passage is then stored as live while the
  // preview must still say `ready`.
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = true
  })
  await page.click('#push')
  await passTime(page, 300)
  expect([await frame(), (await storedLive(page)).ranges]).toEqual(['ready', [{ from: 0, to: 2 }]])
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = false
    part.host.answer()
  })
  await passTime(page, 200)
  expect([await frame(), await page.locator('#preview-status').isVisible()]).toEqual(['live', false])
  // Indexes 3 and 4 are verses 4 and 5, hence the caption 23:4–5.
  await select(3, 4)
  expect([await frame(), await page.locator('#preview-caption').innerText()]).toEqual(['ready', '诗篇 23:4–5'])
})

test('the passage leaves the preview while another mode has nothing to show', async () => {
  const show = (mode: ConsoleMode) =>
    page.evaluate(mode => {
      part.consoleState.mode = mode
      part.drawNow()
      const stage = document.querySelector<HTMLElement>('#preview')!
      // A pattern left on the stage counts as showing something, even when the words are gone.
      return stage.textContent.includes('诗篇') || stage.dataset.pattern !== undefined
    }, mode)
  for (const mode of ['presentation', 'media', 'countdown'] as const) {
    expect(await show(mode), mode).toBe(false)
    // Draws the passage again, so that the next mode also has something to clear away.
    expect(await show('bible')).toBe(true)
  }
})

test('a new selection has another pattern than the screens, and the preferred size', async () => {
  await page.click('#score-zoom-in')
  await push()
  const live = await storedLive(page)
  expect(live.textZoom).toBe(110)
  await page.evaluate(() => {
    // Set after the click on zoom, which stores 110 as the preferred size itself. The next
    // selection must then start at 90, not at the 110 on the screens.
    part.panelState.preview.preferredScriptureZoom = 90
  })
  await select(5, 6)
  const preview = await page.evaluate(() => part.panelState.preview)
  expect(preview.scriptureZoom).toBe(90)
  expect(preview.pattern).not.toBe(live.pattern)
})

test('size and scroll position of the passage on air are those of the screens', async () => {
  await select(0, 29)
  await push()
  // The preview has to count as live first; before that, zooming would change the preview alone.
  await page.locator('#projection-display-feedback', { hasText: '已上屏 · 2 块屏幕' }).waitFor()
  const { frameId } = await storedLive(page)
  await page.click('#score-zoom-in')
  const zoomed = await storedLive(page)
  // A new size is published as a new frame, so the id changes, whereas scrolling below keeps it.
  expect([zoomed.textZoom, zoomed.frameId === frameId]).toEqual([110, false])

  await passTime(page, 300)
  const text = page.locator('#preview .stage-scroll-viewport')
  await text.evaluate(text => text.scrollTo(0, 40))
  await expect.poll(async () => (await storedLive(page)).scroll).toBeGreaterThan(0)
  expect(await frame()).toBe('live')
  await text.evaluate(text => text.scrollTo(0, text.scrollHeight))
  await expect.poll(async () => (await storedLive(page)).scroll).toBe(1)
  expect((await storedLive(page)).frameId).toBe(zoomed.frameId)
  await expect.poll(() => page.locator('#next').isDisabled()).toBe(true)

  // Another passage is sized and scrolled for itself.
  await select(0, 28)
  // Verses 0 to 28 are not the passage on air, so this click resizes only the preview and the
  // stored frame stays at 110.
  await page.click('#score-zoom-out')
  expect((await storedLive(page)).textZoom).toBe(110)
})

test('the panel leads on by the screen with the most text, until its end is seen', async () => {
  await select(0, 0)
  await push()
  // Heights are in screens. The longer text, 2, hides one screen height: a step of 0.72 gives
  // 0.72, the next would give 1.44 and stops at 1. Going by the shorter text, 1.4, a single step
  // would already reach the end.
  await page.evaluate(() => {
    part.host.displays[0]!.textHeight = 1.4
    part.host.displays[1]!.textHeight = 2
    part.host.answer()
  })
  await passTime(page, 100)
  // Sent once people have read on. The preview has room for all of it, unlike their screen.
  await mend()
  const shares: unknown[] = []
  while (await page.evaluate(() => part.goesOnBelow())) {
    await page.evaluate(() => part.showTextBelow())
    shares.push((await storedLive(page)).scroll)
  }
  expect(shares).toEqual([0.72, 1])
  await push()
  // The screens still had this passage, so the mended text takes over their position. After the
  // quick page below, the same passage starts from the top.
  expect(await storedLive(page)).toMatchObject({ manualEditId: 'edit', scroll: 1 })
  // `void` keeps `evaluate` from waiting for the promise; `passTime` lets the sending run on.
  await page.evaluate(() => void part.screens.send({ kind: 'quick-page', title: '诗歌', text: '' }))
  await passTime(page, 300)
  await push()
  expect(await storedLive(page), 'read again after a song').toMatchObject({ manualEditId: 'edit', scroll: 0 })
})

test('a passage that is mended goes on where the screens stand, also after a look at another mode', async () => {
  await select(0, 29)
  await push()
  await page.locator('#projection-display-feedback', { hasText: '已上屏 · 2 块屏幕' }).waitFor()
  const text = page.locator('#preview .stage-scroll-viewport')
  // From 0 at the top to 1 at the end, the same scale as `scroll` in the stored frame.
  const place = () => text.evaluate(text => text.scrollTop / (text.scrollHeight - text.clientHeight))
  await text.evaluate(text => text.scrollTo(0, text.scrollHeight))
  await expect.poll(async () => (await storedLive(page)).scroll).toBe(1)
  await mend()
  expect(await frame()).toBe('ready')
  // The mended verse has 6 characters instead of 64, which changes the height of the text, so the
  // position needn't be exactly 1.
  expect(await place()).toBeGreaterThan(0.9)
  await page.evaluate(() => {
    // The other mode clears the stage and the passage is drawn anew, so its position can't survive
    // in the old element.
    for (const mode of ['presentation', 'bible'] as const) {
      part.consoleState.mode = mode
      part.drawNow()
    }
  })
  expect(await place()).toBeGreaterThan(0.9)
  await push()
  expect((await storedLive(page)).scroll).toBeGreaterThan(0.9)
})

test('the push needs a passage, a display and a free output', async () => {
  const usable = () => page.locator('#push').isEnabled()
  await page.evaluate(() => {
    // A display that is stuck keeps the output busy, and the push stays disabled for as long.
    part.host.displays[1]!.stuck = true
  })
  await page.press('#push', 'Enter')
  await passTime(page, 100)
  expect(await usable()).toBe(false)
  await page.evaluate(() => {
    part.host.displays[1]!.stuck = false
    part.host.answer()
  })
  await passTime(page, 300)
  expect(await usable()).toBe(true)
  // Off for a moment, it must not cost a keyboard user the place.
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('push')
  await page.evaluate(() => {
    // The passage is still selected and nothing is being sent, so the lack of displays is all that
    // disables the push.
    part.host.displays = []
    part.host.push()
  })
  await passTime(page, 100)
  expect(await usable()).toBe(false)
})

test('a push whose document is still being prepared gives way to a newer one', async () => {
  const pushIn = (...modes: ConsoleMode[]) =>
    page.evaluate(modes => {
      // All clicks happen in one call, so the later push starts while the earlier one is still
      // preparing.
      for (const mode of modes) {
        part.consoleState.mode = mode
        const button = document.querySelector<HTMLButtonElement>('#push')!
        // A disabled button ignores `click()`, and the state of the button may not suit the mode
        // just set.
        button.disabled = false
        button.click()
      }
    }, modes)
  const outcome = async () => [
    (await storedLive(page)).kind,
    await page.locator('#projection-display-feedback').innerText(),
  ]
  await page.evaluate(async () => {
    const deck = { deckId: 'deck', revision: 'r', title: '' }
    const slides = [{ title: '欢迎', body: '', theme: 'blue', layout: 'statement' }]
    await part.storage.write(access => access.put('presentations', 'deck', { ...deck, aspectRatio: '16:9', slides }))
    const state = { kind: 'presentation', ...deck, page: 1, pages: 1 }
    // Takes 400 ms of page time, which leaves room for a second push. The waits of 800 ms outlast
    // it.
    const prepareDocument = () => new Promise<void>(resolve => setTimeout(resolve, 400))
    Object.assign(part.consoleState, {
      presentation: { current: () => state, resetScene() {}, enterBroadcast() {}, followLiveProgress() {} },
      liveAssistant: { sync() {}, prepareDocument },
      mode: 'presentation',
    })
  })
  const isReady = async () => {
    // Each try of the poll has to move the page's time on by itself.
    await passTime(page, 100)
    return page.locator('#push').isEnabled()
  }
  await expect.poll(isReady).toBe(true)
  await pushIn('presentation', 'presentation')
  await passTime(page, 800)
  expect(await outcome()).toEqual(['presentation', '已上屏 · 2 块屏幕'])
  await pushIn('presentation', 'bible')
  await passTime(page, 800)
  // A stored passage has no `kind`, so `undefined` stands for scripture here.
  expect(await outcome()).toEqual([undefined, '已上屏 · 2 块屏幕'])
  await pushIn('presentation')
  // Blacks out the screens during the preparation; the slides that are ready later must not
  // replace the black.
  await page.keyboard.press('Alt+b')
  await passTime(page, 800)
  expect(await outcome()).toEqual(['black', '已上屏 · 2 块屏幕'])
})

test('the outcome of a push is told in the mode that it came from, and its effects run all the same', async () => {
  await page.click('#push')
  await page.evaluate(() => {
    // Leaves the mode before the displays have answered, so the push ends while another mode is
    // open.
    part.consoleState.mode = 'countdown'
    part.setPreviewDeliveryFeedback()
  })
  await passTime(page, 300)
  const recent = () => page.evaluate(() => part.recentEntries())
  // The passage is listed as recent although its mode was left, while its message stays hidden.
  await expect.poll(recent).toMatchObject([{ ranges: [{ from: 0, to: 2 }] }])
  expect(await page.locator('#projection-display-feedback').isVisible()).toBe(false)
})

test('an incomplete push is told until the late screen shows what is live, however that was edited since', async () => {
  const outcome = async () => [
    await page.locator('#projection-display-feedback').innerText(),
    await page.locator('#push-retry').isVisible(),
  ]
  const pushIncompletely = async () => {
    await page.evaluate(() => {
      part.host.displays[1]!.stuck = true
    })
    await page.click('#push')
    // Long enough for the wait for the second display to run out, which brings up the partial
    // result and the retry button.
    await passTime(page, 5500)
    expect(await outcome()).toEqual(['部分屏幕未确认 · 1/2 块 · 未确认屏幕：讲台', true])
    // Edits the live frame after the push. The result must still be settled when the late display
    // shows the edited frame.
    await page.click('#score-zoom-in')
    await passTime(page, 300)
  }
  await pushIncompletely()
  await page.evaluate(() => {
    part.host.displays[1]!.stuck = false
    part.host.answer()
  })
  await passTime(page, 200)
  expect(await outcome()).toEqual(['已上屏 · 2 块屏幕', false])

  await pushIncompletely()
  // Nothing here sets `stuck` back: the retry itself has to get the display to show the frame.
  await page.press('#push-retry', 'Enter')
  await passTime(page, 2500)
  expect(await outcome()).toEqual(['已上屏 · 2 块屏幕', false])
  // The retry button is hidden once it has worked, so the focus must move on to the push.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('push')
})

test('a pushed draft is cleared, unless it was edited meanwhile', async () => {
  const pushDraft = async (edited: boolean) => {
    await page.evaluate(() => {
      const draft = [
        { from: 0, to: 0 },
        { from: 7, to: 7 },
      ]
      part.panelState.sameScreenDraft = draft
      part.updatePreview(draft)
      part.drawNow()
    })
    expect(await page.locator('#preview-caption').innerText()).toBe('同屏预览 · 2 段经文 · 尚未投屏')
    await page.click('#push')
    // Comes between the click and the displays' answer, so the finished push must leave this newer
    // draft alone.
    if (edited) await page.evaluate(() => part.saveSameScreenDraft([{ from: 1, to: 1 }]))
    await passTime(page, 300)
    return page.evaluate(() => part.panelState.sameScreenDraft)
  }
  expect(await pushDraft(true)).toEqual([{ from: 1, to: 1 }])
  expect(await pushDraft(false)).toBeUndefined()
})
