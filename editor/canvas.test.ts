/*
 * Drives the editor in a real browser page and checks what its canvas, thumbnails, placeholders
 * and media players show. The code inside `page.evaluate` runs in that page, where it reaches the
 * editor through `part` and the helpers on `window`; the rest runs in Node, and only plain values
 * pass between the two. Drawing takes its time, so tests wait for `slotsFor`, a ready thumbnail or
 * a pixel before they judge. All share one page that is closed down before each test, so whatever
 * a test overrides there it has to put back.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { closeEditor, openPages, page, shareEditor } from '../testing/shared-editor.ts'
import { displayScale } from './display-scale.ts'
import type { EditorCanvas } from './types.ts'

declare const part: EditorParts

/** In the page. */
declare const canvas: EditorCanvas
/**
 * These exist only in the page, so Node code may name them solely inside `evaluate`.
 */
declare const frame: () => Promise<void>
/**
 * Has no limit of its own: a condition that never comes true holds the test until it times out.
 */
declare const until: (is: () => unknown) => Promise<void>
declare const pixel: (picture: HTMLCanvasElement, x?: number, y?: number) => string
declare const picture: (color: string) => Promise<Blob>
/**
 * A string, since it runs in the page and not here. `frame` resumes in a task after the animation
 * callbacks, `pixel` gives red, green, blue and alpha as in '255,0,0,255', and the canvas can be
 * looked up only once the document has been parsed.
 */
const helpers = `
  window.frame = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  window.until = async is => {
    while (!is()) await frame()
  }
  window.pixel = (picture, x = 5, y = 5) => String(picture.getContext('2d').getImageData(x, y, 1, 1).data)
  window.picture = async color => {
    const drawn = new OffscreenCanvas(160, 90)
    const context = drawn.getContext('2d')
    context.fillStyle = color
    context.fillRect(0, 0, 160, 90)
    return drawn.convertToBlob()
  }
  document.addEventListener('DOMContentLoaded', () => {
    window.canvas = document.querySelector('#slide-editor-preview')
  })`

const font = readFileSync(resolve(import.meta.dirname, '../assets/fonts/NotoSansSC.woff2'))

// The font is served to the page under an address ending in /font, for the test that embeds it.
shareEditor({ init: helpers, handle: ({ url }) => (url.endsWith('/font') ? new Response(font) : undefined) })
beforeEach(closeEditor)
afterEach(() => void vi.unstubAllGlobals())

test('a page is drawn in the pixels in which its canvas shows it, within limits', () => {
  // The scale is the shown width times the pixel ratio, over a page width of 1600: 1000 × 2 / 1600
  // = 1.25. 3000 × 2 would give 3.75 and is held at 3, a missing ratio counts as 1, and a canvas
  // without width takes the 0.3 passed in.
  const cases = [
    { width: 1000, ratio: 2, scale: 1.25 },
    { width: 200, ratio: 1, scale: 0.125 },
    { width: 3000, ratio: 2, scale: 3 },
    { width: 400, ratio: undefined, scale: 0.25 },
    { width: 0, ratio: 1, scale: 0.3 },
  ]
  for (const { width, ratio, scale } of cases) {
    vi.stubGlobal('devicePixelRatio', ratio)
    expect(displayScale({ clientWidth: width } as HTMLCanvasElement, 0.3)).toBe(scale)
  }
})

test('the canvas has exactly the shape of the page, and a pixel of the drawing for each of the screen', async () => {
  await openPages([{ title: '人若渴了' }])
  const screen = await page.context().newCDPSession(page)
  for (const [width, height, ratio] of [
    [1440, 950, 1],
    [1000, 700, 1],
    [1237, 480, 1],
    [600, 800, 2],
    [1440, 900, 1.25],
  ] as const) {
    // Goes through the browser's own protocol because the pixel ratio has to change on an open
    // page, which `setViewportSize` can't do.
    await screen.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: ratio, mobile: false })
    const sizes = () =>
      page.evaluate(() => {
        const shown = canvas.getBoundingClientRect()
        // A ratio of 1.25 can leave fractions, while a canvas has whole pixels.
        const pixels = [shown.width, shown.height].map(length => Math.round(length * devicePixelRatio))
        return { drawn: [canvas.width, canvas.height], pixels, shape: canvas.width / canvas.height }
      })
    await expect
      .poll(
        async () => {
          const { drawn, pixels, shape } = await sizes()
          // An empty answer means that both hold; anything else appears in the failure as the
          // sizes that didn't match. The shape is compared exactly, so width and height must be
          // the same multiple of 16 and 9.
          return `${drawn}` === `${pixels}` && shape === 16 / 9 ? '' : `${drawn} in ${pixels}`
        },
        { message: `${width} × ${height}, ${ratio}` },
      )
      .toBe('')
  }
  // The next tests use the same page and expect its usual size.
  await screen.send('Emulation.clearDeviceMetricsOverride')
  await page.setViewportSize(page.viewportSize()!)
})

test('the canvas follows changes that never pause, and stops at the last of them', async () => {
  await openPages([{ title: '人若渴了' }])
  const { shownWhileChanging, drawings, last } = await page.evaluate(async () => {
    const { session } = part
    await until(() => canvas.slotsFor)
    const slide = session.slide()!
    // Pictures that are new each time have to be decoded: every drawing is overtaken by the next change.
    const colors = ['#ff0000', '#00ff00', '#0000ff']
    const pictures = await Promise.all(colors.map(picture))
    const shown = new Set<string>()
    // Ends as soon as all three colours have been seen. The 600 rounds keep a canvas that never
    // follows from looping for good.
    for (let change = 0; shown.size < 3 && change < 600; change += 1) {
      slide.backgroundImage = new Blob([pictures[change % 3]!], { type: 'image/png' })
      part.refreshPreview()
      await frame()
      shown.add(pixel(canvas))
    }

    let drawings = 0
    let slotsFor = canvas.slotsFor
    // Counts drawings by the assignments to `slotsFor`, and still hands out the value to whoever
    // reads it.
    Object.defineProperty(canvas, 'slotsFor', {
      get: () => slotsFor,
      set(value) {
        drawings += 1
        slotsFor = value
      },
    })
    // Lets drawings that are still under way finish, so that they aren't counted below.
    await frame()
    await frame()
    drawings = 0
    // Ten changes without a pause between them. Only the last one brings #123456, which is 18, 52,
    // 86, so that pixel proves that the canvas stopped at the newest state.
    for (let change = 0; change < 10; change += 1) {
      slide.title = `${change}`
      delete slide.backgroundImage
      slide.backgroundColor = change === 9 ? '#123456' : '#654321'
      part.refreshPreview()
    }
    await until(() => pixel(canvas) === '18,52,86,255')
    return { shownWhileChanging: shown.size, drawings, last: part.pageThumbnail(slide).ready }
  })
  expect(shownWhileChanging).toBe(3)
  // Ten requests may lead to two drawings at most: they are gathered, not drawn one by one.
  expect(drawings).toBeLessThanOrEqual(2)
  expect(last).toBe(true)
})

test('the small picture of the current page follows it while the pages of its group show', async () => {
  await openPages([{ title: '一' }, { title: '二' }])
  await page.locator('#slide-back-to-group-pages').click()
  await page.evaluate(async () => {
    const { session } = part
    const slide = session.slide()!
    const { canvas: thumbnail } = part.pageThumbnail(slide)
    // The first drawing must be over, or the red could come from it and not from the refresh.
    await until(() => part.pageThumbnail(slide).ready)
    slide.backgroundColor = '#ff0000'
    part.refreshPreview()
    await until(() => pixel(thumbnail).startsWith('255,0,0'))
  })
})

test('a missing title, text or picture can be begun where it will stand, on the current page alone', async () => {
  // A title of spaces counts as missing. The second page lacks nothing but its picture.
  await openPages([{ title: '  ' }, { title: '图文', body: '正文', layout: 'feature', aspectRatio: '4:3' }])
  const slots = page.locator('.slide-canvas-placeholder:visible')
  await expect.poll(() => slots.allTextContents()).toEqual(['单击添加标题', '单击添加正文'])

  const begun = await page.evaluate(async () => {
    const { session } = part
    const begun: (string | null | undefined)[] = []
    const click = (field: string) => {
      document.querySelector<HTMLElement>(`.slide-canvas-placeholder[data-field=${field}]`)!.click()
      begun.push(document.querySelector('.slide-canvas-text-editor')?.ariaLabel)
      part.finishCanvasText()
    }
    click('body')
    session.index = 1
    // Rendering moves the session on at once, but the drawing comes later. The click follows
    // without a wait, so it hits a placeholder of the first page and must open nothing, hence the
    // undefined below.
    part.renderPage()
    // The canvas still shows the page before.
    click('title')
    await until(() => canvas.slotsFor === session.slide())
    return begun
  })
  expect(begun).toEqual(['直接编辑正文', undefined])
  expect(await slots.allTextContents()).toEqual(['添加图片'])
  // The wait begins before the click, or the event could pass unheard.
  const chooser = page.waitForEvent('filechooser')
  await slots.click()
  await chooser
})

test('a page can be written on the canvas from below, and no tool lies over the place for its title', async () => {
  await openPages([{}])
  // The text comes first and the title second, so the open text must not cover the title's
  // placeholder.
  for (const [place, text] of [
    ['单击添加正文', '渴，是一份邀请'],
    ['单击添加标题', '人若渴了'],
  ] as const) {
    await page.getByRole('button', { name: place }).click()
    await page.locator('.slide-canvas-text-editor').waitFor()
    await page.keyboard.type(text)
    // Ends the writing, where Enter alone would add a line.
    await page.keyboard.press('Control+Enter')
  }
  const written = await page.evaluate(() => ({ ...part.session.slide()! }))
  expect(written).toMatchObject({ title: '人若渴了', body: '渴，是一份邀请' })
})

test('a click leads from the title that is written to the text, and from there back, but to no picture', async () => {
  await openPages([{ layout: 'feature' }])
  const places = page.locator('.slide-canvas-placeholder:visible')
  const field = page.locator('.slide-canvas-text-editor')
  await places.first().click()
  await page.keyboard.type('人若渴了')
  await expect.poll(() => places.allTextContents()).toEqual(['单击添加正文'])
  // Letters take the pointer beyond their box, but not here.
  await places.click({ position: { x: 100, y: 3 } })
  expect(await field.getAttribute('aria-label')).toBe('直接编辑正文')
  // Empties the title behind the back of the open text, so that its placeholder returns.
  await page.evaluate(() => {
    part.session.slide()!.title = ''
    part.refreshPreview()
  })
  // The locator refuses to click when several elements match, so this also shows that the title's
  // placeholder is the only one visible.
  await places.click()
  expect(await field.getAttribute('aria-label')).toBe('直接编辑标题')
})

test('a text is measured again when the font has come that its document brings', async () => {
  const shown = await page.evaluate(async () => {
    const font = `embedded:${'0'.repeat(24)}:Noto Sans Mono CJK SC`
    const blob = await (await fetch('/font')).blob()
    const box = { x: 100, y: 100, width: 500, height: 70 }
    const text = { id: 'a', kind: 'text' as const, text: 'i'.repeat(30), ...box, style: { font, size: 40 } }
    part.edit([{ overlays: [text], embeddedFonts: [{ font, weight: '400', style: 'normal', blob }] }])
    const warning = document.querySelector<HTMLElement>('.slide-text-overflow')!
    // Read before anything is awaited, while the letters can only have been measured in a
    // substitute font. In that one they overflow the box; in their own they don't.
    const before = warning.hidden
    await until(() => canvas.slotsFor)
    return { before, after: warning.hidden }
  })
  expect(shown).toEqual({ before: false, after: true })
})

test('a missing title is begun where the pointer rests, whatever the page before had there', async () => {
  // Covers the whole page, so the pointer rests on an object until the page changes.
  const whole = { id: 'whole', kind: 'shape' as const, x: 0, y: 0, width: 1600, height: 900 }
  await openPages([{ overlays: [whole] }, {}])
  const box = (await page.locator('#slide-editor-preview').boundingBox())!
  await page.mouse.move(box.x + box.width / 2, box.y + box.height * 0.4)
  await page.evaluate(() => part.selectPage(1))
  await page.getByRole('button', { name: '单击添加标题' }).waitFor()
  // Pressed without moving the mouse again: what lies under the pointer must have been brought up
  // to date by the page change itself.
  await page.mouse.down()
  await page.mouse.up()
  await page.locator('.slide-canvas-text-editor').waitFor()
})

test('a moving background plays behind the canvas, and its picture stands in the thumbnail', async () => {
  const corners = await page.evaluate(async () => {
    const backgroundImage = await picture('#ff0000')
    // The film can't be played, which doesn't matter: only the presence of its player is checked.
    part.edit([{ title: '山', backgroundImage, backgroundVideo: new Blob(['film'], { type: 'video/webm' }) }])
    await until(() => canvas.slotsFor)
    const { canvas: thumbnail } = part.pageThumbnail(part.session.slide()!)
    // The canvas must let the film behind it show through, so its corner isn't opaque. The
    // thumbnail has no film behind it and draws the picture in full.
    const alpha = (drawn: HTMLCanvasElement) => pixel(drawn).split(',').at(-1)
    return [alpha(canvas) === '255', alpha(thumbnail)]
  })
  expect(corners).toEqual([false, '255'])
  expect(await page.locator('.slide-canvas-host > .slide-motion-video').count()).toBe(1)
  await page.evaluate(() => part.hideCanvas())
  expect(await page.locator('.slide-motion-video').count()).toBe(0)
})

test('small pictures are drawn when they are seen, and never show a page as it was', async () => {
  await openPages([{ title: '一' }, { title: '二' }, { title: '三' }])
  const result = await page.evaluate(async () => {
    const { session } = part
    const slides = session.model!.slides
    const list = document.querySelector<HTMLElement>('#slide-group-list')!
    list.replaceChildren()
    const group = document.createElement('span')
    const cover = document.createElement('canvas')
    group.append(cover)
    group.style.display = 'block'
    cover.hidden = true
    const far = document.createElement('div')
    // Pushes the third picture far out of sight, so that it has no reason to be drawn yet.
    far.style.height = '5000px'
    const [, second, third] = slides.map(slide => part.pageThumbnail(slide))
    list.append(group, second!.canvas, far, third!.canvas)

    // Red is the outdated state. It turns blue once drawing has begun, so a red pixel at the end
    // would mean that the overtaken drawing was kept.
    second!.slide.backgroundColor = '#ff0000'
    part.watchThumbnail(second!.slide)
    part.watchThumbnail(third!.slide)
    part.showGroupPreview(second!.slide, cover)
    // On a busy machine it may be done before anybody looks.
    await until(() => second!.loading || second!.ready)
    second!.slide.backgroundColor = '#0000ff'
    part.invalidateStyleThumbnail(second!.slide)
    await until(() => second!.ready)
    // Taken before scrolling, as the third picture must still be undrawn here.
    const seen = [pixel(second!.canvas), pixel(cover), group.hasAttribute('data-ready'), third!.ready]
    third!.canvas.scrollIntoView()
    await until(() => third!.ready)
    return seen
  })
  expect(result).toEqual(['0,0,255,255', '0,0,255,255', true, false])
})

test('a page that cannot be drawn says so until it can, and the canvas keeps its picture', async () => {
  await openPages([{ title: '人若渴了', backgroundColor: '#123456' }])
  const status = page.locator('#slide-editor-status')
  await page.evaluate(async () => {
    // There must be a picture on the canvas first, or there would be none to keep.
    await until(() => canvas.slotsFor)
    // Calls itself a PNG but can't be decoded, so the drawing fails.
    part.session.slide()!.image = new Blob(['no picture'], { type: 'image/png' })
    part.refreshPreview()
  })
  await expect.poll(() => status.textContent()).toBe('无法预览当前页，请检查图片。')
  expect(await page.evaluate(() => pixel(canvas))).toBe('18,52,86,255')
  await page.evaluate(() => {
    delete part.session.slide()!.image
    part.refreshPreview()
  })
  await expect.poll(() => status.textContent()).toBe('')
})

test('the zoom makes the page a share of its own size until the whole page is wanted again', async () => {
  await page.setViewportSize({ width: 1000, height: 720 })
  await openPages([{ title: '人若渴了', body: '渴，是一份邀请' }])
  const width = () => page.evaluate(() => canvas.clientWidth)
  const fitting = await width()
  const zoom = (value: string) =>
    page.evaluate(value => {
      const select = document.querySelector<HTMLSelectElement>('#slide-canvas-zoom')!
      select.value = value
      // Setting the value from code fires no event.
      select.dispatchEvent(new Event('change'))
    }, value)
  await zoom('200')
  // 200 per cent of 1600. The shown width changes at once, while the canvas gets its new pixels
  // with a later drawing and is therefore polled.
  expect(await width()).toBe(3200)
  await expect.poll(() => page.evaluate(() => canvas.width)).toBe(3200)
  // Scrolled away on purpose: going back to the whole page has to undo this, too.
  await page.locator('.slide-canvas-well').evaluate(well => well.scrollTo(900, 900))
  await zoom('fit')
  expect(await width()).toBe(fitting)
  expect(await page.locator('.slide-canvas-well').evaluate(well => well.scrollLeft + well.scrollTop)).toBe(0)
})

test('the players of a page are emptied and let go of their files when another page shows', async () => {
  const [names, left] = await page.evaluate(() => {
    const { session } = part
    const open = new Set<string>()
    const { createObjectURL, revokeObjectURL } = URL
    // Keeps each address from its creation until it is revoked. What remains in the set is a file
    // that somebody still holds on to.
    URL.createObjectURL = (file: Blob) => {
      const address = createObjectURL(file)
      open.add(address)
      return address
    }
    URL.revokeObjectURL = address => {
      open.delete(address)
      revokeObjectURL(address)
    }
    const sound = (name: string) => ({ type: 'audio' as const, name, blob: new Blob([name]) })
    part.edit([{ media: sound('诗歌'), additionalMedia: [sound('伴奏')] }, { title: '二' }])
    // Read before the page changes, while both players are there.
    const players = [...document.querySelectorAll('#slide-media-preview > audio')].map(player => player.ariaLabel)
    session.index = 1
    part.renderPage()
    Object.assign(URL, { createObjectURL, revokeObjectURL })
    return [players, open.size] as const
  })
  expect(names).toEqual(['诗歌', '伴奏'])
  expect(left).toBe(0)
  expect(await page.locator('#slide-page-media').isVisible()).toBe(false)
})
