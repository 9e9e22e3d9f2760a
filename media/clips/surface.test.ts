/*
 * Checks in a real browser page how a stage draws, places, mutes, replaces and frees the player of
 * a film or sound, and how a media file is tested by decoding it. Sample files are put into the
 * page's storage first; after that most steps go through render, which draws a frame on the one
 * stage and reports the answer, the muting and the visible text. Page, stage and player live on
 * from one test to the next, so the order counts, and a test that needs a fresh player first draws
 * undefined.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { VideoFrame } from '../../common/frames/media.ts'
import { openPart, type PartPage } from '../../testing/browser.ts'
import { type Samples, samples } from '../../testing/media.ts'
import type * as Part from '../../testing/media-part.ts'

/**
 * These two exist in the page alone. A function given to evaluate is sent there as source text, so
 * it can use them but no variable of this module; frames are therefore passed as arguments.
 */
declare const part: typeof Part
declare const sample: Samples['sample']

/**
 * Without startedAt this frame counts as waiting for the screens, although playing is true. It
 * runs once render or a test adds a start.
 */
const playing: VideoFrame = { kind: 'video', mediaId: 'film.mp4', title: '见证', playing: true, time: 0 }

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('testing/media-part.ts', { html: '<div class="stage"></div>' })
  page = opened.page
  // Has to run before the write below, whose callback calls sample inside the page.
  await page.evaluate(samples)
  await page.evaluate(() =>
    part.storage.write(access => {
      for (const name of ['film.mp4', 'phone.mp4', 'music.mp3'] as const) access.put('mediaFiles', name, sample(name))
    }),
  )
})
afterAll(() => expect(opened.errors).toEqual([]))

/** Draws the frame, which plays from now on, and tells what came of it. */
async function render(frame: VideoFrame | undefined, options = {}) {
  const drawn = await page.evaluate(
    async ([frame, options]) => {
      const stage = document.querySelector<HTMLElement>('.stage')!
      // The start is read from the page's own clock, the one videoPosition compares it with. An
      // undefined frame is passed on as it is and empties the stage.
      const isShown = await part.renderVideo(stage, frame && { ...frame, startedAt: Date.now() }, options)
      return { isShown, muted: stage.querySelector('video')?.muted }
    },
    [frame, options] as const,
  )
  return { ...drawn, text: await page.locator('.stage').innerText() }
}

// The clock stands at 60 000 ms, so a start at 55 000 adds 5 s to the 12: 17 without a known
// length, 17 % 15 = 2 in a loop, and 15 at the end of a film that does not loop. A start in the
// future adds 0 rather than taking time away, and loop means nothing while the film stands still.
test.each([
  ['plays on', { time: 12, playing: true, startedAt: 55_000 }, undefined, 17],
  ['begins again', { time: 12, playing: true, startedAt: 55_000, loop: true }, 15, 2],
  ['stays at its end', { time: 12, playing: true, startedAt: 55_000 }, 15, 15],
  ['stands still', { time: 12, playing: false, startedAt: 55_000, loop: true }, 15, 12],
  ['has not begun by another clock', { time: 12, playing: true, startedAt: 70_000 }, 15, 12],
  ['has no known length yet', { time: 12, playing: true, startedAt: 55_000, loop: true }, Number.NaN, 17],
])('a film that %s is where it should be', async (_, state, duration, expected) => {
  const position = await page.evaluate(([state, duration]) => part.videoPosition(state, duration, 60_000), [
    state,
    duration,
  ] as const)
  expect(position).toBe(expected)
})

test('a film plays, keeps its player through changes of its playback and is not sought for the same state', async () => {
  expect(await render(playing)).toEqual({ isShown: true, muted: false, text: '' })
  const seen = await page.evaluate(async playing => {
    const stage = document.querySelector<HTMLElement>('.stage')!
    const video = stage.querySelector('video')!
    await new Promise(resolve => video.addEventListener('timeupdate', resolve, { once: true }))
    const seeks: number[] = []
    // Hides the real property on this one player, so that each attempt to seek is recorded and
    // none is carried out. As no seeked event follows, the first answer comes when the time limit
    // in seek runs out. The second frame is a copy with equal values and must add no entry, since
    // renderVideo compares the joined playback and not the object.
    Object.defineProperty(video, 'currentTime', { set: time => seeks.push(time), get: () => 0 })
    const paused: VideoFrame = { ...playing, playing: false, time: 1.5, loop: true }
    const answers = [await part.renderVideo(stage, paused), await part.renderVideo(stage, { ...paused })]
    return { answers, seeks, paused: video.paused, loop: video.loop, isKept: stage.contains(video) }
  }, playing)
  expect(seen).toEqual({ answers: [true, true], seeks: [1.5], paused: true, loop: true, isKept: true })
})

test('a film that plays goes where the operator has moved it, also when that is near', async () => {
  // Drops the player whose currentTime was replaced in the test before. Drawing the same film
  // would keep it, and its constant 0 would leave the loop below waiting for ever.
  await render(undefined)
  await render(playing)
  const apart = await page.evaluate(async playing => {
    const stage = document.querySelector<HTMLElement>('.stage')!
    const video = stage.querySelector('video')!
    // Its start has been made good by then.
    while (video.currentTime < 2.5)
      await new Promise(resolve => video.addEventListener('timeupdate', resolve, { once: true }))
    // The player is running, so closeSeconds decides whether it is sought, not the leeway for a
    // paused one. A shift of 0.4 s has to be followed to within 0.1 s.
    const moved: VideoFrame = { ...playing, time: video.currentTime - 0.4, startedAt: Date.now() }
    await part.renderVideo(stage, moved)
    return Math.abs(part.videoPosition(moved, video.duration) - video.currentTime)
  }, playing)
  expect(apart).toBeLessThan(0.1)
})

test('a film that waits for the screens stands at its place, and leaves out nothing when it begins', async () => {
  await render(undefined)
  const seen = await page.evaluate(async playing => {
    const stage = document.querySelector<HTMLElement>('.stage')!
    // With no startedAt the frame is not running: the player is paused and sought to 1.5, and the
    // answer waits for that.
    const waiting: VideoFrame = { ...playing, time: 1.5 }
    await part.renderVideo(stage, waiting)
    const video = stage.querySelector('video')!
    const held = [video.paused, video.currentTime]
    let isSought = false
    video.addEventListener('seeking', () => {
      isSought = true
    })
    // The place is now about 1.7 while the player stands at 1.5. For a paused player that gap is
    // within catchUpSeconds, so it starts from 1.5 and the 0.2 s are not skipped.
    await part.renderVideo(stage, { ...waiting, startedAt: Date.now() - 200 })
    return { held, isSought, isPaused: video.paused }
  }, playing)
  expect(seen).toEqual({ held: [true, 1.5], isSought: false, isPaused: false })
})

test('a film that something else has paused plays on, but for one that stands still or has ended', async () => {
  const isPaused = () => page.evaluate(() => document.querySelector('video')!.paused)
  const pause = () =>
    page.evaluate(() => {
      const video = document.querySelector('video')!
      // The dispatched event runs the view's pause listener at once, and a call of play clears
      // paused at once too. The value returned therefore already tells whether the listener has
      // started the film again.
      video.pause()
      // The browser's own event comes later.
      video.dispatchEvent(new Event('pause'))
      return video.paused
    })
  await render(playing)
  await expect.poll(isPaused).toBe(false)
  expect(await pause()).toBe(false)
  // The first frame is not running. The second is, but its place of a million seconds lies beyond
  // the film's length, which the pause listener takes as ended.
  for (const still of [
    { ...playing, playing: false },
    { ...playing, time: 1e6 },
  ]) {
    await render(still)
    await expect.poll(isPaused).toBe(true)
    expect(await pause()).toBe(true)
  }
})

test('the preview of what the screens play is silent', async () => {
  // The three frames use the same player, and muting is written on each drawing. The second result
  // thus also shows that silence is lifted again when projecting is gone.
  expect((await render({ ...playing, projecting: true }, { preview: true })).muted).toBe(true)
  expect((await render(playing, { preview: true })).muted).toBe(false)
  expect((await render(playing, { muted: true })).muted).toBe(true)
})

test('a sound shows its title', async () => {
  const sound: VideoFrame = { ...playing, mediaId: 'music.mp3', mediaType: 'audio', title: '安静等候' }
  expect(await render(sound)).toMatchObject({ isShown: true, text: '安静等候' })
})

// The same music.mp3 is accepted as a sound above; here the frame has no mediaType, so a picture
// width of 0 makes it fail. The second drawing meets the kept view: its text has replaced the
// player, which has no parent any more, so the view is not made anew and its answer stays false.
test.each([
  ['whose picture can’t be decoded', 'phone.mp4'],
  ['without a picture', 'music.mp3'],
  ['that is missing', 'gone'],
])('a film %s is never confirmed, however often it is asked for', async (_, mediaId) => {
  const failure = { isShown: false, text: '无法播放此视频，请检查文件格式。' }
  expect(await render({ ...playing, mediaId })).toMatchObject(failure)
  expect(await render({ ...playing, mediaId, time: 1 })).toMatchObject(failure)
  expect(await render(undefined)).toMatchObject({ isShown: false, text: '请选择视频' })
})

test('of two films the later one stands, and one that another renderer has pushed off comes back', async () => {
  const seen = await page.evaluate(async playing => {
    const stage = document.querySelector<HTMLElement>('.stage')!
    // Not awaited, so that the film takes the stage while the sound is still being read. The
    // sound's load then finds another view on the stage and answers false.
    const first = part.renderVideo(stage, { ...playing, mediaId: 'music.mp3', mediaType: 'audio' })
    const answers = [await part.renderVideo(stage, playing), await first]
    stage.classList.add('is-black')
    // Removes the frame without releaseVideo, as another renderer would. The view is still known,
    // but its frame has left the stage, so the next drawing builds a new one and clears is-black.
    stage.replaceChildren()
    answers.push(await part.renderVideo(stage, playing))
    const source = stage.querySelector('video')!.src
    part.releaseVideo(stage)
    const isFreed = await fetch(source).then(
      () => false,
      () => true,
    )
    return { answers, isFreed, isBlack: stage.classList.contains('is-black') }
  }, playing)
  expect(seen).toEqual({ answers: [true, false, true], isFreed: true, isBlack: false })
})

test('where the browser refuses to play, a screen offers a button, the console nothing', async () => {
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype
    // Refuses a single call: the real play is put back before the error is thrown, so the click on
    // the button reaches the browser's own.
    HTMLMediaElement.prototype.play = async () => {
      HTMLMediaElement.prototype.play = play
      throw new DOMException('', 'NotAllowedError')
    }
  })
  const permit = page.getByRole('button', { name: '点击播放视频' })
  await render(playing)
  await permit.click()
  await permit.waitFor({ state: 'hidden' })
  await expect.poll(() => page.evaluate(() => document.querySelector('video')?.paused)).toBe(false)
})

test('a film that has broken off plays when it is sent again', async () => {
  await render(playing)
  // It leaves a player with an error, as a decoder does that gives up.
  await page.evaluate(async () => {
    const video = document.querySelector('video')!
    // The film was ready before, so its player still sits in the frame when the error comes. That
    // is what makes renderVideo replace it instead of keeping the view.
    video.src = 'data:video/mp4,'
    await new Promise(resolve => video.addEventListener('error', resolve, { once: true }))
  })
  await render(playing)
  await expect.poll(() => page.evaluate(() => document.querySelector('video')!.currentTime)).toBeGreaterThan(0)
})

test('a file is checked by decoding it', async () => {
  const results = await page.evaluate(async () => {
    // Turns the outcome into text: empty when the file passes, otherwise the message of the error.
    const attempt = async (type: 'audio' | 'video', file: unknown, signal = AbortSignal.timeout(10_000)) =>
      part.checkMediaFile(type, file, signal).then(
        () => '',
        (error: Error) => error.message,
      )
    await part.storage.write(access =>
      access.put('mediaLists', 'default-video', { id: 'default-video', type: 'video', items: [{ id: 'film.mp4' }] }),
    )
    // Here a pass gives undefined, as nothing maps it to text. The file of phone.mp4 is in storage
    // but not in the list written above, and the message must name the list.
    const listed = async (id: string) =>
      part.checkMedia('video', id, AbortSignal.timeout(10_000)).catch((error: Error) => error.message)
    return {
      fine: [await attempt('video', sample('film.mp4')), await attempt('audio', sample('music.mp3'))],
      undecodable: [
        await attempt('video', sample('phone.mp4')),
        await attempt('video', sample('music.mp3')),
        await attempt('audio', new Blob(['text'])),
      ],
      missing: await attempt('audio', undefined),
      aborted: await attempt('audio', sample('music.mp3'), AbortSignal.abort(new Error('late'))),
      listed: [await listed('film.mp4'), await listed('phone.mp4')],
    }
  })
  const undecodable = '本机无法解码这个文件。'
  expect(results).toEqual({
    fine: ['', ''],
    undecodable: [undecodable, undecodable, undecodable],
    missing: '找不到媒体文件。',
    aborted: 'late',
    listed: [undefined, '文件已不在媒体列表中。'],
  })
})
