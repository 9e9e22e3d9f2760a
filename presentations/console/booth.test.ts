// The booth as the operator works in it, in the real console page. In place of screens every frame is confirmed.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { PartPage } from '../../testing/browser.ts'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'
import { passageCue } from '../../testing/flows.ts'

/**
 * Exists in the browser page alone. Functions given to `page.evaluate` run there and may use it,
 * but they can't see variables of this test file unless these are passed as arguments.
 */
declare const part: typeof consoleEntry

/**
 * All tests share one page. What a test changes in it, such as the window size, the group filter
 * or a replaced function, lasts into the next unless it is put back.
 */
let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openConsole({ preferences: { 'hanxing-console-mode-v1': '"presentation"' } })
  page = opened.page
  page.setDefaultTimeout(5000)
  await page.evaluate(async () => {
    // Pages 1 and 2 belong to group `a`, pages 3 to 6 to group `b`. Page 3 reveals its three lines
    // one at a time, which is the 3 in `revealCounts` below; the others have a single step.
    const slides = Array.from({ length: 6 }, (_, index) => ({
      title: `第${index + 1}题`,
      body: '一\n二\n三',
      theme: 'blue',
      layout: 'statement',
      flowPageId: `p${index + 1}`,
      groupId: index < 2 ? 'a' : 'b',
      ...(index === 2 && { reveal: true }),
    }))
    const groups = [
      { id: 'a', name: '序言' },
      { id: 'b', name: '信息' },
    ]
    // Leaves out pages 3 and 4, so that paging in the show can be told from paging in the
    // document.
    const customShows = [{ id: 's', name: '短版', pageIds: ['p2', 'p5'] }]
    const details = { kind: 'presentation', page: 1, pages: 6, revealCounts: [1, 1, 3, 1, 1, 1] }
    await part.storage.write(access => {
      // Two documents with the same pages, so that a test can switch between them and tell them
      // apart by title.
      for (const deckId of ['d', 'e']) {
        const deck = { deckId, revision: `r-${deckId}`, title: `文档 ${deckId}` }
        access.put('presentations', deckId, { ...deck, aspectRatio: '16:9', slides, groups, customShows })
        access.put('presentations', `details:${deckId}`, { ...details, ...deck })
      }
    })
    // The records were written behind the library's back, so it has to read its list again before
    // it can find them.
    await part.consoleState.presentation!.refreshLibrary()
    part.openScreen()
    // Stands in for delivery to real screens: the frame is published and at once reported as
    // confirmed by one screen. The frame id is read after publishing, when `sent` holds this
    // frame. Tests that replace `send` mostly call this one in the end.
    part.screens.send = async (frame, onPublished) => {
      part.screens.publish(frame)
      const { frameId } = part.outputState.sent!
      onPublished?.()
      return { confirmed: 1, expected: 1, message: '已上屏 · 1 块屏幕', missing: [], frameId }
    }
  })
})
beforeEach(async () => {
  await page.evaluate(async () => {
    const { presentation } = part.consoleState
    // The selection comes first, since the booth opens on whatever is selected.
    await presentation!.previewDeck('d', 1, { signal: new AbortController().signal })
    await presentation!.openBooth()
  })
})
// Errors gathered from the page during the whole run fail it here, even if each test passed.
afterAll(() => expect(opened.errors).toEqual([]))

const shownPages = () => page.locator('#booth-grid .booth-thumbnail-number').allInnerTexts()
/**
 * The label of the page selected for the preview. It may differ from `live`, the frame sent last,
 * and several tests rest on that difference.
 */
const target = () => page.textContent('#booth-selected-page')
const live = () => page.evaluate(() => part.outputState.sent as PresentationFrame | undefined)

test('pages stay whole where not all of them fit', async () => {
  await page.setViewportSize({ width: 720, height: 600 })
  // Content taller than its box is cut off, so any page that counts here is not shown whole.
  const cutOff = await page
    .locator('.booth-thumbnail')
    .evaluateAll(pages => pages.filter(({ clientHeight, scrollHeight }) => clientHeight < scrollHeight).length)
  expect(cutOff).toBe(0)
  await page.setViewportSize({ width: 1440, height: 950 })
})

test('a narrow window keeps what is needed less often in a menu, whose keys leave the pages alone', async () => {
  const edit = page.locator('#booth-edit')
  await edit.waitFor()
  await page.setViewportSize({ width: 1000, height: 700 })
  await edit.waitFor({ state: 'hidden' })
  const before = await target()
  await page.click('#booth-more')
  await edit.waitFor()
  // In the booth this key would turn the page. With the menu open the selection must stay where it
  // was.
  await page.keyboard.press('ArrowRight')
  expect(await target()).toBe(before)
  // This Escape closes the menu and must go no further, as the booth itself closes on Escape too.
  await page.keyboard.press('Escape')
  await edit.waitFor({ state: 'hidden' })
  expect(await page.isVisible('#presentation-booth')).toBe(true)
  await page.setViewportSize({ width: 1440, height: 950 })
  await edit.waitFor()
})

test('groups filter the pages, and the finder leads to a page in another group', async () => {
  // Reads the list and the label together, so that a poll passes when both have changed and not
  // when one lags behind.
  const seen = async () => [await shownPages(), await target()]
  await expect.poll(shownPages).toHaveLength(6)
  await page.click('.booth-group:has-text("信息")')
  // Choosing a group also selects its first page. Page 3 has several steps, so its label names the
  // step as well.
  await expect.poll(seen).toEqual([['3', '4', '5', '6'], '第 3 页 · 第3题 · 第 1 / 3 步'])
  // Page 2 is not in the group shown, so finding it must change the filter to its own group.
  await page.fill('#booth-page-query', '第2题')
  await page.keyboard.press('Enter')
  await expect.poll(seen).toEqual([['1', '2'], '第 2 页 · 第2题'])
  await page.fill('#booth-page-query', '9')
  await page.click('#booth-page-finder [type="submit"]')
  expect(await page.textContent('#booth-page-find-status')).toBe('找不到页面。可输入 1–6 的页码或标题。')
  // The click moved the focus to the button. After a failed search it is back in the field, ready
  // for another try.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('booth-page-query')
})

test('the next line is prepared by a key and shown by one press, and the selection goes with the screens', async () => {
  // An earlier test may have left a group chosen that lacks page 3; the first button brings that
  // page back into the list.
  await page.click('.booth-group:first-child')
  await page.click('[data-page="3"]')
  await page.click('#booth-send')
  await expect.poll(() => page.textContent('#booth-feedback')).toBe('已上屏 · 1 块屏幕')
  await expect.poll(() => page.textContent('#booth-send')).toBe('显示下一项')
  // The first press showed step 1 of 3, so the same button now sends step 2, and the selected step
  // moves along with it.
  await page.click('#booth-send')
  await expect.poll(async () => (await live())?.step).toBe(2)
  await expect.poll(target).toBe('第 3 页 · 第3题 · 第 2 / 3 步')

  // Arrows move the preview alone, also right after the button was off for a moment or a click elsewhere. A service
  // takes them for itself.
  await page.evaluate(() => Object.assign(part.consoleState.liveAssistant!, { advanceDocument: () => false }))
  await page.keyboard.press('ArrowRight')
  await expect.poll(target).toBe('第 3 页 · 第3题 · 第 3 / 3 步')
  await page.focus('#workbench-toggle')
  await page.keyboard.press('ArrowRight')
  await expect.poll(target).toBe('第 4 页 · 第4题')
  // The preview has gone on to page 4 while the screens still hold the second step of page 3.
  expect(await live()).toMatchObject({ page: 3, step: 2 })
  await expect.poll(() => page.textContent('#booth-preview-state')).toBe('待上屏')
  await page.click('#booth-locate-live')
  await expect.poll(() => page.textContent('#booth-preview-state')).toBe('正在上屏')
})

test('a page key that is held turns one page', async () => {
  await page.click('[data-page="4"]')
  // Further `down` calls without an `up` reach the page as repeats of a held key. From page 4 the
  // first goes back to page 3 and the other two do nothing. A page reached backwards stands at its
  // last step.
  for (let repeat = 0; repeat < 3; repeat++) await page.keyboard.down('PageUp')
  await page.keyboard.up('PageUp')
  await expect.poll(target).toBe('第 3 页 · 第3题 · 第 3 / 3 步')
})

test('paging on with Enter ends at the last page, and sends nothing', async () => {
  await page.click('[data-page="5"]')
  await page.focus('#booth-next')
  // The first press leads from page 5 to page 6. The other two have nowhere to go, and must not
  // end up at the send button instead.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Enter')
  await expect.poll(target).toBe('第 6 页 · 第6题')
  expect(await page.textContent('#booth-feedback')).toBe('')
})

test('what is said of a failed send goes with its page', async () => {
  await page.evaluate(() => {
    const { send } = part.screens
    part.screens.send = async () => {
      // Puts the usual `send` back on the first call, so a single send fails and later tests are
      // not touched.
      part.screens.send = send
      throw new Error('没有屏幕确认')
    }
  })
  await page.click('#booth-send')
  await expect.poll(() => page.textContent('#booth-feedback')).toBe('没有屏幕确认')
  await page.click('#booth-next')
  expect(await page.textContent('#booth-feedback')).toBe('')
  expect(await page.isVisible('#booth-send-retry')).toBe(false)
})

test('only a send that takes its time says so and turns its button off', async () => {
  const said = await page.evaluate(async () => {
    const button = document.querySelector<HTMLButtonElement>('#booth-send')!
    const line = document.querySelector('#booth-feedback')!
    const said: unknown[] = []
    // Recorded inside the page at every change of the line, because polling from outside could
    // miss a message that stands for a moment.
    const note = () => said.push([line.textContent, button.disabled])
    const watcher = new MutationObserver(note)
    watcher.observe(line, { childList: true })
    const { send } = part.screens
    // One send that is answered at once and one that takes 300 ms, long enough for the waiting
    // message.
    for (const ms of [0, 300]) {
      let delivered = () => {}
      const end = new Promise<void>(resolve => {
        delivered = resolve
      })
      part.screens.send = async (frame, onPublished) => {
        await new Promise(resolve => setTimeout(resolve, ms))
        // Ends the round 50 ms after the send goes through, which leaves time for the confirmation
        // to be noted before the delay is added to the list.
        setTimeout(delivered, 50)
        return send(frame, onPublished)
      }
      button.click()
      await end
      said.push(ms)
    }
    part.screens.send = send
    watcher.disconnect()
    return said
  })
  // The quick send goes straight to its confirmation with the button on. The slow one first shows
  // the waiting message with the button off. Each number closes its round.
  expect(said).toEqual([['已上屏 · 1 块屏幕', false], 0, ['正在发送画面…', true], ['已上屏 · 1 块屏幕', false], 300])
})

test('a screen that answers late takes the report of its absence back', async () => {
  await page.evaluate(() => {
    const { send } = part.screens
    part.screens.send = async (frame, onPublished) => {
      part.screens.send = send
      const result = await send(frame, onPublished)
      // A second screen is now expected, but one has confirmed, so the result names the missing
      // one and offers a retry.
      part.outputState.desktopState = { ...part.outputState.desktopState, targetIds: [2, 3] }
      return { ...result, expected: 2, missing: ['大堂'], retry: async () => result }
    }
  })
  await page.click('#booth-send')
  await page.getByText('已上屏 · 1 块屏幕 · 未确认屏幕：大堂').waitFor()
  await page.evaluate(() => {
    const { desktopState, sent } = part.outputState
    // The missing screen turns up with a receipt id. The message below carries that id and the id
    // of the frame still shown, which ties the late answer to the send that was reported
    // incomplete.
    part.outputState.desktopState = {
      ...desktopState,
      visible: [...desktopState.visible, { id: 3, receiptId: 'late' }],
    }
    part.handleOutputMessage({ type: 'applied', windowId: 'late', frameId: sent?.frameId })
  })
  await expect.poll(() => page.textContent('#booth-feedback')).toBe('')
  expect(await page.isVisible('#booth-send-retry')).toBe(false)
})

test('a custom show runs in its own order', async () => {
  await page.evaluate(() => {
    const choice = document.querySelector<HTMLSelectElement>('#booth-show')!
    choice.value = 's'
    // Setting the value from a script raises no event, so the booth would not learn of the choice
    // without this one.
    choice.dispatchEvent(new Event('change'))
  })
  await expect.poll(target).toBe('第 2 页 · 第2题')
  // The list of shows would take the key for itself.
  await page.focus('#booth-show-control')
  await page.keyboard.press('Alt+Enter')
  await expect.poll(() => page.textContent('#booth-feedback')).toBe('已上屏 · 1 块屏幕')
  // The key combination sent the page and did not open the list of shows, although that control
  // had the focus.
  await expect.poll(() => page.getAttribute('#booth-show-control', 'aria-expanded')).toBe('false')
  await page.focus('#booth-next')
  // From page 2 the show goes on to page 5, past 3 and 4. That is its last page, so there is no
  // next one although the document has six.
  await page.keyboard.press('PageDown')
  await expect.poll(target).toBe('第 5 页 · 第5题')
  await expect.poll(() => page.isDisabled('#booth-next')).toBe(true)
})

test('a film that waits for its click begins at its beginning, however long its page is on the screens', async () => {
  await page.evaluate(async () => {
    const blob = new Blob(['x'], { type: 'video/mp4' })
    const media = { type: 'video', name: '短片', blob, clickToPlay: true }
    const plain = { title: '', body: '', theme: 'blue', layout: 'statement' }
    // The same film stands twice on the page, which gives it indexes 0 and 1 to choose between.
    const slides = [{ ...plain, media, additionalMedia: [media] }, plain]
    const deck = { deckId: 'f', revision: 'r-f', title: '文档 f' }
    await part.storage.write(access => {
      access.put('presentations', 'f', { ...deck, aspectRatio: '16:9', slides })
      access.put('presentations', 'details:f', { kind: 'presentation', page: 1, pages: 2, ...deck })
    })
    const { presentation, liveAssistant } = part.consoleState
    await presentation!.refreshLibrary()
    await presentation!.previewDeck('f', 1, { signal: new AbortController().signal })
    await presentation!.openBooth()
    part.screens.publish({ kind: 'black' })
    await liveAssistant!.prepareDocument(presentation!.current()!)
    // Makes the frame look as if it had been playing for a minute, though nobody has clicked.
    // Counting from `mediaStartedAt` would start the film 60 seconds in; the click below must
    // start it at 0.
    const minuteAgo = { mediaPlaying: true, mediaTime: 0, mediaStartedAt: Date.now() - 60_000 }
    part.screens.publish({ ...presentation!.current()!, ...minuteAgo })
  })
  await expect.poll(() => page.textContent('#booth-media-play')).toBe('播放上屏媒体')
  await page.click('#booth-media-play')
  expect(await live()).toMatchObject({ mediaPlaying: true, mediaTriggered: true, mediaTime: 0 })

  // The next page doesn't take over which of its films was chosen, however quickly it is sent.
  await page.selectOption('#booth-media-choice', '1', { force: true })
  expect(await live()).toMatchObject({ page: 1, mediaIndex: 1 })
  // Both clicks happen within one call in the page, so the send follows the page change with no
  // pause in which the booth could catch up.
  await page.evaluate(() => {
    for (const selector of ['[data-page="2"]', '#booth-send']) document.querySelector<HTMLElement>(selector)!.click()
  })
  await expect.poll(live).toMatchObject({ page: 2 })
  expect(await live()).not.toHaveProperty('mediaIndex', 1)
})

test('the booth follows a document that is chosen elsewhere, and Escape leads back to the library', async () => {
  await page.evaluate(() =>
    part.consoleState.presentation!.previewDeck('e', 4, { signal: new AbortController().signal }),
  )
  await expect.poll(() => page.textContent('#booth-title')).toBe('文档 e')
  await expect.poll(target).toBe('第 4 页 · 第4题')
  await page.keyboard.press('Escape')
  expect(await page.isVisible('#presentation-booth')).toBe(false)
  // The focus lands on a button of the library, so work can go on by keyboard.
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe('查看页面')
})

test('only a document that was opened by hand takes the place of the list', async () => {
  const label = () => page.textContent('#assistant-source-label')
  await page.evaluate(() => part.consoleState.liveAssistant.end())
  await page.click('#booth-exit')
  // Opened without `isAutomatic`, the document counts as chosen by somebody and becomes the source
  // straight away.
  await page.evaluate(() => part.consoleState.presentation!.openBooth())
  await expect.poll(label).toBe('文档 · 文档 d')
  await page.evaluate(() =>
    part.consoleState.presentation!.previewDeck('e', 1, { signal: new AbortController().signal }),
  )
  // Document `e` was merely previewed, so it takes over as the source when this button is pressed.
  await page.getByRole('button', { name: '切换播放文档' }).click()
  await expect.poll(label).toBe('文档 · 文档 e')
})

test('after a verse in between, the way back stands in the booth', async () => {
  await page.evaluate(async () => {
    part.screens.publish({ kind: 'black' })
    await part.consoleState.liveAssistant!.prepareDocument(part.consoleState.presentation!.current()!)
  })
  await page.click('#booth-send')
  await expect.poll(() => page.textContent('#booth-feedback')).toBe('已上屏 · 1 块屏幕')
  await page.evaluate(
    verse => part.consoleState.liveAssistant!.projectScripture(verse),
    passageCue('v', 16, '神爱世人'),
  )
  await expect.poll(() => page.textContent('#assistant-on-air')).toBe('临时 · 约翰福音 3:16')
  // Folds the monitor away, so the way back has to be found in the booth itself.
  await page.evaluate(() => part.setMonitorCollapsed(true))
  await page.click('#presentation-booth >> text=返回第 1 页')
  await expect.poll(live).toMatchObject({ kind: 'presentation', deckId: 'd', page: 1 })
  // Once page 1 is on the screens again there is nothing to return to, and the button goes.
  await page.locator('#presentation-booth >> text=返回第 1 页').waitFor({ state: 'hidden' })
})

test('the hint at older pages in the list goes once they are up to date', async () => {
  await page.evaluate(async () => {
    const { liveAssistant, presentation } = part.consoleState
    // Reports older pages until a black frame is shown. Publishing one below therefore makes the
    // list count as up to date, and the hint must go without the booth being opened again.
    liveAssistant!.hasFlowUpdate = () => part.screens.shown()?.kind !== 'black'
    await presentation!.openBooth()
  })
  await page.getByText('本场流程有较早的版本，点击「更新待播页」核对。').waitFor()
  await page.evaluate(() => part.screens.publish({ kind: 'black' }))
  await expect.poll(() => page.textContent('#booth-feedback')).toBe('')
})
