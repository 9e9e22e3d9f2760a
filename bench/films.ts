// Films on three screens: how soon a long one is there, how far the screens are from each other, and what many of
// them leave in memory.
import type { Page } from 'playwright-core'
import type { VideoFrame } from '../common/frames/media.ts'
import type { ConsoleParts } from '../testing/console-parts.ts'
import { type Samples, samples } from '../testing/media.ts'
import type { Program } from '../testing/program.ts'
import { type Measure, median, openHall, readMemoryMb } from './measure.ts'

/**
 * These two exist only inside the page. The callbacks handed to `page.evaluate` use them there,
 * and Node never reads them.
 */
declare const parts: ConsoleParts
declare const sample: Samples['sample']

/**
 * The names of the measures spell out 10 and 14 as plain text, so they have to change along with
 * `rounds` and `memoryRounds`.
 */
const rounds = 10
const memoryRounds = 14
const settleMs = 2000
const loopMs = 60_000
const longest = 150

const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

/** A hall with the films in its library. */
async function openCinema(): Promise<Awaited<ReturnType<typeof openHall>>> {
  const hall = await openHall(undefined, 1280)
  const { page } = hall
  // This has to come before the films are written, because the script below calls `sample` inside
  // the page.
  await page.evaluate(samples)
  await page.evaluate(`import('/storage.js').then(async ({ storage }) => {
    const films = { short: [1e5, 'film.mp4'], long: [1e8, 'film.mp4'], other: [1e8 + 8, 'film.mp4'], clip: [0, 'clip.mp4'] }
    for (const [id, [bytes, name]] of Object.entries(films)) {
      await storage.write(access => access.put('mediaFiles', id, sample(name, bytes)))
    }
  })`)
  // The first film of all waits for the players themselves.
  await page.evaluate(() => parts.screens.send({ kind: 'video', mediaId: 'clip', title: '', playing: true }))
  await page.click('#mode-media')
  return hall
}

/** Chooses the film and waits until the preview shows it, as the push button does. */
async function previewFilm(page: Page, mediaId: string): Promise<void> {
  // The workspace is replaced by a copy that keeps its other members but answers with this film,
  // so no click in the library is needed. Later calls spread the copy again and simply override
  // the same two answers.
  await page.evaluate(mediaId => {
    const film: VideoFrame = { kind: 'video', mediaId, title: mediaId }
    const workspace = parts.consoleState.mediaWorkspace!
    const selection = () => ({ type: 'video', item: { id: mediaId, title: mediaId } }) as const
    parts.consoleState.mediaWorkspace = { ...workspace, current: () => film, selection }
    parts.drawNow()
  }, mediaId)
  await page.waitForSelector('#push:enabled')
}

/** Times the push of the previewed film until every screen has answered; nothing when one does not. */
async function pushFilm(page: Page, mediaId: string, loop = false): Promise<number | undefined> {
  // The preview is finished before the clock starts, so its drawing is not part of the time.
  await previewFilm(page, mediaId)
  return page.evaluate(
    async frame => {
      // Both readings of the clock happen in the page, which keeps the round trip of the test
      // client out of the result.
      const start = performance.now()
      const { missing } = await parts.screens.send(frame)
      return missing.length ? undefined : performance.now() - start
    },
    { kind: 'video', mediaId, title: mediaId, playing: true, loop, time: 0 } as const,
  )
}

/** How far the worst of the screens is from where the live frame has the film, in milliseconds. */
async function readDistance(program: Program): Promise<number> {
  // A window that a busy machine has kept silent is opened anew.
  const outputs = await program.outputs(3)
  // A looping film wraps around, so the shorter way round counts. With a duration of 2 s, an
  // expected place of 1.95 s and a screen at 0.05 s, `apart` is 1.9 s, but the result is 0.1 s, or
  // 100 ms.
  const distances = await Promise.all(
    outputs.map(output =>
      output.evaluate<number>(`import('/media.js').then(({ videoPosition }) => {
        const { currentTime, duration } = document.querySelector('video')
        const apart = Math.abs(videoPosition(JSON.parse(localStorage.getItem('hanxing-live-v1')), duration) - currentTime)
        return Math.min(apart, duration - apart) * 1000
      })`),
    ),
  )
  return Math.max(...distances)
}

async function timePushes(page: Page): Promise<Measure[]> {
  const times: (number | undefined)[] = []
  const bareTimes: (number | undefined)[] = []
  for (let round = 0; round < rounds; round += 1) {
    bareTimes.push(await pushFilm(page, 'short'))
    times.push(await pushFilm(page, 'long'))
  }
  // Unanswered pushes leave the medians and are counted by themselves, for the long film only: 9
  // answers out of 10 give a count of 1, which is above the limit of 0.
  const answered = (all: (number | undefined)[]) => all.filter(time => time !== undefined)
  const name = 'push of a film of 100 MB until three screens have answered, against one of 100 kB'
  return [
    { name, ms: median(answered(times)), bareMs: median(answered(bareTimes)), limit: 3 },
    { name: 'such pushes of 10 that a screen did not confirm', count: rounds - answered(times).length, limit: 0 },
  ]
}

async function measureSteps(program: Program, page: Page): Promise<Measure[]> {
  const pushed: number[] = []
  const sought: number[] = []
  for (let round = 0; round < rounds; round += 1) {
    // Even rounds push the long film and odd ones the short, so each round also changes the film.
    // Looping matches the wrapped distance that `readDistance` computes.
    await pushFilm(page, round % 2 ? 'short' : 'long', true)
    await wait(settleMs)
    pushed.push(await readDistance(program))
    // A seek is the frame already sent, with a new place and a new starting moment. Nothing here
    // waits for the screens to answer, so the pause that follows gives them their time.
    await page.evaluate(() => {
      const { sent } = parts.outputState
      if (sent?.kind === 'video') parts.screens.publish({ ...sent, time: 1.5, startedAt: Date.now() })
    })
    await wait(settleMs)
    sought.push(await readDistance(program))
  }
  await pushFilm(page, 'clip', true)
  // A minute is about 30 passes of the 2 s clip, enough for a small error in each pass to add up.
  await wait(loopMs)
  const looped: number[] = []
  for (let round = 0; round < rounds; round += 1) {
    looped.push(await readDistance(program))
    // 500 ms apart, the ten readings spread over more than two passes instead of catching one
    // moment of the loop.
    await wait(settleMs / 4)
  }
  const name = 'the screen that is farthest from its place in a film'
  return [
    { name: `${name}, 2 s after a push`, ms: median(pushed), limit: longest },
    { name: `${name}, 2 s after a seek`, ms: median(sought), limit: longest },
    { name: `${name}, after a minute of a clip of 2 s`, ms: median(looped), limit: longest },
  ]
}

async function measureMemory(program: Program, page: Page): Promise<Measure> {
  const held: number[] = []
  for (let round = 0; round < memoryRounds; round += 1) {
    await pushFilm(page, round % 2 ? 'long' : 'other')
    await wait(settleMs)
    held.push(readMemoryMb(program))
  }
  const name = 'memory after 14 pushes of two films of 100 MB in turn, beyond that after the second'
  // `held[1]` is the first reading after both films have been shown once. The last reading,
  // `held[13]`, also follows a push of `long`, so both ends compare the same film on the screens,
  // with 12 pushes between them.
  return { name, mb: held.at(-1)! - held[1]!, limit: 200 }
}

export async function measureFilms(): Promise<Measure[]> {
  const { program, page } = await openCinema()
  try {
    const pushes = await timePushes(page)
    // The steps share one page and run strictly in this order, so the memory is read last, in a
    // program that has already done all the other pushes.
    return [...pushes, ...(await measureSteps(program, page)), await measureMemory(program, page)]
  } finally {
    await program.close()
  }
}
