/*
 * Runs the moving-background code in a real browser page, since playback, stacking and frame
 * capture can't be judged without one. Callbacks given to `page.evaluate` run inside that page,
 * take the module from `window.part`, and hand back plain values that are compared out here. The
 * first test follows one host through start, change of ratio, change of file and end. The others
 * cover the stacking order under the real stylesheet and the size or failure of the poster.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import { passTime, setClock } from '../testing/page-clock.ts'
import { type Recorder, recorder } from '../testing/recorder.ts'

/**
 * The evaluated callbacks cast `window` to this, because they reach the loaded module through the
 * page and not through an import.
 */
type Motion = { part: typeof import('./slide-motion.ts') }

test('a host plays one video as long as its page keeps the file', async () => {
  const { page, errors, close } = await openPart('slides/slide-motion.ts', { html: '<div><canvas></canvas></div>' })
  await page.addScriptTag({ content: recorder })
  const found = await page.evaluate(async () => {
    const { part, record } = window as unknown as Recorder & Motion
    const host = document.querySelector('div')!
    const video = await record(64, 36)
    // An empty Blob is enough as the poster here: the sync only asks whether it is a Blob, and a
    // poster that can't be decoded doesn't stop the video.
    const slide = { backgroundVideo: video, backgroundImage: new Blob(['']) }
    const steps: unknown[] = []
    const look = () => {
      const videos = [...host.querySelectorAll('video')]
      steps.push([host.className, host.style.getPropertyValue('--motion-ratio'), videos.length])
      return videos[0]
    }
    part.syncSlideMotion(host, slide)
    const first = look()!
    // The spread keeps the same file object, so the running video stays and only the ratio
    // changes, from 16 / 9 to 4 / 3.
    part.syncSlideMotion(host, { ...slide, aspectRatio: '4:3' })
    const second = look()
    const source = first.src
    // Equal bytes in a new Blob still count as another file, because files are compared by
    // identity.
    part.syncSlideMotion(host, { ...slide, backgroundVideo: new Blob([video], { type: video.type }) })
    const third = look()!
    await new Promise(resolve => third.addEventListener('playing', resolve, { once: true }))
    const isBehind = host.firstElementChild === third && third.muted && third.loop
    // Any `sourceMode` means no motion, so this call takes the video, class and ratio off the
    // host.
    part.syncSlideMotion(host, { ...slide, sourceMode: 'elements' })
    look()
    // `source` is the address of the first video. It was revoked when the second file took over,
    // so fetching it has to fail.
    const isReleased = await fetch(source).then(
      () => false,
      () => true,
    )
    return { steps, isKept: first === second, isReplaced: third !== first, isBehind, isReleased }
  })
  expect(found).toEqual({
    steps: [
      ['has-slide-motion', '1.7777777777777777', 1],
      ['has-slide-motion', '1.3333333333333333', 1],
      ['has-slide-motion', '1.7777777777777777', 1],
      ['', '', 0],
    ],
    isKept: true,
    isReplaced: true,
    isBehind: true,
    isReleased: true,
  })
  expect(errors).toEqual([])
  await close()
})

test('the canvas lies on the video, and what follows the canvas lies on both', async () => {
  const { page, close } = await openPart('slides/slide-motion.ts', {
    css: `${readFileSync(resolve(import.meta.dirname, '../pages/styles/slide-motion.css'), 'utf8')}
      div { width: 160px; height: 90px } canvas { display: block } a { position: absolute; inset: 50% 0 0 }`,
    html: `<div><canvas width="160" height="90"></canvas><a></a></div>
      <div class="presentation-frame"><canvas></canvas><video class="projected-video" height="90"></video><a></a></div>`,
  })
  const found = await page.evaluate(() => {
    const { part } = window as unknown as Motion
    return [...document.querySelectorAll('div')].map(host => {
      part.syncSlideMotion(host, { backgroundVideo: new Blob(['']), backgroundImage: new Blob(['']) })
      // `elementsFromPoint` skips elements that take no pointer events, so the video is made to
      // take them before the stack is read.
      host.querySelector('video')!.style.pointerEvents = 'auto'
      const { x, y } = host.getBoundingClientRect()
      // The link starts at half of the 90px height, so 10px down misses it and 80px down hits it.
      const stacks = [10, 80].map(down => document.elementsFromPoint(x + 80, y + down))
      return stacks
        .map(stack => stack.filter(element => host.contains(element) && element !== host))
        .map(stack => stack.map(element => element.className || element.localName).join(' '))
    })
  })
  // Topmost element first: the prepended video must come last in each stack.
  expect(found).toEqual([
    ['canvas slide-motion-video', 'a canvas slide-motion-video'],
    ['projected-video canvas slide-motion-video', 'a projected-video canvas slide-motion-video'],
  ])
  await close()
})

test('the poster is the first frame, made smaller but never larger', async () => {
  const { page, close } = await openPart('slides/slide-motion.ts')
  await page.addScriptTag({ content: recorder })
  const found = await page.evaluate(async () => {
    const { part, record } = window as unknown as Recorder & Motion
    const posterOf = async (file: Blob) => {
      const poster = await part.readMotionPoster(file).catch(() => undefined)
      if (!poster) return 'none'
      const { width, height } = await createImageBitmap(poster)
      return `${poster.type} ${width}x${height}`
    }
    // The longer side is capped at 480: 960x540 is scaled by 0.5 to 480x270, while 320x240 would
    // need 1.5 and stays as it is.
    return [
      await posterOf(await record(960, 540)),
      await posterOf(await record(320, 240)),
      await posterOf(await record()),
      await posterOf(new Blob(['no video'], { type: 'video/mp4' })),
    ]
  })
  expect(found).toEqual(['image/jpeg 480x270', 'image/jpeg 320x240', 'none', 'none'])

  // A file that never answers.
  await setClock(page)
  // Not awaited yet: the promise can only settle after the clock has been moved below.
  const waiting = page.evaluate(() => {
    // A setter that does nothing keeps the video from loading, so neither `loadeddata` nor `error`
    // comes and only the timeout can end the wait.
    Object.defineProperty(HTMLMediaElement.prototype, 'src', { set() {} })
    return (window as unknown as Motion).part.readMotionPoster(new Blob()).then(
      () => 'poster',
      () => 'given up',
    )
  })
  // Equals the timeout in `firstFrame`; change both together.
  await passTime(page, 8000)
  expect(await waiting).toBe('given up')
  await close()
})
