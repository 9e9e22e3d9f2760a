// The opening check as the operator sees it, on screens and with checks that the test plays.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { type Cue, defaultFlowKey, type ListRecord } from '../../common/flow-records.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import { type AssistantPage, hymnCue, mediaCue, openLists, pageCue, storeFlow } from '../../testing/flows.ts'

/**
 * Exists in the browser page alone. Use it inside the callbacks of evaluate(), which run there; in
 * the test process it is no more than a type.
 */
declare const part: typeof assistantPart

const sample = (name: string) => resolve(import.meta.dirname, '../../testing/media', name)

/**
 * Set by open() and read by the helpers below, so each test has to call open() first.
 */
let opened: AssistantPage

/** Cues whose title, or whose file, is among the `failures` can't be played. */
async function open(cues: Cue[], failures: Record<string, [reason: string, cause?: string]> = {}): Promise<void> {
  // Each library also gets a real audio file under the key music, for the cues that name it as
  // their mediaId.
  opened = await openLists(library => {
    storeFlow(library, cues)
    library.commit([
      {
        space: 'mediaFiles',
        key: 'music',
        type: 'put',
        value: storeFile(library, readFileSync(sample('music.mp3')), 'audio/mpeg'),
      },
    ])
  })
  // The failures are copied into the page, so deleting one there leaves the object of the test as
  // it was.
  await opened.page.evaluate(failures => {
    part.scene.check = async (item, _signal, { download = false } = {}) => {
      const key = 'mediaId' in item ? item.mediaId : item.title
      const failure = failures[key]
      // A download removes the failure, and the check after it passes. The reason … stands for a
      // score that can't be kept: the download itself succeeds, but the next check fails as
      // before.
      if (download && failure?.[0] !== '…') delete failures[key]
      else if (failure && !download) throw new Error(failure[0], { cause: failure[1] })
    }
    part.operations.drawNow()
  }, failures)
}

/**
 * Draws at once before reading, so that the answer is not that of an earlier drawing. It gives
 * hidden, or the state and the text, such as attention 1.
 */
const badge = () =>
  opened.page.evaluate(() => {
    part.operations.drawNow()
    const mark = document.querySelector<HTMLElement>('#assistant-readiness-badge')!
    return mark.hidden ? 'hidden' : `${mark.dataset.state} ${mark.textContent}`
  })

/**
 * The report comes after several waits, so the summary is the sign that the first check is
 * through.
 */
async function openCheck(): Promise<void> {
  await opened.page.click('#assistant-readiness')
  await opened.page.waitForSelector('.readiness-summary')
}

/**
 * Reads the open groups without waiting for them. Wait for a summary or a message first, or the
 * list may still be that of the former report.
 */
const rows = () => opened.page.locator('.readiness-report details[open] li').allInnerTexts()
const note = () => opened.page.textContent('.assistant-dialog-feedback')
/**
 * Reads the stored list rather than the screen, to show that a repair was really written.
 */
const storedCue = (index: number) =>
  (opened.library.get('preferences', defaultFlowKey) as ListRecord).liveQueue[index] as Cue & { mediaId?: string }

test('the badge follows what is played from, and rests while something is on the screens', async () => {
  await open([mediaCue('film', 'video', '宣教短片'), hymnCue('a', '晨光颂')])
  const { page } = opened
  await expect.poll(badge).toBe('ready ✓')

  // The failing check is put in place before the record is deleted, since the deletion is what
  // starts the new check.
  await page.evaluate(async () => {
    part.scene.check = async ({ kind }) => {
      if (kind === 'video') throw new Error('找不到媒体文件。')
    }
    await part.storage.write(access => access.delete('mediaFiles', 'film'))
  })
  // The change makes the old count void at once, while the new one comes after the settling time
  // of 450 ms. Hence a direct look here and a poll on the next line.
  expect(await badge()).toBe('pending …')
  await expect.poll(badge).toBe('attention 1')
  expect(await page.getAttribute('#assistant-readiness', 'aria-label')).toBe('开场检查 · 有 1 项待处理')

  const putDetails = (details: object) =>
    page.evaluate(
      details => part.storage.write(access => access.put('presentations', 'details:deck', details)),
      details,
    )
  // The page that was chosen last.
  await putDetails({ deckId: 'deck', page: 2 })
  // Details that can still be read don't count as a change of material, so the count stays valid
  // and no pending state appears.
  expect(await badge()).toBe('attention 1')
  // The document has been deleted while it was on the screens.
  await putDetails({ deleted: true })
  // The mark of deletion does count, and the badge waits for a new check.
  expect(await badge()).toBe('pending …')
  await expect.poll(badge).toBe('attention 1')

  await page.clock.install()
  await page.evaluate(async () => {
    await part.storage.write(access => access.put('presentations', 'deck', {}))
    part.operations.drawNow()
    // A black picture counts as something on the screens too. The write before it has made the
    // count void, and no check may follow as long as the picture is there.
    part.show({ kind: 'black' })
  })
  // Far more than the 450 ms of settling, so a check that had wrongly been started would show its
  // result here.
  await page.clock.runFor(2000)
  expect(await badge()).toBe('pending …')
  await page.clock.runFor(2000)
  expect(await badge()).toBe('pending …')
  // With the screens closed a check is due again, but it settles first: still pending at once, and
  // counted after the clock has moved on.
  await page.evaluate(() => {
    part.scene.isOpen = false
  })
  expect(await badge()).toBe('pending …')
  await page.clock.runFor(2000)
  await expect.poll(badge).toBe('attention 1')
})

test('after a change only what it touches is checked again, and all of it in the dialog', async () => {
  await open([mediaCue('film', 'video', '宣教短片'), mediaCue('b', 'audio', '默祷', 'music'), hymnCue('a', '晨光颂')])
  const { page } = opened
  await expect.poll(badge).toBe('ready ✓')
  // Put in place after the badge is ready, so the first round over all three cues is not recorded.
  // The handle keeps the array in the page, and each jsonValue() reads what it holds by then.
  const checked = await page.evaluateHandle(() => {
    const titles: string[] = []
    part.scene.check = async ({ title }) => void titles.push(title)
    return titles
  })
  await page.evaluate(() => part.storage.write(access => access.put('mediaFiles', 'film', 'another')))
  expect(await badge()).toBe('pending …')
  await expect.poll(badge).toBe('ready ✓')
  // The write to film drops that one item from the proven ones, and the other two are not asked
  // for again.
  expect(await checked.jsonValue()).toEqual(['宣教短片'])
  await openCheck()
  // The dialog starts afresh: one title from before and three from its own check make four.
  expect(await checked.jsonValue()).toEqual(['宣教短片', '宣教短片', '默祷', '晨光颂'])
})

// The badge is hidden by the empty list itself, not by a count of zero. The dialog adds the one
// row, which belongs to no cue and therefore has no button.
test('an empty list has no badge, and is a problem of its own', async () => {
  await open([])
  expect(await badge()).toBe('hidden')
  await openCheck()
  expect(await opened.page.innerText('.readiness-summary')).toContain('本场尚未备齐')
  expect(await rows()).toEqual(['本场还没有待播项目。'])
})

// The cue is fine throughout, so the summary can change through the screens alone. After the click
// the dialog inspects them again, finds 0 instead of 1 and redraws its report.
test('the summary follows the screens that were chosen in the check', async () => {
  await open([hymnCue('a', '晨光颂')])
  const setBlocking = (blocking: number) =>
    opened.page.evaluate(blocking => {
      part.scene.readiness = { ...part.scene.readiness, blocking }
    }, blocking)
  await setBlocking(1)
  await openCheck()
  expect(await opened.page.innerText('.readiness-summary')).toContain('本场尚未备齐')
  await setBlocking(0)
  await opened.page.click('#assistant-dialog button:has-text("选择投影屏幕")')
  await opened.page.waitForSelector('.readiness-summary:has-text("本场已备齐")')
})

// No button is pressed after the display has gone: the dialog has to notice it and check by
// itself.
test('the open check follows a display that is unplugged', async () => {
  await open([hymnCue('a', '晨光颂')])
  await openCheck()
  await opened.page.evaluate(() => {
    part.scene.readiness = { ...part.scene.readiness, screens: '笔记本', blocking: 1 }
    part.scene.setup = 'without it'
  })
  const content = () => opened.page.locator('.readiness-screens dd, .readiness-summary strong').allTextContents()
  await expect.poll(content).toEqual(['笔记本', '本场尚未备齐'])
  // The count comes from the dialog, as the badge doesn't check while it is open: no cue with a
  // problem and one blocking screen make 1.
  expect(await badge()).toBe('attention 1')
})

test('a lost film is replaced by another film', async () => {
  await open([mediaCue('a', 'video', '宣教短片', 'gone')], { gone: ['找不到媒体文件。'] })
  const { page } = opened
  await openCheck()
  const choose = async (name: string) => {
    // Waiting begins before the click, or the event could pass unseen.
    const chooser = page.waitForEvent('filechooser')
    await page.click('text=替换素材')
    await (await chooser).setFiles(sample(name))
  }
  // Audio for a video cue is refused, and the stored cue must keep its old mediaId.
  await choose('music.mp3')
  await expect.poll(note).toBe('请选择同类型的素材。')
  expect(storedCue(0).mediaId).toBe('gone')
  await choose('film.mp4')
  await expect.poll(note).toBe('素材已替换。')
  // The title stays while the file and the duration are those of the new film. The new mediaId has
  // no entry among the failures, so the check then passes.
  expect(storedCue(0)).toMatchObject({ title: '宣教短片', file: { type: 'video/mp4' }, duration: expect.any(Number) })
  expect(storedCue(0).mediaId).not.toBe('gone')
  expect(await page.innerText('.readiness-summary')).toContain('本场已备齐')
  // The repair button went away with the former report, so the focus falls to the refresh button.
  await page.waitForSelector('#assistant-readiness-refresh:focus')

  // A low window, in which the player has to be brought into view to be seen whole.
  await page.setViewportSize({ width: 900, height: 480 })
  await page.click('text=试播本机音视频')
  await page.getByRole('button', { name: '试播', exact: true }).click()
  await page.waitForFunction(() => {
    const player = document.querySelector('video')
    // The height is 0 until the film's size is known. Measured earlier, the player could seem to
    // fit and then grow out of view.
    if (!player?.videoHeight) return false
    return player.getBoundingClientRect().bottom <= player.closest('.dialog-body')!.getBoundingClientRect().bottom
  })
  await page.keyboard.press('Escape')
  expect(await badge()).toBe('ready ✓')
})

// The last column holds the rows that remain. The first score is there after its download; the
// second fails again, so its row and its button stay.
test.each([
  ['a score that arrives', '歌谱需要联网下载。', '歌谱已下载到本机。', []],
  ['a score that can not be kept', '…', '歌谱缓存写入失败，请重试。', ['三一颂：…\n下载歌谱']],
])('%s', async (_, reason, message, left) => {
  await open([hymnCue('a', '三一颂')], { 三一颂: [reason, 'download-score'] })
  await openCheck()
  await opened.page.click('text=下载歌谱')
  await expect.poll(note).toBe(message)
  expect(await rows()).toEqual(left)
})

test('a download ends with the dialog, and so does its message', async () => {
  await open([hymnCue('a', '三一颂')])
  const { page } = opened
  await page.evaluate(() => {
    // A download here never ends by itself, it is rejected when its signal aborts. A plain check
    // fails at once and so brings the download button.
    part.scene.check = (_item, signal, { download = false } = {}) =>
      new Promise((_, reject) => {
        if (!download) reject(new Error('歌谱需要联网下载。', { cause: 'download-score' }))
        signal.addEventListener('abort', () => reject(signal.reason))
      })
  })
  await openCheck()
  await page.click('text=下载歌谱')
  const status = () => page.textContent('#assistant-status')
  await expect.poll(status).toBe('正在下载歌谱…')
  await page.keyboard.press('Escape')
  // Closing the dialog aborts the signal, and the status line outside the dialog has to be emptied
  // as well.
  await expect.poll(status).toBe('')
})

test('pages of an older version are reviewed, and then checked again', async () => {
  const deck = { deckId: 'deck', revision: 'second', title: '活水的江河', page: 1, pages: 2 }
  // The cues name revision first, while the stored document is at second.
  const pages = [1, 2].map(page => pageCue({ ...deck, kind: 'presentation', revision: 'first' }, page))
  await open(pages)
  storeDocument(opened.library, { ...deck, slides: makePages(2) })
  const { page } = opened
  await page.evaluate(() => {
    part.scene.check = async item => {
      const isOld = item.kind === 'presentation' && item.state.revision === 'first'
      if (isOld) throw new Error('文档版本已更新。', { cause: 'update' })
    }
  })
  await openCheck()
  // Starts a test picture, which leaving for the update has to end. The last line of this test
  // sees that in the label of the button.
  await page.click('#assistant-readiness-test:enabled')
  // Each of the two pages has its own button. Either leads to the update of the whole list, which
  // is why 2 pages are reported.
  await page.click('text=查看更新 >> nth=0')
  await page.waitForSelector('#assistant-dialog[aria-label="更新本场流程"] :focus')
  await page.click('text=确认更新')
  await page.getByText('本场已备齐').waitFor()
  await expect.poll(note).toBe('已更新本场流程中的 2 页。')
  expect(await page.innerText('#assistant-readiness-test')).toBe('测试画面')
})

// The played check fails for neither cue. The missing page anchor alone makes the second one a
// problem.
test('the button beside a lost place leads to its row', async () => {
  await open([hymnCue('a', '晨光颂'), hymnCue('b', '三一颂', [], { missingPageAnchor: 'page-9' })])
  await expect.poll(badge).toBe('attention 1')
  await openCheck()
  await opened.page.click('text=定位流程项')
  await opened.page.waitForSelector('[data-item-id="b"] .cue-select:focus')
  expect(await opened.page.isVisible('#assistant-dialog')).toBe(false)
})

test('a clip is tried in silence while something is on the screens, and one at a time', async () => {
  await open([mediaCue('a', 'audio', '奉献音乐', 'music'), mediaCue('b', 'audio', '默祷', 'music')])
  const { page } = opened
  await page.evaluate(() => {
    part.scene.readiness.onAir = true
  })
  await openCheck()
  expect(await page.innerText('#assistant-readiness-test')).toBe('核对当前大屏')
  await page.click('text=试播本机音视频')
  // Lists all audio elements in the page, so a single entry also proves that the former player is
  // gone when the second clip starts.
  const players = () =>
    page.evaluate(() => [...document.querySelectorAll('audio')].map(({ ariaLabel, muted }) => [ariaLabel, muted]))
  for (const [index, title] of ['奉献音乐', '默祷'].entries()) {
    await page.getByRole('button', { name: '试播', exact: true }).nth(index).click()
    await expect.poll(players).toEqual([[`静音试播 ${title}`, true]])
  }
  // A new check replaces the rows, and the player that stood in one of them ends with them.
  await page.click('#assistant-readiness-refresh')
  await expect.poll(players).toEqual([])
})

test('closing the dialog ends the test picture', async () => {
  await open([hymnCue('a', '晨光颂')])
  const { page } = opened
  await openCheck()
  await page.click('#assistant-readiness-test:enabled')
  // The button is enabled again when the whole action is over, including the inspection after it,
  // so the message is in place by then.
  await page.waitForSelector('#assistant-readiness-test:enabled:has-text("结束测试")')
  expect(await note()).toBe('2/2')
  await page.keyboard.press('Escape')
  // The dialog closes at once and the test ends a little later, so this is polled.
  await expect.poll(() => page.evaluate(() => part.scene.readiness.testing)).toBe(false)
  await page.waitForSelector('#assistant-readiness:focus')
})
