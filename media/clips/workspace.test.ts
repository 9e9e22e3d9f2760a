// The media library as the operator works in it, in the real console page.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PartPage } from '../../testing/browser.ts'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'
import { type Samples, samples } from '../../testing/media.ts'
import type { MediaItem, MediaList } from '../records.ts'

/**
 * Known here by its type alone: functions given to page.evaluate run in the browser, where this
 * must be a global. They see no variables of the test, so values from it go in as arguments.
 */
declare const part: typeof consoleEntry
declare const sample: Samples['sample']

/**
 * One page serves all tests but the first, which opens its own. Each test starts from the lists,
 * files and selection that the one before it left, so the order matters and a test run alone may
 * fail.
 */
let opened: PartPage
let page: Page

const list = (id: string, items: MediaItem[]): MediaList => ({ id, type: 'video', items })

beforeAll(async () => {
  // The saved selection names an entry that is not stored yet. The lists are written before the
  // click that enters the media mode, so the entry is there when the room looks for it.
  opened = await openConsole({ preferences: { 'hanxing-media-selection-v1': '{"type":"video","video":"old"}' } })
  page = opened.page
  await page.evaluate(samples)
  // Both lists hold the id old under different titles. After joining, one row is expected, with
  // the title 片头 from the older list.
  await page.evaluate(
    lists =>
      part.storage.write(access => {
        for (const each of lists) access.put('mediaLists', each.id, each)
      }),
    [list('default-video', [{ id: 'old', title: '旧片' }]), list('older', [{ id: 'old', title: '片头' }])],
  )
  await page.click('#mode-media')
})
// Looked at once, after the last test, so a failure here does not say which test on the shared
// page caused it.
afterAll(() => expect(opened.errors).toEqual([]))

test('lists that could not be read are there after another try, and the keyboard stands in them', async () => {
  // The page's own fetch is kept under a second name so that the test can put it back before the
  // retry. The names taken out here hide the shared page inside this test.
  const { page, errors, close } = await openConsole({ init: 'window.reach = window.fetch' })
  await page.evaluate(async () => {
    const items = [{ id: 'a', title: '安静等候' }]
    await part.storage.write(access =>
      access.put('mediaLists', 'default-audio', { id: 'default-audio', type: 'audio', items }),
    )
    // The list is stored first, while requests still work. From here on each request fails as
    // fetch does when the network is gone.
    window.fetch = () => Promise.reject(new TypeError())
  })
  await page.click('#mode-media')
  await page.getByText('请重新加载。原文件和正在播放的内容不受影响。').waitFor()
  await page.evaluate('window.fetch = reach')
  // Enter leaves the keyboard on the retry button, which is hidden once the lists are read. The
  // focus must then go on to a row instead of being lost with the button.
  await page.press('#media-list-retry', 'Enter')
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toContain('安静等候')
  expect(errors).toEqual([])
  await close()
})

/** As the operator picks files; `rename` gives the same content under another name. */
const pick = (...names: string[]) =>
  page.evaluate(names => {
    const input = document.querySelector<HTMLInputElement>('#media-files')!
    const data = new DataTransfer()
    for (const entry of names) {
      // 'film.mp4>copy.mp4' gives the content of film.mp4 under the name copy.mp4. A plain
      // 'music.mp3' has no second part, so the rename falls back to the name itself.
      const [name = '', rename = name] = entry.split('>')
      const file = sample(name as 'film.mp4')
      // The type is handed on because a new File has an empty one unless it is given.
      data.items.add(new File([file], rename, { type: file.type }))
    }
    input.files = data.files
    // Setting the files from a script fires no event, so the change that the console listens for
    // is sent by hand.
    input.dispatchEvent(new Event('change'))
  }, names)

const names = () => page.locator('#media-items .imported-file-name').allInnerTexts()
const status = () => page.textContent('#media-status')
/**
 * Reads the saved list, not the rows on screen, and so also gives ids, hashes and original names.
 */
const stored = (type: string) =>
  page.evaluate(async type => (await part.storage.get('mediaLists', `default-${type}`)) as MediaList, type)

test('lists of older versions join in one, and the last selection is there again', async () => {
  await expect.poll(names).toEqual(['片头'])
  expect(await page.locator('.imported-file-pick[aria-current]').innerText()).toContain('片头')
  // The older list is gone after the joining, and an audio list is there although the setup wrote
  // none.
  expect(await page.evaluate(() => part.storage.keys('mediaLists'))).toEqual(['default-audio', 'default-video'])
})

test('an import takes each content once and names what it left out', async () => {
  // This search would hide film.mp4, so the import has to clear it for the new row to appear, and
  // the message says that it did.
  await page.fill('#media-search', '片头')
  // Three files, three outcomes: film.mp4 is new, copy.mp4 has the same content, and music.mp3
  // does not belong in a video list.
  await pick('film.mp4', 'film.mp4>copy.mp4', 'music.mp3')
  await expect.poll(names).toEqual(['片头', 'film.mp4'])
  await expect
    .poll(status)
    .toBe(
      '已导入 1 份文件。已跳过 1 份重复文件：copy.mp4。已跳过不适用或为空的文件：music.mp3。已清除筛选，显示新导入的文件。',
    )
  await pick('music.mp3')
  await expect.poll(status).toBe('无法导入。请检查文件类型及文件是否为空。')
})

test('a file that can no longer be read or is too large is named, and costs itself alone', async () => {
  // These replacements stay in the shared page for the later tests too. They go by file name, so
  // files with other names reach the real functions.
  await page.evaluate(() => {
    const { fetch } = window
    const { slice } = File.prototype
    const isLost = (body: unknown) => body instanceof File && body.name === 'lost.mp4'
    window.fetch = (address, init) => (isLost(init?.body) ? Promise.reject(new TypeError()) : fetch(address, init))
    // The lost file fails both when it is read in pieces and when it is sent as a request body,
    // whichever comes first. This is no arrow function, because it needs the file as its own this.
    File.prototype.slice = function (...range) {
      if (isLost(this)) return { arrayBuffer: () => Promise.reject(new DOMException()) } as unknown as Blob
      return slice.apply(this, range)
    }
    const { get } = Object.getOwnPropertyDescriptor(Blob.prototype, 'size')!
    // The size getter belongs to Blob.prototype. One placed on File.prototype comes before it, and
    // hands every other file on to the original.
    Object.defineProperty(File.prototype, 'size', {
      get(this: File) {
        // One megabyte above the 110 that the message names, without building a file of that
        // length.
        return this.name === 'long.mp4' ? 111 * 1024 * 1024 : get!.call(this)
      },
    })
  })
  // All three have the same content. A file that failed must not count as taken, or kept.mp4 would
  // be skipped as a duplicate.
  await pick('clip.mp4>lost.mp4', 'clip.mp4>long.mp4', 'clip.mp4>kept.mp4')
  const reasons = [
    'lost.mp4：无法读取文件，请重新连接存储设备后再导入。',
    'long.mp4：资料超过单次保存大小限制。每个文件最多 110 MB，请先压缩或剪短。',
  ]
  await expect.poll(status).toBe(`已导入 1 份文件。未导入：${reasons.join('；')}`)
  expect(await names()).toEqual(['片头', 'film.mp4', 'kept.mp4'])
  // The removal also frees the content of clip.mp4, which the next test imports again under
  // another name.
  await page.click('[aria-label="移除 kept.mp4"]')
  await page.click('#media-remove-accept')
  await expect.poll(names).toHaveLength(2)
})

test('a film that has the name of another gets a number', async () => {
  // Same name but other content: this is no duplicate, so both stay and the newcomer is told apart
  // by its number.
  await pick('clip.mp4>film.mp4')
  await expect.poll(names).toEqual(['片头', 'film.mp4', 'film.mp4（2）'])
  await page.click('[aria-label="移除 film.mp4（2）"]')
  await page.click('#media-remove-accept')
  await expect.poll(names).toHaveLength(2)
})

test('a lost file comes back under its entry, with its name and place', async () => {
  const { items } = await stored('video')
  // Deletes the stored file alone. The entry keeps its id, title and content hash, which is what
  // the next import can be matched against.
  await page.evaluate(id => part.storage.write(access => access.delete('mediaFiles', id)), items[1]!.id)
  // The name again.mp4 appears nowhere afterwards: the content decides, so the file counts as
  // imported, not as a duplicate, and the entry stays second in the list.
  await pick('film.mp4>again.mp4')
  await expect.poll(status).toBe('已导入 1 份文件。')
  expect(await names()).toEqual(['片头', 'film.mp4'])
  expect(await page.evaluate(id => part.storage.storedAssetHash('mediaFiles', id), items[1]!.id)).toBe(
    items[1]!.contentHash,
  )
})

test('entries move past the neighbour that is shown, and keep the keyboard in its place', async () => {
  await pick('clip.mp4>film two.mp4')
  await expect.poll(names).toHaveLength(3)
  await page.click('[aria-label="上移 film two.mp4"]')
  await expect.poll(names).toEqual(['片头', 'film two.mp4', 'film.mp4'])
  // Polled, since the focus has to return to the same button after its row has moved.
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('上移 film two.mp4')

  // Another window was first: its list is shown, and the change is not repeated.
  await page.evaluate(async () => {
    // Written past the workspace, which still holds three entries. The move that follows therefore
    // starts from an outdated list.
    const list = (await part.storage.get('mediaLists', 'default-video')) as MediaList
    await part.storage.write(access =>
      access.put('mediaLists', list.id, { ...list, items: list.items.filter(item => item.title !== '片头') }),
    )
  })
  await page.click('[aria-label="下移 film two.mp4"]')
  await expect.poll(status).toBe('清单已在另一个窗口更新，请重试。')
  // 片头 is gone as the other window wanted, and the two films stand in their former order: the
  // refused move left no trace.
  expect(await names()).toEqual(['film two.mp4', 'film.mp4'])
})

test('a new name leaves the original one, and the question before a removal can be left with Escape', async () => {
  await page.getByText('film two.mp4').click()
  await page.click('#media-rename')
  // Blanks alone count as no name. The field stays open after the refusal, so the next attempt can
  // be typed straight away.
  await page.fill('#media-rename-input', '  ')
  await page.keyboard.press('Enter')
  expect(await status()).toBe('请填写显示名称。')
  await page.fill('#media-rename-input', ' 见证 ')
  await page.keyboard.press('Enter')
  await expect.poll(names).toEqual(['见证', 'film.mp4'])
  // The blanks around the new name are cut off, and the file's own name stays beside it in the
  // entry.
  expect((await stored('video')).items[0]).toMatchObject({ title: '见证', originalName: 'film two.mp4' })

  await page.click('[aria-label="移除 见证"]')
  await page.keyboard.press('Escape')
  expect(await page.evaluate(() => document.activeElement?.ariaLabel)).toBe('移除 见证')
  await page.click('[aria-label="移除 见证"]')
  await page.click('#media-remove-accept')
  await expect.poll(names).toEqual(['film.mp4'])
})

test('a film under a blackout keeps its file when its entry is removed, and can come back', async () => {
  await pick('clip.mp4>covered.mp4')
  await expect.poll(names).toHaveLength(2)
  const { id: mediaId, title } = (await stored('video')).items[1]!
  // Sets by hand what the screens were last sent: black, with the film remembered beneath it.
  await page.evaluate(
    film => {
      part.outputState.sent = { kind: 'black', frameId: 'b', covered: { kind: 'video', frameId: 'f', ...film } }
    },
    { mediaId, title },
  )
  // The search leaves this one row, so its removal empties the results and no neighbour is left to
  // take the focus.
  await page.fill('#media-search', title)
  await page.click(`[aria-label="移除 ${title}"]`)
  await page.click('#media-remove-accept')
  await expect.poll(status).toBe('已从列表移除文件。')
  // The entry is gone but the file is still stored, since lifting the blackout needs it.
  expect(await page.evaluate(id => part.storage.storedAssetHash('mediaFiles', id), mediaId)).toBeDefined()
  // Nothing is found any more: the keyboard stands at the import.
  expect(await page.evaluate(() => document.activeElement?.ariaLabel)).toBe('导入视频文件')
  await page.fill('#media-search', '')
})

test('a film that breaks off after it was ready is told of beside its picture', async () => {
  await page.getByText('film.mp4').click()
  // The film must be ready first, or the error would be one of loading and not of breaking off
  // later.
  await page.waitForSelector('#media-video-play:enabled')
  // When a damaged file fails is up to the browser.
  await page.dispatchEvent('#preview video', 'error')
  expect(await page.textContent('#preview-page')).toBe('无法读取视频')
})

test('music plays on in every mode until its bar or other sound stops it', async () => {
  await page.click('#media-audio')
  await pick('music.mp3')
  await page.locator('#media-audio-play:enabled').click()
  await expect.poll(() => page.textContent('#audio-track-state')).toBe('正在播放 · 声音从操作台输出')
  expect(await page.locator('[aria-label="移除 music.mp3"]').isDisabled()).toBe(true)
  await page.click('#mode-bible')
  await expect.poll(() => page.textContent('#audio-console-title')).toBe('music.mp3')
  await page.click('#audio-console-stop')
  await expect.poll(() => page.isVisible('#audio-console-player')).toBe(false)
})

test('of two cues the later one is heard, and none after a stop or over other sound', async () => {
  // All steps run inside the page in one call, so no round trip between them gives a file time to
  // arrive early.
  const result = await page.evaluate(async () => {
    const { mediaWorkspace } = part.consoleState
    const cue = (mediaId: string) => {
      // Each another content, which the library lists by itself.
      const file = new File([sample('music.mp3'), mediaId], `${mediaId}.mp3`, { type: 'audio/mpeg' })
      return { mediaId, title: mediaId, file }
    }
    // Both cues start before either has its file. Waiting for both shows that the earlier one does
    // not take over when it finishes.
    await Promise.all([mediaWorkspace!.playBackground(cue('a')), mediaWorkspace!.playBackground(cue('b'))])
    const heard = mediaWorkspace!.backgroundState()
    // The stop comes while this cue is still on its way. Its promise is awaited so that a late
    // start would be noticed.
    const late = mediaWorkspace!.playBackground(cue('c'))
    mediaWorkspace!.stopBackground()
    await late
    const stopped = mediaWorkspace!.backgroundState()
    const silenced = mediaWorkspace!.playBackground(cue('d'))
    // Unlike a stop, a pause keeps the track: the state is still there afterwards, with paused set
    // to true.
    mediaWorkspace!.pauseAudio()
    await silenced
    return [heard?.id, heard?.paused, stopped, mediaWorkspace!.backgroundState()?.paused]
  })
  expect(result).toEqual(['b', false, undefined, true])
})

test('the room shows the track that the service plays, and leaves it on', async () => {
  const playing = () =>
    page.evaluate(() => {
      const { id, paused } = part.consoleState.mediaWorkspace!.backgroundState() ?? {}
      return [id, paused, document.querySelector('#audio-track-name')!.textContent]
    })
  // No file is passed along: the tracks a and b came into the library with the cues of the test
  // before.
  const play = (mediaId: string) =>
    page.evaluate(id => part.consoleState.mediaWorkspace!.playBackground({ mediaId: id, title: id }), mediaId)
  await page.click('#mode-media')
  // Track a is chosen by hand, then b starts while the video list is shown. On the way back the
  // playing b must win over the remembered a.
  await page.click('#media-items [data-media-id="a"] > .imported-file-pick')
  await page.click('#media-video')
  await play('b')
  await page.click('#media-audio')
  await expect.poll(playing).toEqual(['b', false, 'b'])
  await page.click('#mode-bible')
  await play('a')
  await page.click('#mode-media')
  await expect.poll(playing).toEqual(['a', false, 'a'])
  // The next ones begin while it is open.
  for (const next of ['b', 'a']) {
    await play(next)
    await expect.poll(playing).toEqual([next, false, next])
  }
})

test('the next track stays silent when other sound takes over before its file is there', async () => {
  await page.click('#mode-media')
  await page.click('#media-items [data-media-id="b"] > .imported-file-pick')
  // The sounds are short: on a busy machine one ends before the next step, which then starts none.
  await page.check('#media-audio-loop')
  await page.locator('#media-audio-play:enabled').click()
  await page.waitForSelector('#audio-track[data-playback="playing"]')
  // The click and the pause happen in one call, so the pause falls before the file of the next
  // track can be there.
  const step = (isSilenced: boolean) =>
    page.evaluate(isSilenced => {
      document.querySelector<HTMLElement>('#media-audio-prev')!.click()
      if (isSilenced) part.consoleState.mediaWorkspace!.pauseAudio()
    }, isSilenced)
  await step(false)
  // The first step must have arrived at a before the second, or the two would run into each other.
  await expect
    .poll(() => page.evaluate(() => part.consoleState.mediaWorkspace!.backgroundState()))
    .toMatchObject({
      id: 'a',
      paused: false,
    })
  await step(true)
  await page.waitForSelector('#media-audio-play:enabled')
  await expect.poll(() => page.textContent('#audio-track-state')).toBe('已就绪，点击播放')
})

test('the tools of each sound stay within reach in a long list of a narrow window', async () => {
  await page.setViewportSize({ width: 720, height: 900 })
  await page.click('#mode-media')
  await page.click('#media-audio')
  await page.evaluate(async () => {
    const items = Array.from({ length: 30 }, (_, place) => ({ id: `long ${place}`, title: `诗歌 ${place}` }))
    await part.storage.write(access =>
      access.put('mediaLists', 'default-audio', { id: 'default-audio', type: 'audio', items }),
    )
    part.consoleState.mediaWorkspace!.stopBackground()
    // A list written straight to storage does not reach the open room by itself, so it is read
    // again here.
    await part.consoleState.mediaWorkspace!.refreshLibrary()
  })
  await page.getByText('从左侧列表选择文件，即可开始播放。').waitFor()
  // Playwright scrolls to the button and clicks once nothing covers it, so a tool out of reach
  // would fail here.
  await page.click('[aria-label="下移 诗歌 3"]')
  await expect.poll(async () => (await names()).slice(3, 5)).toEqual(['诗歌 4', '诗歌 3'])
})

test('what a sound is for is chosen in the menu of its row, and the keyboard comes back to it', async () => {
  await page.setViewportSize({ width: 1440, height: 950 })
  await page.click('#mode-media')
  await page.click('#media-audio')
  await page.evaluate(async () => {
    const items = ['安静等候', '奇异恩典'].map(title => ({ id: title, title }))
    await part.storage.write(access =>
      access.put('mediaLists', 'default-audio', { id: 'default-audio', type: 'audio', items }),
    )
    await part.consoleState.mediaWorkspace!.refreshLibrary()
  })
  const purposes = page.locator('#media-items .media-purpose')
  await purposes.nth(1).press('Enter')
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await expect.poll(() => purposes.allInnerTexts()).toEqual(['未分类', '伴奏'])
  // The locator looks the control up anew at each try, so this holds even if the choice has
  // redrawn the row.
  await expect.poll(() => purposes.nth(1).evaluate(each => each === document.activeElement)).toBe(true)
})
