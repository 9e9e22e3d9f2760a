/*
 * Drives the presentation code in a real page and checks how a film follows the state given to it.
 * One shared stage is opened before the tests, with a stored document of four pages; page 1 has no
 * media. Tests build a state with `playing`, pass it to `stage.render` for a drawn page or to
 * `sync` for what the screens show, then read the video element back through `player`. Since page
 * and stage are shared, drawn page, sound and recorded calls are reset before each test.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import type * as Part from '../../testing/presentation-part.ts'
import { openStage, type TestStage } from '../../testing/presentation-stage.ts'

/**
 * Functions given to `evaluate` run in the browser, not here, so `part` and `calls` must exist
 * there as globals; these lines only give them types.
 */
declare const part: typeof Part
declare const calls: unknown[]

/** A silent film without a picture: long enough for a busy machine. */
function makeFilm(seconds: number): Uint8Array {
  const rate = 3000
  // A WAV header of 44 bytes, then one byte per sample: 600 seconds make 44 + 1,800,000 bytes. In
  // unsigned 8-bit sound 128 is the middle, hence silence.
  const film = Buffer.alloc(44 + rate * seconds, 128)
  film.write('RIFF    WAVEfmt ')
  film.write('data', 36)
  // Little-endian 32-bit writes, two of which fill a pair of 16-bit fields at once: 1 + 0x10000
  // gives format 1 and one channel, 1 + 0x80000 gives one byte per frame and 8 bits per sample.
  // The write at 4 replaces the spaces left after RIFF.
  const numbers: [at: number, value: number][] = [
    [4, film.length - 8],
    [16, 16],
    [20, 1 + 0x10000],
    [24, rate],
    [28, rate],
    [32, 1 + 0x80000],
    [40, rate * seconds],
  ]
  for (const [at, value] of numbers) film.writeUInt32LE(value, at)
  return film
}
const placement = { x: 400, y: 225, width: 800, height: 450, rotation: 90 }

let stored: PresentationFrame
let stage: TestStage

beforeAll(async () => {
  stage = await openStage(library => {
    const blob = storeFile(library, makeFilm(600), 'video/mp4')
    const broken = storeFile(library, Buffer.from('no film'), 'video/mp4')
    const media = { type: 'video' as const, name: 'film', blob }
    stored = storeDocument(library, {
      slides: makePages(4, page => {
        if (page === 2) return { media }
        if (page === 3) return { media: { ...media, clickToPlay: true, placement } }
        if (page === 4) return { media: { ...media, blob: broken } }
        return {}
      }),
    })
  })
})
afterAll(async () => {
  expect(stage.errors).toEqual([])
  await stage.close()
})
beforeEach(() =>
  stage.page.evaluate(() => {
    part.releasePresentation(document.querySelector<HTMLElement>('#stage')!)
    part.syncPresentationAudio(undefined)
    // Emptied in place, so that whoever else holds this array goes on filling the same one.
    calls.length = 0
  }),
)

/** The page's player; `isNew` when no look has met it before. */
const player = () =>
  stage.page.evaluate(() => {
    const video = document.querySelector('video')
    if (!video) return undefined
    // The mark stays on the element itself. A player that was replaced in between lacks it and
    // counts as new, which is how the tests tell moving a player from making another.
    const isNew = !('seen' in video.dataset)
    video.dataset.seen = ''
    const { paused, muted, controls, currentTime } = video
    // Whole minutes leave room for slow starts: 180 to 239 seconds all read as 3.
    return { isNew, paused, muted, controls, minute: Math.floor(currentTime / 60), isShown: video.checkVisibility() }
  })

/** The screens show the state, or something else. */
const sync = (state?: PresentationFrame) => stage.page.evaluate(state => part.syncPresentationAudio(state), state)

/** A state that plays from now on. */
const playing = (page: number, minute = 0): PresentationFrame => ({
  ...stored,
  page,
  mediaPlaying: true,
  mediaTime: minute * 60,
  mediaStartedAt: Date.now(),
})

test('a screen plays silently, from where the others are', async () => {
  await stage.render(playing(2, 3))
  await expect.poll(player).toMatchObject({ paused: false, muted: true, controls: false, minute: 3 })
  await stage.render({ ...playing(2, 1), mediaPlaying: false })
  await expect.poll(player).toMatchObject({ isNew: false, paused: true, minute: 1 })
})

test('a screen shows the page where its film cannot be played, and the log has the cause', async () => {
  // Waiting begins before the render, or a message logged early would be missed.
  const told = stage.page.waitForEvent('console', message => message.text().includes('DEMUXER_ERROR'))
  await stage.render(playing(4))
  await expect.poll(player).toMatchObject({ isShown: false })
  expect((await told).type()).toBe('error')
})

test('a film that waits for its click shows where, and plays in its place', async () => {
  const hotspot = stage.page.getByRole('button', { name: '播放幻灯片视频' })
  // Taken off the screens for a while, a frame comes back with the time that its page was on them.
  await stage.render(playing(3, 2), { listens: true })
  expect(await hotspot.isVisible()).toBe(true)
  await hotspot.click()
  expect(await stage.calls()).toEqual([['activateMedia', 3, 1, undefined]])
  await stage.page.waitForFunction(() => document.querySelector('video')!.readyState > 0)
  // The state says playing at minute 2, but without `mediaTriggered` a film with `clickToPlay` is
  // held at 0.
  expect(await player()).toMatchObject({ paused: true, minute: 0 })
  await stage.render({ ...playing(3), mediaTriggered: true }, { listens: true })
  await expect.poll(player).toMatchObject({ paused: false })
  expect(await hotspot.isVisible()).toBe(false)
  // Half size puts the box at 200, 112.5 with 400 by 225, so its centre is 400, 225. The quarter
  // turn swaps the sides around that centre: 400 - 112.5 = 287.5 and 225 - 200 = 25.
  const box = await stage.page.locator('video').boundingBox()
  // Turned by a quarter, on a stage of half the page's size.
  expect(box).toEqual({ x: 287.5, y: 25, width: 225, height: 400 })
})

test('looking at another page and coming back leaves the sound of the screens alone', async () => {
  const onAir = { preview: true, onAir: true, listens: true }
  const live = playing(2)
  await stage.render(live, onAir)
  await expect.poll(player).toMatchObject({ paused: false, muted: false, isShown: true })
  // Listens only once the film runs, so that loading doesn't count. The class on the body keeps
  // even an interruption that is over by the next look.
  await stage.page.evaluate(() => {
    for (const event of ['pause', 'emptied']) {
      document.querySelector('video')!.addEventListener(event, () => document.body.classList.add('interrupted'))
    }
  })
  await stage.render({ ...stored, page: 1 }, { preview: true, onAir: false, listens: true })
  // Read once instead of polled: a player that stopped and started again shouldn't get time to
  // recover.
  expect(await player()).toMatchObject({ isNew: false, paused: false, isShown: false })
  await sync(live)
  await stage.render(live, onAir)
  expect(await player()).toMatchObject({ isNew: false, paused: false, isShown: true })
  expect(await stage.page.getAttribute('body', 'class')).toBe(null)
  expect(await stage.calls()).toEqual([])
})

test('the film of a page stands still in its preview once something else is on the screens', async () => {
  const live = playing(2)
  await sync(live)
  await stage.render(live, { preview: true, onAir: true })
  await expect.poll(player).toMatchObject({ paused: false })
  await sync()
  await stage.render(live, { preview: true, onAir: false })
  expect(await player()).toMatchObject({ paused: true, isShown: true })
})

test('what is done at the player on air is told once, and what the state does to it never', async () => {
  const onAir = { preview: true, onAir: true, listens: true }
  await stage.render(playing(2), onAir)
  await expect.poll(player).toMatchObject({ paused: false })
  await stage.render(playing(2, 4), onAir)
  // The player's events come late in a busy console.
  await stage.page.evaluate(() => {
    // Blocks the page for 0.7 seconds, more than the 0.25 that count as sought and less than the
    // 0.8 up to which a player is left alone. The late events of the jump to minute 4 must still
    // not pass for somebody's doing.
    const end = performance.now() + 700
    while (performance.now() < end);
  })
  await expect.poll(player).toMatchObject({ paused: false, minute: 4 })
  expect(await stage.calls()).toEqual([])
  // Pausing while the state still says playing is what makes it somebody's own act, and so a
  // command.
  await stage.page.evaluate(() => document.querySelector('video')!.pause())
  await expect.poll(stage.calls).toEqual([['command', 2, 1, expect.objectContaining({ mediaPlaying: false })]])
  await stage.page.evaluate(() => {
    document.querySelector('video')!.currentTime = 60
  })
  const sought = expect.objectContaining({ mediaPlaying: false, mediaTime: 60 })
  await expect.poll(stage.calls).toEqual([['command', 2, 1, sought]])
})

test('a page that no preview shows sounds as long as a screen has it', async () => {
  const live = playing(2, 5)
  await sync()
  expect(await player()).toBeUndefined()
  await sync(live)
  await expect.poll(player).toMatchObject({ paused: false, muted: false, minute: 5, isShown: false })
  // Another step of the same page keeps the player; page 1 has no film, so there it goes.
  await sync({ ...live, step: 2 })
  expect(await player()).toMatchObject({ isNew: false, paused: false })
  await sync({ ...live, page: 1 })
  expect(await player()).toBeUndefined()
})
