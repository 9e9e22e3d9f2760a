// Plays cues of every kind on a real screen, takes them down for a moment and brings them back.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page, Request, Route } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { CueContent } from '../../common/flow-records.ts'
import type { BlackFrame } from '../../common/frames/live-state.ts'
import type { CountdownFrame, VideoFrame } from '../../common/frames/media.ts'
import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import { type ConsoleParts, dockWorkbench, openExposed } from '../../testing/console-parts.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../../testing/documents.ts'
import { countdownCue, hymnCue, mediaCue, pageCue, passageCue, storeShortcuts } from '../../testing/flows.ts'
import { hang, type Program, startProgram } from '../../testing/program.ts'

/**
 * Exists in the page alone. Callbacks given to page.evaluate run there, so whatever they need from
 * a test has to be handed over as an argument.
 */
declare const parts: ConsoleParts

/**
 * One program, one page and one library serve the tests in turn. What a test leaves on the
 * screens, in the list or in the panels is still there for the next one.
 */
let program: Program
let page: Page
let deck: DeckDetails
let sermon: DeckDetails

const worship = countdownCue('worship', '请大家就座', 600)
/**
 * Wraps at midnight and keeps two digits: at 22 o'clock, three hours on is (22 + 3) % 24 = 1,
 * written as 01.
 */
const hourIn = (hours: number) => String((new Date().getHours() + hours) % 24).padStart(2, '0')
const laterHour = hourIn(3)
/**
 * The countdown's task is later edited to this hour, so a row that followed its task would show
 * another time than laterHour.
 */
const soonerHour = hourIn(2)
/** Until a time of day, under a name that the operator has given its row. */
const untilLater = {
  ...worship,
  task: {
    ...worship.task,
    title: '主日崇拜',
    text: '崇拜即将开始',
    timing: 'clock' as const,
    clock: `${laterHour}:00`,
  },
}

const sample = (name: string) => readFileSync(join(import.meta.dirname, '../../testing/media', name))

beforeAll(async () => {
  program = await startProgram({
    exposed: true,
    prepare: folders =>
      storeInProgram(folders, library => {
        const film = storeFile(library, sample('film.mp4'), 'video/mp4', 'film.mp4')
        const media = { type: 'video' as const, name: 'film.mp4', blob: film }
        // Page 3 alone carries the film, and page 2 has three reveals. Later tests lean on both:
        // they ask which page has media to play, and bring page 2 back at step 2.
        const slides = makePages(3, page => (page === 3 ? { media } : {}))
        deck = storeDocument(library, { slides }, { revealCounts: [1, 3, 1] })
        sermon = storeDocument(library, { deckId: 'sermon', title: '主日讲道', slides: makePages(2) })
        const music = storeFile(library, sample('music.mp3'), 'audio/mpeg', 'music.mp3')
        // The keys are the ids that the tests name in their media cues. An id without an entry
        // here, such as gone, has to be refused.
        library.commit([
          { space: 'mediaFiles', key: 'film', type: 'put', value: film },
          { space: 'mediaFiles', key: 'music', type: 'put', value: music },
          // The sample is short: on a busy machine it would end before a test does.
          { space: 'preferences', key: 'hanxing-media-playback-v1', type: 'put', value: '{"audioLoop":true}' },
        ])
        // The copy among the shortcuts gets an id of its own while the task inside stays the same,
        // so it and the row that a test adds to the flow are two records of one countdown.
        storeShortcuts(library, [{ ...untilLater, id: 'pinned' }])
      }),
  })
  page = await openExposed(program)
  await dockWorkbench(program)
})
// What the test before has sent may still be on its way: until then the list takes no change.
beforeEach(async () => {
  // The void drops what the delivery resolves to, so nothing has to be carried over from the page.
  await page.evaluate(async () => void (await parts.outputState.pendingDelivery))
  // Attached is enough: the button may lie in a view that is not shown at the moment, but it has
  // to be enabled.
  await page.waitForSelector('#assistant-playback-source:enabled', { state: 'attached' })
})
afterAll(() => program.close())

/**
 * Resolves with the outcome of the delivery and rejects with the page's own error, so a test can
 * check the counts as well as the message.
 */
const play = (cue: CueContent, options: { interruption?: string; original?: unknown } = {}) =>
  page.evaluate(([cue, options]) => parts.playCue(cue, options as object), [cue, options] as const)
const live = () => page.evaluate(() => parts.outputState.sent)
/**
 * Has to be taken before the interruption is played, for that replaces what is live. The frame it
 * gives is what restore later brings back.
 */
const capture = () => page.evaluate(() => parts.captureLive())
const restore = (frame: unknown, options = {}) =>
  page.evaluate(([frame, options]) => parts.restoreFrame(frame as BlackFrame, options), [frame, options] as const)
/**
 * The same keys cover the screens and uncover them, so the caller names the kind that must be seen
 * afterwards: black on the way in, the covered frame's kind on the way out. Waiting for it keeps
 * the next step of a test from overtaking the change.
 */
const toggleBlack = async (kind: string) => {
  await page.keyboard.press('Alt+b')
  await expect.poll(() => page.evaluate(() => parts.screens.shown()?.kind)).toBe(kind)
}

/**
 * One window is expected to show the cue and one has confirmed it. With a window that hangs, the
 * count of confirmed would be 0.
 */
const everywhere = { confirmed: 1, expected: 1 }
const previewed = (text: string) => page.locator('#assistant-preview-stage', { hasText: text })

test('a passage over a slide keeps its notes, and the slide comes back with its step and its custom show', async () => {
  // The position counts from 0: in the custom show [3, 2], position 1 is page 2, the page that the
  // cue names. Step 2 fits the three reveals of that page. The three values must agree, or there
  // would be no single place to come back to.
  const show = { showPages: [3, 2], showPosition: 1, step: 2 }
  const { state } = pageCue(deck, 2)
  expect(await play({ ...pageCue(deck, 2), state: { ...state, ...show } })).toMatchObject(everywhere)
  const original = await capture()
  expect(await play(passageCue('p', 16, '神爱世人'), { interruption: 'x', original })).toMatchObject(everywhere)
  // The passage carries the mark of the interruption and, for the stage, the page and step of the
  // slide beneath it. Both belong to the interruption alone, so they must be gone once the slide
  // is restored.
  expect(await live()).toMatchObject({
    assistantInterruption: 'x',
    stagePrompter: { deckId: 'deck', page: 2, step: 2 },
  })
  const [hall] = await program.outputs(1)
  await hall!.getByText('神爱世人').first().waitFor()

  expect(await restore(original)).toMatchObject(everywhere)
  const back = await live()
  expect(back).toMatchObject({ kind: 'presentation', page: 2, ...show })
  expect(back).not.toHaveProperty('assistantInterruption')
  expect(back).not.toHaveProperty('stagePrompter')
  // The presentation workspace keeps a position of its own beside what was sent. It has to return
  // as well, or the console and the screens would stand at different places.
  expect(await page.evaluate(() => parts.consoleState.presentation.current())).toMatchObject({ page: 2, ...show })

  // A captured slide is bound to the revision it was taken from. The cue after it has lost its
  // page key too; a cue whose revision alone is out of date still plays, as the test of the
  // opening check shows.
  await expect(restore({ ...original, revision: 'other' })).rejects.toThrow('原文档已更新或移除，无法返回原画面。')
  await expect(play(pageCue({ ...deck, revision: 'other' }, 2, { pageKey: 'gone' }))).rejects.toThrow(
    '文档已更新，请重新打开后执行。',
  )
})

test('only what plays on a page is offered to play on', async () => {
  const plays: unknown[] = []
  // Page 1 has no media and page 3 has the film, so the two captures give false and then true.
  for (const number of [1, 3]) {
    await play(pageCue(deck, number))
    plays.push(((await capture()) as PresentationFrame).mediaPlaying)
  }
  expect(plays).toEqual([false, true])
})

test('a film that was taken off goes on from there, or stands still there', async () => {
  expect(await play(mediaCue('film', 'video', '宣教短片'))).toMatchObject(everywhere)
  // The film has to be past its start before it is captured. At time 0, a film that began anew
  // could not be told from one that goes on from its place.
  await expect.poll(async () => ((await capture()) as VideoFrame).time).toBeGreaterThan(0.3)
  const original = (await capture()) as VideoFrame
  await play(hymnCue('a', '晨光颂'), { interruption: 'x', original })
  // The same capture is restored twice: first without resuming, which must leave the film standing
  // at its time, then with the default, which must let it run from there.
  await restore(original, { resumeMedia: false })
  expect(await live()).toMatchObject({ kind: 'video', playing: false, time: original.time })
  await restore(original)
  // A frame without startedAt falls back to 0, which lies far more than 10,000 ms before now. The
  // comparison then gives false, so a film that came back without running fails here.
  const { time, startedAt = 0 } = (await live()) as VideoFrame
  expect([time, Date.now() - startedAt < 10_000]).toEqual([original.time, true])
  await expect(play(mediaCue('gone', 'video', '短片'))).rejects.toThrow('视频文件已移除，请重新导入。')
})

test('music that was started over a film goes on when the film is back, and other music gives way to it', async () => {
  const isPlaying = () => page.evaluate(() => !parts.consoleState.mediaWorkspace.backgroundState()?.paused)
  const music = mediaCue('music', 'audio', '安静等候')
  await play(mediaCue('film', 'video', '晨光'))
  await play(music)
  // Black is the short way off the screens and back, the capture below the long one. Music that
  // was started while the film was showing has to survive both.
  await toggleBlack('black')
  await toggleBlack('video')
  expect(await isPlaying()).toBe(true)
  const original = await capture()
  await play(passageCue('p', 16, '神爱世人'), { interruption: 'x', original })
  await restore(original)
  expect(await isPlaying()).toBe(true)

  await play(mediaCue('film', 'video', '宣教短片'))
  // A film that is played anew silences the music, unlike the same film coming back from black or
  // from a capture.
  expect(await isPlaying()).toBe(false)
  // Now the order is turned round: the music starts while the film is already covered by black.
  // When the film returns, it is the music that gives way.
  await toggleBlack('black')
  await play(music)
  await toggleBlack('video')
  expect(await isPlaying()).toBe(false)
})

test('after an interruption a countdown goes on with its own music', async () => {
  const { task, ...cue } = countdownCue('c', '会前', 600)
  const sounding = { ...task, music: 'morning' }
  const isSounding = () => page.evaluate(() => parts.consoleState.countdownSound.enabled())
  expect(await play({ ...cue, task: sounding })).toMatchObject(everywhere)
  // The moment at which the countdown runs out. If it is the same after the restore, the
  // interruption has used up the countdown's time and has not started it over.
  const { endAt } = (await live()) as CountdownFrame
  expect(await isSounding()).toBe(true)
  // Another task has been on air since, and has left its copy.
  const original = await capture()
  const other = countdownCue('d', '默祷', 60)
  await play(other, { interruption: 'x', original })
  expect(await isSounding()).toBe(false)
  await restore(original)
  expect(await live()).toMatchObject({ kind: 'countdown', id: task.id, endAt })
  expect(await isSounding()).toBe(true)

  // Sound in the background takes over from it, and the screens keep the countdown.
  expect(await play(mediaCue('music', 'audio', '安静等候'))).toBeUndefined()
  // Background sound goes to no screen, so the play above has no outcome to give, and the
  // countdown remains the frame that was sent last.
  expect(await isSounding()).toBe(false)
  expect(await page.evaluate(() => parts.consoleState.mediaWorkspace.backgroundState())).toMatchObject({
    id: 'music',
    paused: false,
  })
  expect((await live())?.kind).toBe('countdown')
})

test('the music of a countdown waits under black, and sounds on after it', async () => {
  const { task, ...cue } = countdownCue('c', '会前', 600)
  // Asks the audio elements in the page and not the console's state, so it tells whether something
  // really runs. One element that is not paused is enough.
  const isHeard = () => page.evaluate(() => [...document.querySelectorAll('audio')].some(({ paused }) => !paused))
  await play({ ...cue, task: { ...task, music: 'morning' } })
  await expect.poll(isHeard).toBe(true)
  await toggleBlack('black')
  await expect.poll(isHeard).toBe(false)
  await toggleBlack('countdown')
  await expect.poll(isHeard).toBe(true)
})

test('a film in the background stands in the dock until it is stopped or a film goes onto the screens', async () => {
  const film = mediaCue('film', 'video', '会前风景', 'film', { runMode: 'background' })
  const players = () => page.evaluate(() => parts.consoleState.liveAssistant.audioDock.querySelectorAll('video').length)
  // Played twice on purpose: the second play must take over the player in the dock and not add
  // another beside it.
  await play(film)
  await play(film)
  expect(await players()).toBe(1)
  await play(hymnCue('a', '晨光颂'))
  expect(await players()).toBe(1)
  // The same film, this time for the screens. The song before it left the player in the dock
  // alone; a film that goes onto the screens must clear it.
  await play(mediaCue('film', 'video', '宣教短片'))
  expect(await players()).toBe(0)
  // A missing file has another message here than for a film that is meant for the screens, so the
  // two refusals can be told apart.
  await expect(play({ ...film, mediaId: 'gone' })).rejects.toThrow('找不到视频文件，请重新导入。')
})

test('a song that is sent leaves an open editor alone, and else can be turned in the hymn workspace', async () => {
  const current = () => page.evaluate(() => parts.consoleState.hymnWorkspace.current()?.title)
  await play(hymnCue('a', '晨光颂', ['清晨的光']))
  expect(await current()).toBe('晨光颂')
  // This class on the body is how the console knows of an open editor. While it is set, the song
  // reaches the screens but the workspace keeps the former one. It is taken off below, or the
  // later songs would not be followed either.
  await page.evaluate(() => document.body.classList.add('slide-workspace-open'))
  await play(hymnCue('b', '三一颂', ['赞美真神']))
  expect(await current()).toBe('晨光颂')
  await page.evaluate(() => document.body.classList.remove('slide-workspace-open'))
  expect(await live()).toMatchObject({ title: '三一颂', lyricStyle: { size: expect.any(Number) } })
})

test('a song is previewed in the look that it gets on the screens', async () => {
  const song = hymnCue('d', '晨光颂', ['清晨的光'])
  const previewed = await page.evaluate(async song => {
    const stage = document.createElement('div')
    stage.className = 'stage'
    document.body.append(stage)
    await parts.previewCue(song, stage)
    const color = stage.querySelector<HTMLElement>('.hymn-stage')!.style.getPropertyValue('--projection-text-bg')
    // Taken out again because the page is shared: a stage left behind would be found by whatever
    // looks for one later.
    stage.remove()
    return color
  }, song)
  await play(song)
  const [hall] = await program.outputs(1)
  const stage = hall!.locator('.hymn-stage', { hasText: '清晨的光' })
  // Makes sure first that there is a colour at all. Two empty values would be equal too, and the
  // comparison below would prove nothing.
  expect(previewed).toMatch(/^#/)
  expect(await stage.evaluate(({ style }) => style.getPropertyValue('--projection-text-bg'))).toBe(previewed)
})

test('a passage is previewed on the background that it gets on the screens, whatever the panel shows', async () => {
  const passage = passageCue('p', 17, '神差他的儿子降世')
  const previewed = await page.evaluate(async passage => {
    // Sets the panel to a pattern by hand, so a preview that read the panel and not the passage's
    // own look would differ from the hall.
    parts.panelState.preview.pattern = 'orbit'
    const stage = document.createElement('div')
    await parts.previewCue(passage, stage)
    return stage.dataset.pattern
  }, passage)
  await play(passage)
  const [hall] = await program.outputs(1)
  const stage = hall!.locator('#output', { hasText: '神差他的儿子降世' })
  expect(previewed).toBe(await stage.getAttribute('data-pattern'))
})

test('a song that was corrected since it came into the list is sung as corrected', async () => {
  const search = () => page.evaluate(() => parts.consoleState.hymnWorkspace!.assistantSearch('坚固堡垒', 'lyrics', 1))
  const [song] = await search()
  const { songRevision, sections } = song!.state
  // The cue as an older list would hold it: an outdated revision and a single section of other
  // words, the rest as the search found it. Playing it has to replace both with what the library
  // has now.
  const state = { ...song!.state, songRevision: 'older', sections: [{ lines: ['我们的神是座山成'] }] }
  expect(await play({ ...song!, state })).toMatchObject(everywhere)
  const { lines } = (sections as { lines: string[] }[])[0]!
  // Arrays have to agree in length here, so one placeholder for each section checks their number
  // without their words: a song of four sections must be sent with four, not with the one of the
  // old cue.
  expect(await live()).toMatchObject({ songRevision, sections: sections!.map(() => expect.anything()) })
  const [hall] = await program.outputs(1)
  await hall!.getByText(lines[0]!).first().waitFor()
})

test('a song counts as shown also when the hymn workspace can not follow', async () => {
  await page.evaluate(() => {
    const workspace = parts.consoleState.hymnWorkspace!
    const { restore } = workspace
    // Fails a single time: the real method is put back before the error is thrown, so the tests
    // that follow are not touched. As the function is async, the caller meets the error as a
    // rejection.
    workspace.restore = async () => {
      workspace.restore = restore
      throw new Error('找不到诗歌。')
    }
  })
  // The outcome counts the windows that show the song. Trouble in the console's own workspace must
  // not turn a song that is on the screens into a failure.
  expect(await play(hymnCue('c', '普天颂赞'))).toMatchObject(everywhere)
})

test('the booth goes along from page to page, also over a song between them', async () => {
  const selected = () => page.evaluate(() => parts.consoleState.presentation.current()?.page)
  await play(pageCue(deck, 1))
  // Gives the booth a document to go along with. Page 2 then moves it, the song leaves it at 2,
  // and page 3 moves it again, although the song was on the screens in between.
  await page.evaluate(state => parts.consoleState.presentation.select(state), pageCue(deck, 1).state)
  await play(pageCue(deck, 2))
  await play(hymnCue('a', '晨光颂'))
  expect(await selected()).toBe(2)
  await play(pageCue(deck, 3))
  expect(await selected()).toBe(3)
})

test('after ten items of the list the recent projections name its songs, passages and documents, each once', async () => {
  const cues = [
    hymnCue('r1', '奇异恩典'),
    passageCue('r2', 16, '神爱世人'),
    pageCue(deck, 1),
    mediaCue('film', 'video', '宣教短片'),
    pageCue(deck, 3),
    countdownCue('r3', '默祷', 60),
    hymnCue('r4', '平安夜'),
    pageCue(sermon, 2),
    mediaCue('music', 'audio', '安静等候'),
    passageCue('r5', 17, '因为神差他的儿子降世'),
  ]
  await page.evaluate(async cues => {
    await parts.screens.send({ kind: 'black' })
    // Each item is waited for before the next is added, so the list has them in the order of the
    // array.
    for (const cue of cues) await parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'end' })
  }, cues)
  const target = () => page.textContent('#assistant-next-target')
  for (const { title } of cues) {
    // Waits until the console names this item as the next one and the button is enabled. A press
    // before that would fall into the delivery of the item before.
    await expect.poll(target).toBe(title)
    await page.waitForSelector('#assistant-next:enabled', { state: 'attached' })
    await page.keyboard.press('Alt+Shift+ArrowRight')
  }
  await expect.poll(target).toBe('流程已结束')
  // Film, countdown and music are left out, and the document with pages 1 and 3 counts once, so
  // ten items make six entries, the newest first. The slice cuts off what earlier tests have
  // projected.
  const recent = async () => (await page.locator('#recent-list .row-text > span').allTextContents()).slice(0, 6)
  await expect.poll(recent).toEqual(['约翰福音 3:17', sermon.title, '平安夜', deck.title, '约翰福音 3:16', '奇异恩典'])
})

test('the next page of the list is read and drawn before it is asked for', async () => {
  const readsPage = (request: Request) =>
    request.url().endsWith('/storage') && request.postDataJSON().action === 'presentation-page'
  // Set up before the cue is added: the read may be over by the time the call below returns, and a
  // wait begun after it would never end.
  const isRead = page.waitForResponse(response => readsPage(response.request()))
  await page.evaluate(
    async cue => {
      await parts.screens.send({ kind: 'black' })
      await parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'next' })
    },
    pageCue(sermon, 1),
  )
  await isRead
  // From here on, reading a page fails while other requests to the storage pass. The page can
  // therefore come onto the screens only from what was read ahead.
  await page.route('**/storage', route => (readsPage(route.request()) ? route.abort() : route.fallback()))
  await page.waitForSelector('#assistant-next:enabled', { state: 'attached' })
  await page.keyboard.press('Alt+Shift+ArrowRight')
  await expect.poll(() => page.evaluate(() => parts.screens.shown())).toMatchObject({ deckId: 'sermon', page: 1 })
  await page.unroute('**/storage')
})

test('a page that is still being checked gives way to black', async () => {
  await play(hymnCue('a', '晨光颂'))
  const outcome = await page.evaluate(
    async cue => {
      // Not awaited yet: the key for black follows in the same turn, while the page is still being
      // checked. The catch is attached at once, so the rejection arrives as its message and is not
      // left unhandled.
      const played = parts.playCue(cue).catch((error: Error) => error.message)
      window.dispatchEvent(new KeyboardEvent('keydown', { key: 'b', altKey: true }))
      const message = await played
      // The play is over when its message is there, but black may still be on its way. Without
      // this wait, the kind read below could be the one before it.
      await parts.outputState.pendingDelivery
      return [message, parts.outputState.sent?.kind]
    },
    pageCue(deck, 2),
  )
  expect(outcome).toEqual(['本次发送已被新的投屏操作替换。', 'black'])
})

test('a step that black or the end of the session has overtaken leaves the list where it was, and the screens alone', async () => {
  await page.evaluate(
    async cues => {
      // Each cue goes to the place right after the current one, so the one added last stands
      // first: the song, then the film. The step below sends the song and leaves the film as the
      // next item.
      for (const cue of cues) await parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'next' })
      parts.consoleState.liveAssistant!.moveStep(1)
    },
    [mediaCue('film', 'video', '宣教短片'), hymnCue('before', '晨光颂')],
  )
  const target = () => page.textContent('#assistant-next-target')
  await expect.poll(target).toBe('宣教短片')
  await page.waitForSelector('#assistant-next:enabled', { state: 'attached' })
  // The source text of these functions is run in the page, so they can use nothing from the scope
  // of the test.
  const takeOver = [
    () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'b', altKey: true })),
    () => {
      document.querySelector<HTMLElement>('#end-scene')!.click()
      document.querySelector<HTMLElement>('#end-scene-dialog button[value="end"]')!.click()
    },
  ]
  for (const [index, act] of takeOver.entries()) {
    // Writes the function into the script itself, so the step and what overtakes it run in one
    // turn. Two calls from the test would give the film time to get through in between. The first
    // round is black, the second the end of the session.
    await page.evaluate(`parts.consoleState.liveAssistant.moveStep(1); (${act})()`)
    const shown = () => page.evaluate(() => parts.screens.shown()?.kind)
    await expect.poll(shown).toBe(index ? undefined : 'black')
    // The film would have been read by now.
    await page.waitForTimeout(500)
    expect([await shown(), await page.isVisible('#assistant-recovery')]).toEqual([index ? undefined : 'black', false])
    // After black the film must still be the next item: the step that was overtaken does not count
    // as done.
    if (!index) expect(await target()).toBe('宣教短片')
  }
  // The end of the session stops the step that was under way, not what is sent after it.
  expect(await play(hymnCue('after', '普世欢腾'))).toMatchObject(everywhere)
})

test('what the library has yet to read for a press does not come after black or the end of the session', async () => {
  const shown = () => page.evaluate(() => parts.screens.shown()?.kind)
  const black = () => page.keyboard.press('Alt+b')
  const end = async () => {
    await page.click('#end-scene')
    await page.click('#end-scene-dialog button[value="end"]')
  }
  const showVerse = async () => {
    const passage = passageCue('p', 16, '神爱世人')
    // The void lets the call return at once. The reading is held back by the route, and the test
    // itself lets it go only later, so waiting here would never end.
    await page.evaluate(passage => void parts.consoleState.liveAssistant!.projectScripture(passage), passage)
  }
  const showWithEdition = async () => {
    await page.click('#scripture-versions')
    await page.getByLabel('繁体中文 · 和合本').check()
    await page.click('#scripture-version-apply')
    await page.click('#scripture-push-temporary')
  }
  const playMusic = async () => {
    // The music is expected to be overtaken. Its rejection is swallowed in the page, as nobody
    // there waits for it.
    await page.evaluate(music => void parts.playCue(music).catch(() => {}), mediaCue('music', 'audio', '安静等候'))
  }
  await page.click('#mode-bible')
  await page.fill('#search', '约 3:17')
  await page.press('#search', 'Enter')
  for (const [begin, overtake] of [
    [showVerse, black],
    [showVerse, end],
    [showWithEdition, black],
    [playMusic, end],
  ] as const) {
    // Every round starts from a countdown on the screens. Without it, the black or the empty
    // screens of the round before would already look like the expected result.
    await play(countdownCue('break', '休息', 600))
    const reading = Promise.withResolvers<void>()
    const hold = async (route: Route) => {
      await reading.promise
      await route.fallback()
    }
    for (const files of ['**/storage', '**/*.txt']) await page.route(files, hold)
    await begin()
    await overtake()
    const expected = overtake === black ? 'black' : undefined
    await expect.poll(shown).toBe(expected)
    // The reading is let go only when black or the end is through. That way the late cue is sure
    // to come second, which is the order under test.
    await expect.poll(() => page.evaluate(() => parts.screens.isBusy())).toBe(false)
    reading.resolve()
    await page.unrouteAll({ behavior: 'wait' })
    // What was held would be on the screens by now, or sound.
    await page.waitForTimeout(1000)
    const music = await page.evaluate(() => parts.consoleState.mediaWorkspace!.backgroundState())
    // The message names the pair, such as showVerse, black, because the four rounds share this
    // line. No background sound may have started either.
    expect([await shown(), music], `${begin.name}, ${overtake.name}`).toEqual([expected, undefined])
  }
})

test('a page that is refused leaves alone what is on its way to the screens', async () => {
  expect(await play(hymnCue('after', '普世欢腾'))).toMatchObject(everywhere)
  await page.click('#mode-presentation')
  await page.evaluate(async state => {
    parts.consoleState.presentation!.select(state)
    await parts.consoleState.presentation!.openBooth()
  }, pageCue(deck, 2).state)
  const reading = Promise.withResolvers<void>()
  await page.route('**/storage', async route => {
    // Holds only the request that names the film. The others pass, so the booth can still be
    // worked in the meantime.
    if (route.request().postData()?.includes('"film"')) await reading.promise
    await route.fallback()
  })
  // Awaited only after the booth's page has been refused. The film is still held then, and the
  // refusal must not cancel it.
  const played = play(mediaCue('film', 'video', '宣教短片'))
  await page.click('#booth-send:text("上屏第 2 页")')
  await page.getByText('请先切换播放文档。').waitFor()
  reading.resolve()
  expect(await played).toMatchObject(everywhere)
  await page.unrouteAll({ behavior: 'wait' })
})

test('a song that no screen showed at first can be turned after the second try', async () => {
  const [hall] = await program.outputs(1)
  await hang(hall!)
  // Both tries run inside one call, because retry is a function and could not be carried from the
  // page to the test. The first finds the hanging window and counts 0, the second counts 1, and
  // only then is the song looked for in the workspace.
  const outcome = await page.evaluate(
    async song => {
      const first = await parts.playCue(song)
      const second = await first?.retry?.()
      return [first?.confirmed, second?.confirmed, parts.consoleState.hymnWorkspace.current()?.title]
    },
    hymnCue('r', '以马内利'),
  )
  expect(outcome).toEqual([0, 1, '以马内利'])
})

test('a song that interrupts keeps its mark while its lyrics are turned, and another song does not', async () => {
  const song = hymnCue('t', '三一颂')
  // Two sections give something to turn to. The pages count from 0, so the first is lyricPage 0
  // and the next press leads to 1.
  const sections = [{ lines: ['赞美真神'] }, { lines: ['万福之源'] }]
  await page.click('#mode-hymns')
  await play({ ...song, state: { ...song.state, sections } }, { interruption: 'x', original: await capture() })
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  await page.click('#hymn-section-send')
  await expect.poll(live).toMatchObject({ lyricPage: 0, assistantInterruption: 'x' })
  // The label is part of the condition: the click waits until the button offers the next screen
  // itself and not a preview of it.
  await page.click('#hymn-section-next:has-text("下一屏"):not(:has-text("预览"))')
  await expect.poll(live).toMatchObject({ lyricPage: 1, assistantInterruption: 'x' })
  // Another song, taken from the results and pushed by hand. It was not part of the interruption,
  // so it must come without the mark.
  await page.click('#hymn-results .hymn-result > .row >> nth=0')
  await page.click('#push:enabled')
  await expect.poll(async () => (await live())?.title).not.toBe('三一颂')
  expect(await live()).not.toHaveProperty('assistantInterruption')
})

test('black for a moment keeps the mark of an interruption, and the place of a film', async () => {
  const original = await capture()
  await play(mediaCue('film', 'video', '宣教短片'), { interruption: 'x', original })
  await page.keyboard.press('Alt+b')
  // Black bears the mark itself and holds the film beneath it in covered. The second press needs
  // both to bring the film back as part of the same interruption.
  await expect.poll(live).toMatchObject({ kind: 'black', assistantInterruption: 'x', covered: { kind: 'video' } })
  // The second press comes only when no delivery is under way, so it answers to black and not to a
  // change that is still running.
  await expect.poll(() => page.evaluate(() => parts.outputState.pendingDelivery === undefined)).toBe(true)
  await page.keyboard.press('Alt+b')
  await expect.poll(live).toMatchObject({ kind: 'video', assistantInterruption: 'x' })
})

test('windows that are away and a moment of black end neither a countdown nor the list', async () => {
  const items = () => page.evaluate(() => parts.consoleState.liveAssistant!.items().map(({ title }) => title))
  // Offers the list another document while the countdown is off the screens. A list that took the
  // countdown for ended could go over to it, and its titles would no longer be those noted before.
  const openOther = () => page.evaluate(deck => parts.consoleState.liveAssistant!.context(deck), sermon)
  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-choose-document-source')
  await page.click('#assistant-dialog .row:has-text("活水的江河")')
  await page.locator('#assistant-source-label', { hasText: '文档 · 活水的江河' }).waitFor()
  await play(countdownCue('break', '休息', 600))
  // Together they identify the run. The push after each moment away must bring back this run with
  // its old end, not begin a new one.
  const { runId, endAt } = (await live()) as CountdownFrame
  const before = await items()
  await page.click('#mode-countdown')
  await page.locator('#countdown-library li', { hasText: '休息' }).locator('button').first().click()
  const [hall] = await program.outputs(1)
  // Two ways off the screens: Escape in the output window itself, and black from the console. Each
  // is followed by the same way back.
  for (const hide of [() => hall!.keyboard.press('Escape'), () => page.keyboard.press('Alt+b')]) {
    await hide()
    await expect.poll(() => page.evaluate(() => parts.screens.shown()?.kind)).not.toBe('countdown')
    await page.waitForSelector('#push:enabled')
    await openOther()
    expect(await items()).toEqual(before)
    await page.click('#push')
    await expect.poll(() => page.evaluate(() => parts.screens.shown())).toMatchObject({ runId, endAt })
  }
})

test('a button leads on through a long text, and the next step to the next item', async () => {
  const lines = Array.from({ length: 30 }, (_, line) => `第 ${line + 1} 行的歌词`)
  const [hall] = await program.outputs(1)
  const isLastSeen = () =>
    hall!.evaluate(() => {
      // The last element of the track is in view when its lower edge is not below the window: in a
      // window 1080 high, an edge at 1500 gives false and one at 1000 gives true.
      const { bottom } = [...document.querySelectorAll('.hymn-track *')].at(-1)!.getBoundingClientRect()
      return bottom <= innerHeight
    })
  const more = page.getByRole('button', { name: '上屏后续内容 ↓' })
  await page.click('#mode-bible')
  await page.click('#assistant-flow-view')
  await page.evaluate(
    async cues => {
      // Added in reverse: both go to the next place, so the long song, added last, comes before
      // the other.
      for (const cue of cues) await parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'next' })
    },
    [hymnCue('after', '三一颂'), hymnCue('long', '长诗', lines)],
  )
  const next = page.locator('#assistant-next')
  await next.and(page.locator(':enabled[title*="长诗"]')).click()
  await more.waitFor()
  expect([await isLastSeen(), await next.innerText()]).toEqual([false, '上屏下一项'])
  // Whatever covers it for a moment, it comes back to where it stood.
  await more.click()
  const place = () => hall!.evaluate(() => document.querySelector('.hymn-viewport')?.scrollTop)
  // Greater than 0 shows that the press has scrolled the text. The exact place is then compared
  // after black, where a song that began at its top again would give 0.
  await expect.poll(place).toBeGreaterThan(0)
  const before = await place()
  await page.keyboard.press('Alt+b')
  await expect.poll(place).toBeUndefined()
  await page.waitForSelector('#blackout.primary:enabled')
  await page.keyboard.press('Alt+b')
  await expect.poll(place).toBe(before)
  // Each round presses the button once if it can be pressed, so the number of screens need not be
  // known. It ends when the last line is in view and nothing more is offered.
  await expect
    .poll(async () => {
      if (await more.isEnabled()) await more.click()
      return [await isLastSeen(), await more.isEnabled()]
    })
    .toEqual([true, false])
  // One press more would else send the next item.
  await page.waitForSelector('#assistant-flow-view:focus')

  await next.and(page.locator(':enabled[title*="三一颂"]')).click()
  await hall!.getByText('三一颂').first().waitFor()
  // Goes back to the long song to leave it a second time, now with the rest of its text still
  // waiting: the next step must not demand that it is read through.
  await page.click('#assistant-previous:enabled')
  await more.waitFor()
  // Nobody has to read it to its end.
  await next.and(page.locator(':enabled[title*="三一颂"]')).click()
  await hall!.getByText('三一颂').first().waitFor()
})

test('a song that is edited while its row is chosen is previewed as edited', async () => {
  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.click('.hymn-formats > :text("歌词")')
  await page.click('#hymn-add-destination')
  await page.getByRole('menuitem', { name: '加入本场流程' }).click()
  // The list is shared with the tests before, so the last row with this title is the one that was
  // just added.
  await page.locator('#assistant-list .cue-row', { hasText: '坚固堡垒' }).last().locator('.cue-select').click()
  await previewed('坚固').waitFor()
  await page.click('#hymn-more-toggle')
  await page.click('#hymn-lyrics-edit')
  await page.fill('#hymn-lyrics-editor textarea', '晨光照亮大地')
  await page.click('dialog[open] .primary')
  // The row is not chosen again after the edit: the open preview has to follow the new words by
  // itself.
  await previewed('晨光照亮大地').waitFor()
})

test('a song from the hymn room leaves the library open: no step button takes the place of its tabs', async () => {
  await page.click('#assistant-flow-view')
  await page.click('#assistant-add')
  // Adds the song past the library panel, while that panel is open. The panel must stay, and the
  // song is looked for in the list only after going back.
  await page.evaluate(song => parts.consoleState.liveAssistant!.addHymn(song, 'flow'), hymnCue('e', '普世欢腾'))
  await page.locator('#assistant-status', { hasText: '已插入' }).waitFor()
  expect(await page.isVisible('#assistant-add-panel')).toBe(true)
  await page.click('#assistant-back')
  await page.locator('#assistant-list', { hasText: '普世欢腾' }).waitFor()
})

test('the opening check names a page that was corrected since it came into the list, though it plays', async () => {
  // Only the revision is out of date and the page can still be found, so the check reports it
  // while the cue plays all the same.
  const page1 = pageCue({ ...deck, revision: 'older' }, 1, { title: '主题经文' })
  await page.evaluate(cue => parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'end' }), page1)
  await page.click('#assistant-readiness')
  await page.locator('.readiness-report li', { hasText: '主题经文：文档版本已更新。' }).waitFor()
  await page.locator('#assistant-dialog').getByRole('button', { name: '关闭' }).click()
  expect(await play(page1)).toMatchObject(everywhere)
})

test('a countdown in the lists stays as it was put there, whatever becomes of its task', async () => {
  // Opens the view before it reads the row, so each reading also switches the list. The two views
  // must be read one after the other.
  const rowIn = async (view: 'shortcuts' | 'flow') => {
    await page.click(`#assistant-${view}-view`)
    const row = page.locator('#assistant-list .cue-row', { hasText: untilLater.title })
    return (await row.locator('small').allTextContents()).join()
  }
  const rows = async () => [await rowIn('shortcuts'), await rowIn('flow')]
  const clock = async () => ((await live()) as CountdownFrame).clock
  const isSounding = () => page.evaluate(() => parts.consoleState.countdownSound.enabled())
  await page.evaluate(cue => parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'end' }), untilLater)
  expect(await play(untilLater)).toMatchObject(everywhere)
  await expect.poll(rows).toEqual([`倒计时 · 到 ${laterHour}:00`, `倒计时 · 到 ${laterHour}:00`])
  await page.locator('#assistant-list .cue-row', { hasText: untilLater.title }).locator('.cue-select').click()
  await previewed('崇拜即将开始').waitFor()

  await page.click('#mode-countdown')
  await page.locator('#countdown-list .imported-file-pick', { hasText: untilLater.task.title }).click()
  await page.click('#countdown-edit')
  // Changes the task in time, music and text at once. Each of the three is looked for afterwards
  // in the rows, the preview or the frame, where none may appear.
  await page.fill('#countdown-clock-hour', soonerHour)
  await page.fill('#countdown-clock-minute', '56')
  await page.selectOption('#countdown-music', 'morning', { force: true })
  await page.fill('#countdown-text', '请预备心')
  await page.click('#countdown-save')
  // Waits until the task's own list shows the new time. Read earlier, the rows would be unchanged
  // merely because nothing had been saved yet.
  await page.locator('#countdown-list', { hasText: `${soonerHour}:56` }).waitFor()
  expect(await rows()).toEqual([`倒计时 · 到 ${laterHour}:00`, `倒计时 · 到 ${laterHour}:00`])
  await page.locator('#assistant-list .cue-row', { hasText: untilLater.title }).locator('.cue-select').click()
  await previewed('崇拜即将开始').waitFor()
  expect(await play(untilLater)).toMatchObject(everywhere)
  // The edited task has music, the cue's own copy does not. Silence therefore shows that the copy
  // was played and not the task.
  expect([await clock(), await isSounding()]).toEqual([`${laterHour}:00`, false])
})

test('a countdown that is played after its time of day says that it begins, and so does its preview', async () => {
  // Takes hours and minutes only, such as 09:41 out of 09:41:27. The minute has already begun, so
  // this time of day is reached or past when the cue is played.
  const [, clock] = /(\d\d:\d\d)/.exec(new Date().toTimeString())!
  const late = { ...untilLater, title: '迟到的倒计时', task: { ...untilLater.task, id: 'late', clock: clock! } }
  await page.evaluate(cue => parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'end' }), late)
  await page.click('#assistant-flow-view')
  await page.locator('#assistant-list .cue-row', { hasText: late.title }).locator('.cue-select').click()
  await previewed('活动开始').waitFor()
  expect(await play(late)).toMatchObject(everywhere)
  const [hall] = await program.outputs(1)
  await hall!.getByText('活动开始').first().waitFor()
})

test('right after a start a reading waits for the language that was chosen beside it', async () => {
  await page.evaluate(
    async cue => void (await parts.consoleState.liveAssistant!.add(cue, undefined, { position: 'next' })),
    passageCue('reading', 16, '神爱世人'),
  )
  await page.click('#mode-bible')
  await page.click('#scripture-versions')
  await page.getByLabel('英文 · WEB').check()
  await page.click('#scripture-version-apply')
  await page.waitForSelector('#scripture-version-panel', { state: 'hidden' })
  // The promise is given the route itself, so the request stands still until the test continues
  // it. Only the first one is caught.
  const held = Promise.withResolvers<Route>()
  await page.route('**/niv.txt', held.resolve, { times: 1 })
  // Returns as soon as the new page begins to load and not when it is complete, so the key press
  // below can come while the chosen edition is still on its way.
  await page.reload({ waitUntil: 'commit' })
  await page.locator('#assistant-next:enabled[title*="约翰福音 3:16"]').waitFor({ state: 'attached' })
  await page.keyboard.press('Alt+Shift+ArrowRight')
  // The status shows that the press was taken and is waiting. Only then is the text let through,
  // and the English verse must be in the hall with the reading.
  await page.locator('#assistant-status', { hasText: '正在发送画面…' }).waitFor({ state: 'attached' })
  await (await held.promise).continue()
  const [hall] = await program.outputs(1)
  await hall!.getByText('For God so loved the world').first().waitFor()
})
