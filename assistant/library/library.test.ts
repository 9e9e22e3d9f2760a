// Fills a list and the pinned items from the library of contents, with files that really play.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { defaultFlowKey, type ListRecord, type Shortcut } from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import type { MediaItem, MediaList } from '../../media/records.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import {
  type AssistantPage,
  hymnCue,
  mediaCue,
  openLists,
  passageCue,
  storeFlow,
  storeShortcuts,
} from '../../testing/flows.ts'
import { speakInPage } from '../../testing/language.ts'

/**
 * Exists only inside the page. It can be used in functions given to evaluate or waitForFunction,
 * not in the test process itself.
 */
declare const part: typeof assistantPart

/**
 * Set by open, which each test calls before any other helper, since they all read it.
 */
let opened: AssistantPage

const sample = (name: string) => readFileSync(resolve(import.meta.dirname, '../../testing/media', name))
/**
 * The type says nothing about the content and the ending is in capitals, yet the first test
 * expects it to be taken as audio.
 */
const song = { name: 'Prelude.MP3', mimeType: 'application/octet-stream', buffer: sample('music.mp3') }
const film = { name: 'film.mp4', mimeType: 'video/mp4', buffer: sample('film.mp4') }
const results = '#assistant-library-results'

/**
 * Each test starts with the songs A and B in the default flow. What the test stores itself comes
 * after them.
 */
async function open(store: (library: LibraryHandle) => void = () => {}): Promise<void> {
  opened = await openLists(library => {
    storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')])
    store(library)
  })
}

/** Opens it behind the first song. */
async function openLibrary(): Promise<void> {
  // Choosing A fixes the place of insertion, which is why the tests expect new items between A and
  // B.
  await opened.page.click('[data-item-id="a"] .cue-select')
  await opened.page.click('#assistant-add')
  // The container is there while the entries are still being read; the field shows that they have
  // arrived.
  await opened.page.waitForSelector(`${results} input`)
}

/**
 * Reads the stored record and not the page, so the expectations cover what was really saved.
 */
const list = () => opened.library.get('preferences', defaultFlowKey) as ListRecord
const titles = () => list().liveQueue.map(({ title }) => title)
/**
 * Undefined as long as nothing of this kind has been stored.
 */
const media = (kind: string) => (opened.library.get('mediaLists', `default-${kind}`) as MediaList | undefined)?.items
const status = () => opened.page.textContent('#assistant-status')
const choose = (kind: string) => opened.page.click(`#assistant-add-panel [data-kind="${kind}"]`)
/**
 * The text of a row runs together with that of its button or tag, as in "宣教短片加入流程".
 */
const rows = () => opened.page.locator(`${results} li`).allTextContents()

/**
 * The only file is stored under v. An item with another id is therefore a clip whose file is lost.
 */
const storeFilm = (library: LibraryHandle, items: Partial<MediaItem>[]) => {
  const value = { id: 'default-video', type: 'video', items }
  library.commit([
    { space: 'mediaLists', key: 'default-video', type: 'put', value },
    { space: 'mediaFiles', key: 'v', type: 'put', value: storeFile(library, film.buffer, 'video/mp4', 'film.mp4') },
  ])
}

// The bad files stand second and fourth, so the test also shows that a failure does not stop the
// files after it.
test('files from the disk go behind the chosen item in their order, and a bad one fails alone', async () => {
  await open()
  await openLibrary()
  const empty = { name: 'empty.mp3', mimeType: 'audio/mpeg', buffer: Buffer.alloc(0) }
  await opened.page.evaluate(() => {
    // A file of 111 MB would be slow to pass on, so only its size is claimed: one more than the
    // 110 MB that the message allows. Other files still answer through the getter of Blob.
    const { get } = Object.getOwnPropertyDescriptor(Blob.prototype, 'size')!
    const sizeOf = (file: File) => (file.name === 'long.mp4' ? 111 * 1024 * 1024 : get!.call(file))
    Object.defineProperty(File.prototype, 'size', {
      get: function (this: File) {
        return sizeOf(this)
      },
    })
  })
  await opened.page.setInputFiles('#assistant-media-files', [song, empty, film, { ...film, name: 'long.mp4' }])
  const reasons = [
    'empty.mp3：文件为空或类型不支持',
    'long.mp4：资料超过单次保存大小限制。每个文件最多 110 MB，请先压缩或剪短。',
  ]
  // This message is written after all four files, so the list can be read once it is there.
  await expect.poll(status).toBe(`已加入 2 项。未导入：${reasons.join('；')}`)
  expect(titles()).toEqual(['A', 'Prelude.MP3', 'film.mp4', 'B'])
  const [, sound, video] = list().liveQueue
  expect(sound).toMatchObject({ kind: 'audio', runMode: 'background', temporary: true, file: { name: song.name } })
  // The item in the list refers to the very clip in the library.
  expect(video).toMatchObject({ kind: 'video', mediaId: media('video')![0]!.id, runMode: 'screen' })
  // With no decimals asked for, anything less than half a second away from 4 passes.
  expect(video!.duration).toBeCloseTo(4, 0)

  await opened.page.evaluate(speakInPage('en'))
  await opened.page.setInputFiles('#assistant-media-files', empty)
  // After the switch, both the outcome and the reason inside it are in English.
  await expect.poll(status).toBe('Added: 0. Not imported: empty.mp3: The file is empty or its type is not supported')
})

// The same film is imported twice. In between, its title is changed and its file deleted, so the
// second import has something to keep and something to restore.
test('content that the library knows is stored once, and a lost file comes back', async () => {
  await open()
  await openLibrary()
  const importFilm = async (count: number) => {
    await opened.page.setInputFiles('#assistant-media-files', film)
    await expect.poll(() => titles().length).toBe(count)
    // The list grows before the import has ended. Without this wait the next step could fall into
    // the rest of the first import.
    await opened.page.waitForFunction(() => !part.state.importingLibrary)
  }
  await importFilm(3)
  const [item] = media('video')!
  const value = { id: 'default-video', type: 'video', items: [{ ...item, title: '会前风景' }] }
  opened.library.commit([
    { space: 'mediaLists', key: 'default-video', type: 'put', value },
    { space: 'mediaFiles', key: item!.id, type: 'delete' },
  ])
  await importFilm(4)
  // Still one clip, and the changed title has survived the second import.
  expect(media('video')).toEqual(value.items)
  expect(opened.library.get('mediaFiles', item!.id)).toMatchObject({ name: 'film.mp4' })
  // The second import lands behind the first, at index 2 of A, film.mp4, 会前风景, B.
  expect(list().liveQueue[2]).toMatchObject({ title: '会前风景', mediaId: item!.id })
})

test('what is imported in the middle of a step comes into the list after the next one, which waits as well', async () => {
  await open(library => {
    const deck = storeDocument(library, { slides: makePages(2) })
    // The details are stored as a record so that the page can fetch them in the next step.
    library.commit([{ space: 'preferences', key: 'imported', type: 'put', value: deck }])
  })
  await opened.page.evaluate(async () => {
    part.scene.imported = (await part.storage.get('preferences', 'imported')) as DeckDetails
  })
  /** The file is chosen, and then the speaker asks for two pages. */
  const importInStep = async (input: string, file: typeof film) => {
    await openLibrary()
    await opened.page.evaluate(input => {
      const { state, operations } = part
      const step = () => {
        state.playing = true
      }
      // The first step begins with the choice of the file. As soon as the controls are free, the
      // second begins, so the import finds them taken again and has to go on waiting.
      const steps = () => {
        step()
        void operations.controlsFree().then(step)
      }
      // Only for one choice of a file, so that a later one does not start further steps.
      document.querySelector(input)!.addEventListener('change', steps, { once: true })
    }, input)
    await opened.page.setInputFiles(input, file)
  }
  const endStep = () =>
    opened.page.evaluate(async () => {
      // The library answers one after another: what the import has asked before has come.
      await part.storage.get('presentations', 'deck')
      part.state.playing = false
    })
  await importInStep('#assistant-media-files', film)
  // The clip is stored before the import waits for the controls, so this shows that it has come
  // that far.
  await expect.poll(() => media('video')?.length).toBe(1)
  // The first call ends one step and lets the next begin; only the second call leaves the controls
  // to the import.
  await endStep()
  await endStep()
  await expect.poll(status).toBe('已加入 1 项。')
  // Back to the list, from where openLibrary starts.
  await opened.page.keyboard.press('Escape')

  // The bytes are those of the film. What is added is the deck kept in the scene, as its title in
  // the message shows.
  await importInStep('#assistant-presentation-file', { ...film, name: '讲道.pptx' })
  await endStep()
  await endStep()
  await expect.poll(status).toBe('已将「活水的江河」的 2 页加入本场流程。')
  // A was chosen again, so the pages stand before the film that was imported earlier.
  expect(titles()).toEqual(['A', '第 1 页', '第 2 页', 'film.mp4', 'B'])
})

// Media that did not reach the list are named one by one. A document is kept in the library all
// the same, so its message tells where to find it.
test.each([
  ['#assistant-media-files', [film, song], '已加入 0 项。未导入：film.mp4、Prelude.MP3'],
  ['#assistant-presentation-file', film, '已导入 1 份文档。可在「已保存的文档」中打开、编辑或预览。'],
])('who goes back to the list meanwhile is told what is not in it: %s', async (input, files, told) => {
  await open()
  await openLibrary()
  await opened.page.evaluate(input => {
    part.scene.imported = { kind: 'presentation', deckId: 'x', title: '讲道', page: 1, pages: 2 }
    // Leaves the library at the moment when the file is chosen, before the import can add
    // anything.
    const goBack = () => document.querySelector<HTMLElement>('#assistant-back')!.click()
    document.querySelector(input)!.addEventListener('change', goBack, { once: true })
  }, input)
  await opened.page.setInputFiles(input, files)
  await expect.poll(status).toBe(told)
  expect(titles()).toEqual(['A', 'B'])
})

// The visit belongs to the list that was open at its beginning. After the switch, neither the old
// list nor the new one may receive anything.
test('another list gets nothing of an import that began before it', async () => {
  await open()
  await openLibrary()
  await opened.page.evaluate(() => {
    const input = document.querySelector<HTMLInputElement>('#assistant-media-files')!
    // The first file is being read when the list changes.
    const switchList = () => part.operations.setFlow({ id: 'other', name: 'other' }, { liveQueue: [] })
    input.addEventListener('change', switchList, { once: true })
  })
  await opened.page.setInputFiles('#assistant-media-files', [film, song])
  // The first file was already being read, so it still reaches the library.
  await expect.poll(() => media('video')?.length).toBe(1)
  await opened.page.waitForFunction(() => !part.state.importingLibrary)
  // The second file is not even read, because the import asks whether the visit is active before
  // each file.
  expect(media('audio')).toBeUndefined()
  expect(titles()).toEqual(['A', 'B'])
  // The new list was not written either.
  expect(opened.library.get('preferences', 'other')).toBeUndefined()
})

test('a stored clip is read for its length, and one without its file is refused', async () => {
  // Neither clip has a duration. The first has a file to measure it from, the second has none.
  await open(library =>
    storeFilm(library, [
      { id: 'v', title: '会前风景' },
      { id: 'gone', title: '宣教短片' },
    ]),
  )
  await openLibrary()
  await opened.page.fill(`${results} input`, '宣教')
  await expect.poll(rows).toEqual(['宣教短片加入流程'])
  await opened.page.click(`${results} li button`)
  // The refusal comes before anything is added, and the list can be used further.
  await expect.poll(status).toBe('找不到原文件，请重新导入。')
  await opened.page.fill(`${results} input`, '')
  await opened.page.click(`${results} li:first-child button`)
  await expect.poll(titles).toEqual(['A', '会前风景', 'B'])
  // The length was not in the record, so it was measured from the file.
  expect(list().liveQueue[1]!.duration).toBeCloseTo(4, 0)
})

// One set of songs covers the limit, the material, the song that is waiting already and the same
// title in two books.
test('songs show their own material, and one that waits in the list is offered as next', async () => {
  await open()
  // One more than the list shows, so that the advice to narrow the search appears.
  const songs = Array.from({ length: 61 }, (_, number) => hymnCue(`s${number}`, `第 ${number} 首`))
  // Has the id of a song in the flow, and therefore gets the button for the next item.
  songs[0] = hymnCue('b', 'B')
  songs[1]!.state.format = 'staff'
  // The last song shares its title with another but comes from a different book. As the 61st it is
  // cut off at first, so no row names a book yet.
  songs[60]!.title = songs[50]!.title
  songs[60]!.state.book = '雅歌'
  await opened.page.evaluate(songs => {
    part.scene.songs = query => songs.filter(({ title }) => title.includes(query))
  }, songs)
  await openLibrary()
  await choose('hymn')
  await opened.page.getByText('请输入首号或名称缩小范围。').waitFor()
  const shown = await rows()
  expect(shown).toHaveLength(60)
  expect(shown.slice(0, 3)).toEqual(['B · 歌词设为下一项', '第 1 首 · 五线谱加入流程', '第 2 首 · 歌词加入流程'])
  // The space in front is removed before the search, otherwise no title would contain the text.
  await opened.page.fill(`${results} input`, ' 第 50 首')
  // Two books among the results, so both rows name theirs.
  await expect.poll(rows).toEqual(['第 50 首 · 歌词自建诗歌加入流程', '第 50 首 · 歌词雅歌加入流程'])
  await opened.page.fill(`${results} input`, ' 第 33 首')
  await expect.poll(rows).toEqual(['第 33 首 · 歌词加入流程'])
  await opened.page.focus(`${results} li button`)
  // The key is used instead of a click, to follow where the focus goes.
  await opened.page.keyboard.press('Enter')
  // The redraw made a new button, and the focus has to be on that one in the same row.
  await opened.page.waitForSelector(`${results} li button[aria-label="设为下一项：第 33 首"]:focus`)
  // Songs are the only content from the library that is not added as temporary.
  expect(list().liveQueue.map(({ title, temporary }) => [title, temporary])[1]).toEqual(['第 33 首', false])
})

// The filter stands on audio while a video is pinned, so the new item would be hidden if the
// filter stayed.
test('what is pinned can not be pinned again, and its kind comes into sight', async () => {
  await open(library => {
    storeFilm(library, [{ id: 'v', title: '会前风景' }])
    storeShortcuts(library, [mediaCue('m', 'audio', '安静等候')] as Shortcut[])
  })
  await opened.page.click('#assistant-shortcuts-view')
  await opened.page.click('#assistant-shortcut-filters [data-filter="audio"]')
  await opened.page.click('#assistant-add-shortcut')
  // The library opens with the kind that the filter had.
  await opened.page.waitForSelector('#assistant-add-panel [data-kind="audio"][aria-pressed="true"]')
  await choose('video')
  // Puts an insertion that could be undone into the state, to see that pinning takes the offer
  // away.
  await opened.page.evaluate(() => {
    part.state.undoInsert = { id: 'b', owner: part.state.owner.id }
  })
  await opened.page.click(`${results} li button`)
  await expect.poll(rows).toEqual(['会前风景已固定'])
  // It would take a song out of the flow beside the message of what was pinned.
  expect(await opened.page.isVisible('#assistant-undo-insert')).toBe(false)
  await opened.page.keyboard.press('Escape')
  await opened.page.waitForSelector('#assistant-add-shortcut:focus')
  // The filter returned to all, because video did not match audio.
  await opened.page.waitForSelector('#assistant-shortcut-filters [data-filter="all"][aria-pressed="true"]')
  // Pinning leaves the flow as it was.
  expect(titles()).toEqual(['A', 'B'])
})

test('documents stand there as in their own room: those opened last first, then by title', async () => {
  await open(library => {
    // Stored in an order that is neither the expected one nor that of the titles.
    for (const [index, title] of ['报告 10', '家事报告', '报告 2'].entries()) {
      storeDocument(library, { deckId: `${index}`, title, slides: makePages(1) })
    }
  })
  // Document 1 is 家事报告, which therefore comes first. The other two show that 2 sorts before 10, by
  // number and not by character.
  await opened.page.evaluate(() => part.rememberDocument('1'))
  await openLibrary()
  await opened.page.click('button:text("从文档库添加")')
  // Only the text of the rows, without their buttons.
  const titles = opened.page.locator(`${results} li .row-text`)
  await expect.poll(() => titles.allTextContents()).toEqual(['家事报告', '报告 2', '报告 10'])
})

test('a whole document goes behind the chosen item', async () => {
  await open(library => {
    storeDocument(library, { deckId: 'x', title: '活水的江河', slides: makePages(3) })
    // Kept for quick use, so it must not appear among the documents to choose from.
    storeDocument(library, { deckId: 'y', title: '临时页', slides: makePages(1) }, { quickUse: true })
  })
  await openLibrary()
  // An older insertion that could be undone; its offer has to disappear when the document is
  // added.
  await opened.page.evaluate(() => {
    part.state.undoInsert = { id: 'b', owner: part.state.owner.id }
  })
  // The two buttons are neighbours for the keyboard too.
  await opened.page.focus('#assistant-add-panel button[aria-label="导入幻灯片"]')
  // Tab has to lead straight to the button that lists the documents, and Enter presses it.
  await opened.page.keyboard.press('Tab')
  await opened.page.keyboard.press('Enter')
  await expect.poll(rows).toEqual(['活水的江河加入整份文档'])
  await opened.page.click(`${results} li button`)
  await expect.poll(status).toBe('已将「活水的江河」的 3 页加入本场流程。')
  expect(titles()).toEqual(['A', '第 1 页', '第 2 页', '第 3 页', 'B'])
  // Adding a document leaves the library, and the focus returns to the button that opened it.
  await opened.page.waitForSelector('#live-assistant[data-view="queue"] #assistant-add:focus')
  // It would take out another item than the message beside it tells of.
  expect(await opened.page.isVisible('#assistant-undo-insert')).toBe(false)
})

// The same search is used twice: from the library with its place behind A, and by the operation
// without it.
test('a passage is looked up from there, and goes to the place that the library names', async () => {
  await open()
  await opened.page.evaluate(
    passage => {
      // Answers every query with the one passage, so the test depends on the place and not on the
      // search.
      part.scene.search = () => [passage]
    },
    passageCue('p', 16, '神爱世人'),
  )
  await openLibrary()
  const scripture = opened.page.locator('#assistant-add-panel button:text-is("经文")')
  await scripture.click()
  // Closing the search must leave the library usable, so it is opened a second time from the same
  // button.
  await opened.page.keyboard.press('Escape')
  await scripture.click()
  await opened.page.keyboard.type('约 3 16')
  await opened.page.getByText('插入到「A」之后').waitFor()
  await opened.page.click('#assistant-cue-preview button:text("加入流程")')
  await expect.poll(titles).toEqual(['A', '约翰福音 3:16', 'B'])
  // The focus is inside the new row, wherever in it.
  await opened.page.waitForSelector('li:has-text("约翰福音 3:16") :focus')

  // By its key, while the service runs, one is looked up for now.
  await openLibrary()
  await opened.page.evaluate(() => part.operations.openScripture())
  await opened.page.keyboard.type('约 3 16')
  await opened.page.click('#assistant-cue-preview button:text("设为下一项")')
  // Set as the next item, the passage stands before A, while the one added from the library stays
  // where it was.
  await expect.poll(titles).toEqual(['约翰福音 3:16', 'A', '约翰福音 3:16', 'B'])
})

// The first attempt stores the countdown but fails at the list. The second must not store it
// again.
test('a countdown that the list refuses keeps its form, and is stored once', async () => {
  await open()
  await openLibrary()
  await choose('countdown')
  await opened.page.click('#assistant-add-panel button:has-text("新建倒计时")')
  const dialog = opened.page.locator('#assistant-dialog')
  await dialog.locator('[name="title"]').fill(' 会前 ')
  // 0.0167 minutes are 1.002 seconds, which become the 1 second expected below.
  await dialog.locator('[name="minutes"]').fill('0.0167')
  await dialog.locator('[name="finish"]').fill('')
  // Changes the stored flow behind the page, as another window would, which makes the first
  // attempt fail. B is no longer in it.
  storeFlow(opened.library, [hymnCue('a', 'A')], { liveQueueVersion: 7 })
  await dialog.locator('[type="submit"]').click()
  await dialog.getByText('清单已同步其他窗口的更改，请重试。').waitFor()
  // The spaces are still there: the form was kept as typed, and the title is trimmed only for
  // storing.
  expect(await dialog.locator('[name="title"]').inputValue()).toBe(' 会前 ')
  await dialog.locator('[type="submit"]').click()
  await expect.poll(titles).toEqual(['A', '会前'])
  // One row after two attempts, so the countdown was stored once.
  await expect.poll(rows).toEqual(['会前加入流程'])
  const task = { title: '会前', finish: '活动开始', seconds: 1, timing: 'duration' }
  expect(list().liveQueue[1]).toMatchObject({ kind: 'countdown', duration: 1, task })
})

test('a countdown that can not be pinned at the moment keeps its form', async () => {
  await open()
  await opened.page.click('#assistant-shortcuts-view')
  await opened.page.click('#assistant-add-shortcut')
  await choose('countdown')
  await opened.page.click('#assistant-add-panel button:has-text("新建倒计时")')
  const dialog = opened.page.locator('#assistant-dialog')
  await opened.page.evaluate(() => {
    // A cue begins while the countdown is being stored.
    const { storage, state } = part
    const { write } = storage
    // The real write finishes first, so the countdown is stored. Only then does playing begin, and
    // the pinning that follows is refused.
    storage.write = async transaction => {
      const result = await write(transaction)
      state.playing = true
      return result
    }
  })
  await dialog.locator('[type="submit"]').click()
  await dialog.getByText('正在执行，请稍候。').waitFor()
  // The refusal must not close the form, or the operator would have to type everything again.
  expect(await dialog.locator('[name="title"]').isVisible()).toBe(true)
})
