/*
 * Renders states of one stored document of eight pages on a stage in a real browser page, and
 * judges the result by its canvases, texts, pixels and requests. The tests share the stage and its
 * library, so the place is emptied before each of them, while documents that a test adds stay
 * stored. Where timing matters, a test holds back an answer of the library, looks at the stage,
 * and then releases it. Transitions and animations last five seconds, which leaves time to look at
 * their beginning.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { Slide } from '../../slides/types.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import type * as Part from '../../testing/presentation-part.ts'
import { openStage, type TestStage } from '../../testing/presentation-stage.ts'

/**
 * Exists in the browser page alone, so it can be used just inside callbacks that are evaluated
 * there.
 */
declare const part: typeof Part

const bytesOf = (file: string) => readFileSync(resolve(import.meta.dirname, '../..', file))

let state: PresentationFrame
/**
 * Kept because tests hold back the reading of this very file.
 */
let film: Blob
let stage: TestStage

/** A white field that comes with the second step, within five seconds. */
const animated: Partial<Slide> = {
  overlays: [{ id: 'field', kind: 'shape', fill: '#ffffff', x: 0, y: 0, width: 1600, height: 900 }],
  animations: [
    {
      id: 'a',
      target: 'field',
      phase: 'enter',
      effect: 'fade',
      trigger: 'click',
      direction: 'r',
      duration: 5000,
      delay: 0,
    },
  ],
}
/** An imported page that the one before it can change into, if both name the box alike. */
const movingBox = (x: number, name: string): Partial<Slide> => ({
  sourceMode: 'elements',
  elements: [{ id: name, name, kind: 'shape', fill: '#000000', x, y: 0, width: 800, height: 900 }],
  transition: { type: 'morph', milliseconds: 5000 },
})
const lines = { body: '第一行\n第二行\n第三行', reveal: true }

beforeAll(async () => {
  stage = await openStage(library => {
    film = storeFile(library, bytesOf('testing/media/film.mp4'), 'video/mp4')
    const backgroundImage = storeFile(library, bytesOf('assets/backgrounds/alpine.jpg'), 'image/jpeg')
    // Page 1 is plain, 2 fades in and reveals lines, 3 has a moving background, 4 a film, 5 an
    // animated field, and 6 to 8 a box with a morph.
    state = storeDocument(library, {
      slides: makePages(8, page => {
        if (page === 2) return { ...lines, transition: { type: 'fade', milliseconds: 5000 } }
        if (page === 3) return { backgroundImage, backgroundVideo: film }
        if (page === 5) return animated
        // The box fills the left half on page 6 and the right half on 7 and 8. Pages 6 and 7 name
        // it alike, page 8 doesn't, so 6 can change into 7 but 7 can't change into 8.
        if (page > 5) return movingBox(page === 6 ? 0 : 800, page === 8 ? '别的' : '!!盒子')
        if (page === 4) return { media: { type: 'video', name: 'film', blob: film } }
        return {}
      }),
    })
  })
})
beforeEach(async () => {
  // The presentation is released before its elements go. The class is reset too, as a test may
  // have left the stage black.
  await stage.page.evaluate(() => {
    const place = document.querySelector<HTMLElement>('#stage')!
    part.releasePresentation(place)
    place.replaceChildren()
    place.className = 'stage'
  })
  stage.requests()
})
afterAll(async () => {
  // Errors of all tests are gathered until here, so a failure may belong to an earlier one.
  expect(stage.errors).toEqual([])
  await stage.close()
})

/** Names the page's own canvas, and tells the stage's texts and pictures. */
const look = () =>
  stage.page.evaluate(() => {
    // The canvases come in document order, and the part of the label after the dot names the page.
    // A page that is still leaving is listed as well, after the new one.
    const place = document.querySelector('#stage')!
    const canvases = [...place.querySelectorAll('canvas')].map(canvas => canvas.ariaLabel?.split(' · ')[1])
    return { text: place.textContent, pages: canvases, class: place.className }
  })

test('without a state the stage says so', async () => {
  expect(await stage.render(undefined)).toBe(false)
  expect(await look()).toEqual({ text: '请选择演示文件', pages: [], class: 'stage' })
})

test('a note stands only where nothing stood; a picture and black stay until the page is drawn', async () => {
  // While the page is held back, the stage can be seen waiting: first empty, then with lyrics and
  // black on it. Page 5 is asked for last, so it alone may stand after the release.
  const release = stage.hold('presentation-page')
  await stage.begin(state)
  expect((await look()).text).toBe('正在读取幻灯片…')
  await stage.page.evaluate(() => {
    const place = document.querySelector('#stage')!
    place.replaceChildren('歌词')
    place.className = 'stage is-black'
  })
  await stage.begin({ ...state, page: 5 })
  expect(await look()).toEqual({ text: '歌词', pages: [], class: 'stage is-black' })
  release()
  await expect.poll(look).toEqual({ text: '', pages: ['第 5 页'], class: 'stage' })
})

test('a page is drawn in the pixels of its stage, on a screen and in a preview, also when the stage grows', async () => {
  const resize = (width: number) =>
    stage.page.evaluate(width => {
      Object.assign(document.querySelector<HTMLElement>('#stage')!.style, { width: `${width}px`, height: '945px' })
    }, width)
  // Reads the size of the bitmap, not that of the box on the page, which would fit even if the
  // picture were merely stretched.
  const pixels = () =>
    stage.page.evaluate(() => {
      const { width, height } = document.querySelector<HTMLCanvasElement>('#stage canvas')!
      return [width, height]
    })
  await stage.render(state)
  expect(await pixels()).toEqual([800, 450])
  await resize(1680)
  // The redraw follows the resize on its own, so it has to be waited for; a render that is awaited
  // has the right size at once.
  await expect.poll(pixels).toEqual([1680, 945])
  await stage.render({ ...state, page: 2 })
  expect(await pixels()).toEqual([1680, 945])
  await stage.render({ ...state, page: 3 }, { preview: true })
  expect(await pixels()).toEqual([1680, 945])
  await stage.page.evaluate(() =>
    document.querySelector('#stage')!.setAttribute('style', 'width: 800px; height: 450px'),
  )
  await expect.poll(pixels).toEqual([800, 450])
})

test('a page that is taller than the screen is shown whole', async () => {
  // At 4:3 a page 800 pixels wide would be 600 high, beyond the 450 of the stage. The canvas must
  // keep to the stage's box.
  const tall = storeDocument(stage.library, { deckId: 'tall', slides: makePages(1, () => ({ aspectRatio: '4:3' })) })
  await stage.render(tall)
  const box = await stage.page.locator('#stage canvas').boundingBox()
  expect(box).toMatchObject({ width: 800, height: 450 })
})

test('a step reads nothing and keeps the frame; the same picture is not even drawn', async () => {
  // Answers whether frame and canvas have been seen before, and marks them for the next call. An
  // element that was replaced has lost its mark and counts as new.
  const mark = () =>
    stage.page.evaluate(() => {
      const canvas = document.querySelector<HTMLElement>('#stage canvas')!
      const frame = canvas.parentElement!
      const seen = [frame.dataset.seen ?? 'new', canvas.dataset.seen ?? 'new']
      frame.dataset.seen = canvas.dataset.seen = 'kept'
      return seen
    })
  // Without a next one, which would be read ahead.
  const page = { ...state, page: 2, pages: 2 }
  expect(await stage.render(page)).toBe(true)
  expect(await mark()).toEqual(['new', 'new'])
  stage.requests()
  // Neither the title nor the playing state changes the picture, so even the canvas stays. The
  // second step below reveals another line and needs a new canvas in the same frame.
  expect(await stage.render({ ...page, title: '新名称', mediaPlaying: false })).toBe(true)
  expect(await mark()).toEqual(['kept', 'kept'])
  expect(await stage.render({ ...page, step: 2 })).toBe(true)
  expect(await mark()).toEqual(['kept', 'new'])
  // A picture may still come that was read ahead before this test.
  expect(stage.requests()).not.toContain('presentation-page')
})

test('the next page stands however long the library takes by then', async () => {
  // None of its pages has been read for another test.
  const unread = storeDocument(stage.library, { deckId: 'unread', slides: makePages(2) })
  await stage.render(unread)
  stage.requests()
  // Waits until page 2 has been asked for ahead. Holding starts after that, so the render can't
  // depend on a new read of the page.
  await expect.poll(() => stage.requests()).toContain('presentation-page')
  const release = stage.hold('presentation-page')
  expect(await stage.render({ ...unread, page: 2 })).toBe(true)
  release()
})

test('a page that is overtaken answers false and never shows', async () => {
  // The three calls start in one go inside the browser, without waiting for each other, so that
  // each later one overtakes those before it.
  const answers = await stage.page.evaluate(async state => {
    const place = document.querySelector<HTMLElement>('#stage')!
    return Promise.all([1, 2, 5].map(page => part.renderPresentation(place, { ...state, page })))
  }, state)
  expect(answers).toEqual([false, false, true])
  expect((await look()).pages).toEqual(['第 5 页'])
})

test('a page changes as its transition says, within one revision and not in previews', async () => {
  const leaving = () => stage.page.locator('#stage .presentation-transition-out').count()
  await stage.render(state)
  expect(await stage.render({ ...state, page: 2 })).toBe(true)
  expect(await look()).toMatchObject({ pages: ['第 2 页', '第 1 页'] })
  // Ends the five seconds at once; the old page must then be removed.
  await stage.page.evaluate(() => {
    for (const animation of document.getAnimations()) animation.finish()
  })
  await expect.poll(leaving).toBe(0)

  await stage.render(state)
  await stage.page.emulateMedia({ reducedMotion: 'reduce' })
  await stage.render({ ...state, page: 2 })
  expect(await leaving()).toBe(0)
  // Lifts the preference again, or the previews below would have no transition for that reason
  // alone and prove nothing.
  await stage.page.emulateMedia({ reducedMotion: null })

  await stage.render(state, { preview: true })
  await stage.render({ ...state, page: 2 }, { preview: true })
  expect(await leaving()).toBe(0)
})

test('an animation plays only forwards, and not in a preview off air', async () => {
  // The red value of a pixel that the white field covers: 255 once the field has fully appeared,
  // less while it fades in.
  const light = () =>
    stage.page.evaluate(() => {
      const canvas = document.querySelector<HTMLCanvasElement>('#stage canvas')!
      return canvas.getContext('2d')!.getImageData(10, 10, 1, 1).data[0]
    })
  const page = { ...state, page: 5 }
  await stage.render(page)
  await stage.render({ ...page, step: 2 })
  expect(await light()).toBeLessThan(255)
  // Going back from step 3 to 2 shows the finished field at once, and so does a preview.
  await stage.render({ ...page, step: 3 })
  await stage.render({ ...page, step: 2 })
  expect(await light()).toBe(255)
  await stage.render(state, { preview: true })
  await stage.render({ ...page, step: 2 }, { preview: true })
  expect(await light()).toBe(255)
})

test('a page changes into the next where both can, else the old one fades', async () => {
  // Black gives 0 and white 255. Page 7 has its box on the right, so a 0 there means that its
  // canvas still begins as page 6, with no second canvas. Page 8 shows its own 255 at once while
  // page 7 leaves on a canvas of its own.
  const leftSide = () =>
    stage.page.evaluate(() => {
      const canvas = document.querySelector<HTMLCanvasElement>('#stage canvas')!
      return canvas.getContext('2d')!.getImageData(10, 10, 1, 1).data[0]
    })
  await stage.render({ ...state, page: 6 })
  await stage.render({ ...state, page: 7 })
  expect([await leftSide(), (await look()).pages]).toEqual([0, ['第 7 页']])
  await stage.render({ ...state, page: 8 })
  expect([await leftSide(), (await look()).pages]).toEqual([255, ['第 8 页', '第 7 页']])
})

test('a page that is missing says so and is drawn again as soon as it is there', async () => {
  const gone = { ...state, deckId: 'other' }
  // Listens before the render, because the message would be missed if it came first.
  const told = stage.page.waitForEvent('console')
  expect(await stage.render(gone)).toBe(false)
  expect((await look()).text).toBe('找不到这版幻灯片，请重新选择文档。')
  expect((await told).text()).toContain('找不到这版幻灯片，请重新选择文档。')
  storeDocument(stage.library, { deckId: 'other', slides: makePages(1) })
  // The same state as before: a failed read must not be remembered as the answer.
  expect(await stage.render(gone)).toBe(true)
  expect((await look()).pages).toEqual(['第 1 页'])
})

test('a page stands and is confirmed before its film is read', async () => {
  // The film may have been read for another test, and would then be there without a request that
  // can be held.
  await stage.forgetFiles()
  const release = stage.hold(film)
  const source = () => stage.page.evaluate(() => document.querySelector<HTMLVideoElement>('#stage video')?.src)
  expect(await stage.render({ ...state, page: 4 })).toBe(true)
  // A video without a source answers with an empty string; the blob address comes with the film.
  expect(await source()).toBe('')
  release()
  await expect.poll(source).toMatch(/^blob:/)
})

test('the picture of a moving background stands until its film plays', async () => {
  // The alpha value of a pixel: 255 while the background's still picture is drawn on the canvas,
  // less once the canvas lets the film behind it show through.
  const opacity = () =>
    stage.page.evaluate(() => {
      const canvas = document.querySelector<HTMLCanvasElement>('#stage canvas')!
      return canvas.getContext('2d')!.getImageData(10, 10, 1, 1).data[3]
    })
  await stage.forgetFiles()
  const release = stage.hold(film)
  expect(await stage.render({ ...state, page: 3 })).toBe(true)
  expect(await opacity()).toBe(255)
  release()
  await expect.poll(opacity).toBeLessThan(255)
  expect(await stage.page.locator('#stage .slide-motion-video').count()).toBe(1)
})
