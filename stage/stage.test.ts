/*
 * Draws scripture and quick pages on one stage in a real browser page and checks what people would
 * see: texts, font sizes, scroll positions and, in screenshots, the rows of ink. Frames go into
 * the page as plain data, are drawn there by the stage's own functions, and are measured through
 * the DOM or as pixels. The page is opened once and shared, so the text, styles and stored state
 * that one test leaves are there when the next begins. Tests that depend on the former text
 * therefore draw it themselves, and those that change the stage's style or the page's media set
 * them back.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type { ScripturePassage, Verse } from '../common/frames/scripture.ts'
import { defaultScriptureTextStyle } from '../common/projection-text-style.ts'
import type { PartPage } from '../testing/browser.ts'
import { makeVerses, openStage, type StagePage } from '../testing/stage.ts'

/**
 * Kept beside `page` for its list of errors, which the last test reads.
 */
let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openStage()
  page = opened.page
})

/**
 * Groups and options are serialised on their way into the page, so they can hold plain data only.
 * `renderStage` draws synchronously; when this resolves, the new elements can be measured.
 */
async function draw(groups: Verse[][], options: ScripturePassage & { black?: boolean } = {}): Promise<void> {
  await page.evaluate(
    ([groups, options]) => {
      const { part, stage } = window as unknown as StagePage
      part.renderStage(stage, groups, options)
    },
    [groups, options] as const,
  )
}

/**
 * Takes the raw text content: doubled spaces survive and hidden elements are included, so
 * visibility has to be asked for separately.
 */
const texts = (selector: string): Promise<string[]> => page.locator(`#stage ${selector}`).allTextContents()

/** The text's size in px, and by how much it is longer than its place. */
async function measure(): Promise<{ fontSize: number; overflow: number; tabIndex: number }> {
  // The first child of the viewport is the track whose font size is fitted. The overflow is also
  // the largest possible `scrollTop`.
  return page.evaluate(() => {
    const viewport = document.querySelector<HTMLElement>('.stage-scroll-viewport')!
    return {
      fontSize: Number.parseFloat(getComputedStyle(viewport.firstElementChild!).fontSize),
      overflow: viewport.scrollHeight - viewport.clientHeight,
      tabIndex: viewport.tabIndex,
    }
  })
}

test('a black frame is plain black, a frame without verses an empty stage', async () => {
  const look = () =>
    page.evaluate(() => {
      const { stage } = window as unknown as StagePage
      return [stage.className, stage.dataset.pattern, stage.childElementCount]
    })
  // An unknown pattern falls back to `prism`. The filled stage comes first so that the two draws
  // after it have a pattern and elements to take away.
  await draw([makeVerses(1, 1)], { pattern: 'unknown' })
  expect(await look()).toEqual(['stage', 'prism', 2])
  await draw([makeVerses(1, 1)], { black: true })
  expect(await look()).toEqual(['stage is-black', undefined, 0])
  await draw([])
  expect(await look()).toEqual(['stage', undefined, 0])
})

test('a verse is divided where the operator has typed an Enter, but not before or behind it', async () => {
  // One line break at each end and one in the middle: only the middle one may be seen.
  const verses = makeVerses(1, 3, { text: '\n太初有道，\n道与神同在\n' })
  const translations = [{ version: 'niv', language: 'en' as const, groups: [verses] }]
  // Verse by verse, continuous and beside another edition: each layout builds its elements
  // differently, and all have to trim alike.
  const layouts = [{}, { scriptureVerseLayout: 'continuous' as const }, { scriptureTranslations: translations }]
  for (const layout of layouts) {
    await draw([verses], layout)
    // The inner text shows line breaks as they are rendered. The comparison holds the same verses
    // twice, and the set folds all equal texts into one.
    const shown = await page.locator('.stage-text').allInnerTexts()
    expect(new Set(shown), JSON.stringify(layout)).toEqual(new Set(['太初有道，\n道与神同在']))
  }
})

test('verses keep their text and carry their numbers', async () => {
  // Verse 1:50, then 2:1, then 2:2 and 2:3 merged into one. The passage crosses a chapter, and its
  // reference has to end with the merged verse's last number, 3.
  const verses = [
    ...makeVerses(50, 50, { text: 'Two  words ' }),
    ...makeVerses(1, 1, { chapter: 2 }),
    ...makeVerses(2, 2, { chapter: 2, endNumber: 3 }),
  ]
  await draw([verses])
  expect(await texts('.stage-ref')).toEqual(['约翰福音 1:50–2:3'])
  expect(await texts('.stage-reference-detail')).toEqual(['1:50–2:3'])
  expect(await texts('.stage-number')).toEqual(['50', '1', '2–3'])
  expect((await texts('.stage-text'))[0]).toBe('Two  words ')
  await draw([verses], { scriptureVerseLayout: 'continuous' })
  // In running text a bare 1 after 50 would be unclear, so the first verse of a new chapter
  // carries its chapter as well.
  expect(await texts('.stage-number')).toEqual(['50', '2:1', '2–3'])
  await draw([makeVerses(1, 1), makeVerses(4, 5)], { scriptureVerseLayout: 'continuous' })
  expect(await texts('.stage-group-ref')).toEqual(['约翰福音 1:1', '约翰福音 1:4–5'])
  // The heading is still in the document when several passages share the screen; only its
  // visibility tells that their own labels have replaced it.
  expect(await page.locator('.stage-ref').isVisible()).toBe(false)
})

test('editions stand verse beside verse, numbered by the first one that has the verse', async () => {
  const english = (first: number, last: number): Verse[] =>
    makeVerses(first, last, { bibleVersion: 'niv', language: 'en', text: 'In the beginning.' })
  // The first edition lacks verse 2 and the second has 1 to 3. The number 2 can therefore come
  // only from the second edition.
  await draw([[...makeVerses(1, 1), ...makeVerses(3, 3)]], {
    scriptureComparisonLayout: 'columns',
    scriptureTranslations: [{ version: 'niv', language: 'en', groups: [english(1, 3)] }],
  })
  expect(await texts('.stage-number')).toEqual(['1', '2', '3'])
  const columns = await page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('.scripture-comparison-edition')].map(edition => [
      edition.lang,
      Math.round(edition.getBoundingClientRect().left),
    ]),
  )
  // The first row gives both column positions. The five entries are a pair, a lone English verse
  // and a pair again; the lone one has to stay in the right column and not move into the gap.
  const [left, right] = [columns[0]![1], columns[1]![1]]
  expect(right).toBeGreaterThan(Number(left) + 400)
  expect(columns).toEqual([
    ['zh-CN', left],
    ['en', right],
    ['en', right],
    ['zh-CN', left],
    ['en', right],
  ])
})

test('every edition has the faces and commas of its own language, whichever comes first', async () => {
  const look = (language: string) =>
    page.evaluate(language => {
      const { fontFamily, fontVariantEastAsian } = getComputedStyle(
        document.querySelector(`.scripture-comparison-edition[lang="${language}"]`)!,
      )
      return [fontFamily, fontVariantEastAsian]
    }, language)
  const editions = { cuvs: 'zh-CN', cuvt: 'zh-TW', nkrv: 'ko', niv: 'en' } as const
  const looks: unknown[] = []
  // Each edition takes one turn as the main text while the other three stand as translations.
  for (const [first, primary] of Object.entries(editions)) {
    const others = Object.entries(editions).filter(([version]) => version !== first)
    await draw([makeVerses(1, 1, { bibleVersion: first, language: primary })], {
      scriptureTranslations: others.map(([version, language]) => ({
        version,
        language,
        groups: [makeVerses(1, 1, { bibleVersion: version, language })],
      })),
    })
    // The looks are gathered in the fixed order of `editions`, not in the order drawn, so the four
    // rounds can be compared directly.
    looks.push(await Promise.all(Object.values(editions).map(look)))
  }
  expect(looks).toEqual(looks.map(() => looks[0]))
  // Equal rounds alone would also pass if all languages shared one look; four different looks rule
  // that out.
  expect(new Set((looks[0] as string[][]).map(String)).size).toBe(4)
})

test.each([1, 2, 3, 4, 5, 6])('text of %i passages is as large as its place allows', async count => {
  await draw(Array.from({ length: count }, () => makeVerses(1, 3, { repeat: 3 })))
  const heights = await page.evaluate(() => {
    const track = document.querySelector<HTMLElement>('.stage-lines')!
    const place = track.parentElement!.clientHeight
    const fontSize = Number.parseFloat(track.style.fontSize)
    // Tries a size on the real track and gives the height as a share of the place: 1 fills it
    // exactly, more than 1 overflows.
    const heightAt = (size: number) => {
      track.style.fontSize = `${size}px`
      return Number.parseFloat(getComputedStyle(track).height) / place
    }
    // 5.5 per cent of the stage's height, 39.6 px on a stage of 720 px. A text within half a pixel
    // of it, or above it, need not prove that a larger size overflows, so `more` is simply set to
    // 2.
    const largest = Number.parseFloat(getComputedStyle(document.querySelector('#stage')!).height) * 0.055
    // The fitted size has to fit, and half a pixel more must not: a text fitted at 30 px is tried
    // again at 30.5 px.
    return { taken: heightAt(fontSize), more: fontSize < largest - 0.5 ? heightAt(fontSize + 0.5) : 2 }
  })
  expect(heights.taken).toBeLessThanOrEqual(1)
  expect(heights.more).toBeGreaterThan(1)
})

test('text shrinks to the limit of its scene and then scrolls', async () => {
  // Long enough to overflow in all four scenes even at the smallest size, so the size found is the
  // lower limit itself.
  const passage = makeVerses(1, 12, { repeat: 4 })
  const translations = [{ version: 'niv', language: 'en' as const, groups: [passage] }]
  const maximum = 48.0024
  // The last number is the expected lower limit in px: about 45.3 for one passage, 13.5 for
  // several, 28.7 stacked and 31.9 in columns.
  const cases: [name: string, groups: Verse[][], options: ScripturePassage, smallest: number][] = [
    ['one passage', [passage], {}, (maximum * 68) / 72],
    ['several passages', [passage, passage, passage], {}, 39.6 * 0.34],
    ['stacked', [passage], { scriptureTranslations: translations }, 40.96 * 0.7],
    ['columns', [passage], { scriptureTranslations: translations, scriptureComparisonLayout: 'columns' }, 40.96 * 0.78],
  ]
  for (const [name, groups, options, smallest] of cases) {
    await draw(groups, options)
    const { fontSize, overflow, tabIndex } = await measure()
    expect(fontSize, name).toBeCloseTo(smallest, 1)
    expect(overflow, name).toBeGreaterThan(100)
    // Text that overflows can be reached with the Tab key, so that the keyboard can scroll it.
    expect(tabIndex, name).toBe(0)
  }
  await draw([makeVerses(1, 3)])
  // A short passage takes the largest size, and without overflow it leaves the tab order.
  expect(await measure()).toEqual({ fontSize: maximum, overflow: 0, tabIndex: -1 })
  // A length between the extremes: smaller than the largest size, well above the limit of 13.5 px,
  // and still without scrolling.
  await draw([makeVerses(1, 9), makeVerses(1, 6)])
  const fitted = await measure()
  expect(fitted.fontSize).toBeLessThan(39)
  expect(fitted.fontSize).toBeGreaterThan(20)
  expect(fitted.tabIndex).toBe(-1)
})

/** The heights of the rows of characters, white on black, at the left of the text's viewport. */
async function readInkRows(): Promise<number[]> {
  const box = (await page.locator('.stage-scroll-viewport').boundingBox())!
  // A strip of 200 px at the left is enough, as the lines begin there.
  const picture = await page.screenshot({ clip: { ...box, width: 200 } })
  return page.evaluate(
    async url => {
      const bitmap = await createImageBitmap(await (await fetch(url)).blob())
      const { width, height } = bitmap
      const context = new OffscreenCanvas(width, height).getContext('2d')!
      context.drawImage(bitmap, 0, 0)
      const { data } = context.getImageData(0, 0, width, height)
      const rows: number[] = []
      // Runs one row past the picture. That row is empty, so ink that reaches the lower edge is
      // still closed and counted.
      for (let y = 0, ink = 0; y <= height; y++) {
        const line = data.subarray(y * width * 4, (y + 1) * width * 4)
        // Looks at the green value of each pixel; 60 or less counts as background, which leaves
        // out the faintest edges of characters. Ink in rows 10 to 39 gives one entry of 30.
        if (line.some((value, index) => index % 4 === 1 && value > 60)) ink++
        else if (ink) {
          rows.push(ink)
          ink = 0
        }
      }
      return rows
    },
    `data:image/png;base64,${picture.toString('base64')}`,
  )
}

test.each([
  { language: 'zh-CN' as const, text: '国' },
  { language: 'en' as const, text: 'Glory ' },
  { language: 'ko' as const, text: '하늘빛 ' },
])('the edges of a long text never cut through a line in $language', async ({ language, text }) => {
  // Every line has the same height, and the small numbers of merged verses stand higher than their line.
  const verses = [1, 4, 7, 10, 13].flatMap(first =>
    makeVerses(first, first, { endNumber: first + 2, repeat: 180 / text.length, text, language }),
  )
  // `readInkRows` finds light characters on dark, so the background has to be plain black.
  await draw([verses], { scriptureStyle: { ...defaultScriptureTextStyle, background: '#000000' } })
  const last = (await measure()).overflow
  // Both ends and several offsets between them, so that the edges meet the lines at different
  // heights.
  for (const scrollTop of [0, 18, 36, 54, 81, last]) {
    await page.evaluate(async scrollTop => {
      document.querySelector('.stage-scroll-viewport')!.scrollTop = scrollTop
      // The scroll event comes with the next frame and its listener marks the cut lines; the
      // second frame gives that a chance to be painted before the screenshot.
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
    }, scrollTop)
    const rows = await readInkRows()
    // At most two rows can be cut, one at each edge, so the fourth smallest stands for a whole
    // line. With 28, 40, 40, 41 the whole is 41, and the 28 fails.
    const whole = rows.toSorted((a, b) => a - b)[3]!
    // Guards the check below: with too few rows there would be no fourth one to compare with.
    expect(rows.length, `${scrollTop}`).toBeGreaterThan(5)
    expect(Math.min(...rows), `${scrollTop}: ${rows}`).toBeGreaterThanOrEqual(whole - 1)
  }
})

test('a long reading in two languages ends with its last line', async () => {
  const english = makeVerses(1, 8, { bibleVersion: 'niv', language: 'en', text: 'You must be born again.' })
  await draw([makeVerses(1, 8)], {
    scroll: 1,
    scriptureTranslations: [{ version: 'niv', language: 'en', groups: [english] }],
  })
  // Asks which element is hit at the middle of the last text. Were it scrolled out of sight or
  // covered, the answer would be another element or none.
  const isSeen = await page.evaluate(() => {
    const last = [...document.querySelectorAll('.stage-text')].at(-1)!
    const { x, y, width, height } = last.getBoundingClientRect()
    return document.elementFromPoint(x + width / 2, y + height / 2) === last
  })
  expect(isSeen).toBe(true)
})

test('nothing is left of a cut line whose apostrophes stand higher than its letters', async () => {
  const groups = [makeVerses(1, 12, { repeat: 20, text: '’so ', language: 'en' })]
  // Each zoom gives another line height, so the same offset of 36 px cuts the text at another
  // place.
  for (const textZoom of [130, 150, 170]) {
    // Else the text would grow slowly.
    await draw([])
    await draw(groups, { scriptureStyle: { ...defaultScriptureTextStyle, background: '#000000' }, textZoom })
    await page.evaluate(async () => {
      document.querySelector('.stage-scroll-viewport')!.scrollTop = 36
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
    })
    // A remnant of a cut line, such as the tips of its apostrophes, would be a row of a few
    // pixels.
    expect(Math.min(...(await readInkRows())), `${textZoom}`).toBeGreaterThan(10)
  }
})

test('a small picture of the stage leaves out the same lines, and leaves nothing of them', async () => {
  const language = 'en'
  await draw([makeVerses(1, 12, { repeat: 20, text: 'Glory ', language })], {
    scriptureStyle: { ...defaultScriptureTextStyle, background: '#000000' },
  })
  // Reads the rows at four offsets for one scale. `scrollTop` counts in layout pixels whatever the
  // scale, so both sizes are cut at the same places in the text.
  const readRows = async (scale: string) => {
    const pictures: number[][] = []
    for (const scrollTop of [27, 44, 61, 95]) {
      await page.evaluate(
        async ([scale, scrollTop]) => {
          const { part, stage } = window as unknown as StagePage
          stage.style.scale = scale
          part.stageViewport(stage)!.scrollTop = scrollTop
          await new Promise(requestAnimationFrame)
          await new Promise(requestAnimationFrame)
        },
        [scale, scrollTop] as const,
      )
      pictures.push(await readInkRows())
    }
    return pictures
  }
  const small = await readRows('0.31')
  expect(Math.min(...small.flat()), JSON.stringify(small)).toBeGreaterThan(10)
  // The empty value takes the scale away again, which also leaves the stage at full size for the
  // tests that follow.
  const large = await readRows('')
  // Equal numbers of rows at each offset mean that the small picture leaves out as many lines as
  // the large one. The heights differ with the scale and are not compared.
  expect(small.map(rows => rows.length)).toEqual(large.map(rows => rows.length))
})

test('a frame that differs in scroll and zoom only moves the text that stands there', async () => {
  const groups = [makeVerses(1, 12, { repeat: 4 })]
  await draw(groups, { textZoom: 100 })
  const before = await measure()
  // All in one call, because the steps of the zoom have to be watched frame by frame inside the
  // page.
  const result = await page.evaluate(async groups => {
    const { part, stage } = window as unknown as StagePage
    const viewport = part.stageViewport(stage)!
    const scrolls: (number | undefined)[] = []
    // Scroll events of an element do not bubble, so the stage can hear those of its viewport only
    // while capturing.
    stage.addEventListener('scroll', event => scrolls.push(part.readStageScroll(stage, event.target)), true)
    const frame = () => new Promise(requestAnimationFrame)
    // An offset that the browser rounds must not come back as the reader's own.
    part.renderStage(stage, groups, { scroll: 1 / 3 })
    await frame()
    await frame()
    // A copy, taken before the later steps add their own events to the list.
    const seen = [...scrolls]
    part.renderStage(stage, groups, { scroll: 1 / 3, textZoom: 120 })
    const sizes = new Set<string>()
    // Collects the different font sizes of 400 ms. A jump would give two at most, the old and the
    // new one; a gradual zoom gives more.
    for (const end = performance.now() + 400; performance.now() < end; await frame()) {
      sizes.add(getComputedStyle(viewport.firstElementChild!).fontSize)
    }
    const range = viewport.scrollHeight - viewport.clientHeight
    const kept = Math.abs(viewport.scrollTop / range - 1 / 3) < 0.01
    // Set past `applyScroll`, so the view does not know this offset and has to take it for the
    // reader's. The end of the range comes back as 1.
    viewport.scrollTop = range
    await frame()
    await frame()
    // The old viewport is still in the document only if the stage was not drawn anew.
    return { same: viewport.isConnected, seen, steps: sizes.size, kept, last: scrolls.at(-1) }
  }, groups)
  expect(result.same).toBe(true)
  expect(result.seen.filter(scroll => scroll !== undefined)).toEqual([])
  expect(result.steps).toBeGreaterThan(2)
  expect(result.kept).toBe(true)
  expect(result.last).toBe(1)
  expect((await measure()).fontSize).toBeCloseTo(before.fontSize * 1.2, 1)
})

test('a passage that is drawn anew goes on where it stood, another one begins at its top', async () => {
  const passage = makeVerses(1, 30, { repeat: 3 })
  const english = makeVerses(1, 30, { bibleVersion: 'niv', language: 'en', text: 'In the beginning. '.repeat(4) })
  /** Numbers of the verses that begin on the screen. */
  const seen = () =>
    page.locator('#stage .stage-scroll-viewport').evaluate(viewport => {
      // Two pixels of tolerance at each edge let a number count that stands right at the border.
      const { top, bottom } = viewport.getBoundingClientRect()
      const numbers = [...viewport.querySelectorAll('.stage-number')].filter(number => {
        const box = number.getBoundingClientRect()
        return box.top > top - 2 && box.bottom < bottom + 2
      })
      return numbers.map(number => Number(number.textContent))
    })
  // Each change alters the frame's key, so the elements are built anew, but keeps the first and
  // last verse by which a passage is recognised. The longer third verse also shifts all that
  // follows it.
  const changes: [name: string, groups: Verse[][], options: ScripturePassage][] = [
    ['a word', [passage.with(2, { ...passage[2]!, text: '太初'.repeat(90) })], {}],
    ['the layout', [passage], { scriptureVerseLayout: 'continuous' }],
    ['one more edition', [passage], { scriptureTranslations: [{ version: 'niv', language: 'en', groups: [english] }] }],
  ]
  for (const scroll of [0, 0.6, 1]) {
    for (const [name, groups, options] of changes) {
      // Another passage in between wipes out the place left by the round before.
      await draw([makeVerses(1, 1)])
      await draw([passage], { scroll })
      const before = await seen()
      // The verse as far down the screen as the text is scrolled: with six numbers in view, 0
      // picks the first, 0.6 the fourth and 1 the last.
      const read = before[Math.round((before.length - 1) * scroll)]
      await draw(groups, options)
      expect(await seen(), `${name}, at ${scroll}`).toContain(read)
    }
  }
  // Without its first verse it is another passage. The stage was scrolled to the end just before,
  // so beginning with verse 2 shows that the old place was not taken over.
  await draw([passage.slice(1)])
  expect((await seen())[0]).toBe(2)
})

test('with reduced motion the zoom jumps', async () => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const groups = [makeVerses(1, 2)]
  await draw(groups, { textZoom: 100 })
  await draw(groups, { textZoom: 120 })
  // Measured without waiting, so a gradual zoom would still be short of the full size.
  expect((await measure()).fontSize).toBeCloseTo(48.0024 * 1.2, 1)
  // The page is shared, and later tests expect motion as usual.
  await page.emulateMedia({ reducedMotion: 'no-preference' })
})

test('a scroll position is stored only for the frame on air', async () => {
  const stored = await page.evaluate(() => {
    const { part } = window as unknown as StagePage
    localStorage.setItem('hanxing-live-v1', JSON.stringify({ frameId: 'a', title: 't', scroll: 0.5 }))
    // Another frame, then the same position, then a new one: only the third call has something to
    // store and gives an answer.
    const answers = [part.saveStageScroll('b', 0.1), part.saveStageScroll('a', 0.5), part.saveStageScroll('a', 0.7)]
    return [...answers.map(Boolean), JSON.parse(localStorage.getItem('hanxing-live-v1')!)]
  })
  // The title survives, because only the scroll position is replaced in the stored state.
  expect(stored).toEqual([false, false, true, { frameId: 'a', title: 't', scroll: 0.7 }])
})

test('a long quick page gets smaller until all of its text is on the screen', async () => {
  const sizes = await page.evaluate(async () => {
    const { part, stage } = window as unknown as StagePage
    const draw = async (lines: number) => {
      const text = Array.from({ length: lines }, (_, line) => `第 ${line + 1} 行：请将手机调为静音。`).join('\n')
      await part.renderQuickPage(stage, { kind: 'quick-page', title: '家事报告', text })
      const copy = stage.querySelector('.stage-quick-copy')!
      const { top, bottom } = copy.getBoundingClientRect()
      const box = stage.getBoundingClientRect()
      return { fits: top >= box.top && bottom <= box.bottom, font: Number.parseFloat(getComputedStyle(copy).fontSize) }
    }
    // Three lines get the largest size, 0.058 × 720 = 41.76 px; forty have to shrink.
    const sizes = [await draw(3), await draw(40)]
    // Half the height under a page that already stands there: `fitStage` alone has to make it fit.
    // The font of this entry is not checked, hence the 0.
    stage.style.height = '360px'
    part.fitStage(stage)
    sizes.push({ fits: stage.querySelector('.stage-quick-copy')!.clientHeight <= 360, font: 0 })
    stage.style.height = ''
    return sizes
  })
  expect(sizes.map(({ fits }) => fits)).toEqual([true, true, true])
  expect(sizes[0]!.font).toBeCloseTo(0.058 * 720, 0)
  expect(sizes[1]!.font).toBeLessThan(sizes[0]!.font)
})

test('a quick page whose picture is missing shows its text but does not count as shown', async () => {
  const answers = await page.evaluate(async () => {
    const { part, stage } = window as unknown as StagePage
    const canvas = new OffscreenCanvas(40, 30)
    canvas.getContext('2d')!.fillRect(0, 0, 40, 30)
    const picture = await canvas.convertToBlob()
    const frame = { kind: 'quick-page' as const, title: '欢迎', text: '请入座' }
    const shown = await part.renderQuickPage(stage, frame, picture)
    // Not awaited here, so the next page begins while this one is still under way. Its answer is
    // then false, even though its picture is good.
    const overtaken = part.renderQuickPage(stage, frame, picture)
    const missing = await part.renderQuickPage(stage, { ...frame, imageId: 'gone' })
    // Bytes that are no picture fail only when they are decoded, unlike the missing picture above,
    // which is not there at all.
    const broken = await part.renderQuickPage(stage, frame, new Blob(['no picture']))
    return [shown, await overtaken, missing, broken, stage.textContent]
  })
  // The text is read after the broken picture, the last one drawn: title and words have to stand
  // there all the same.
  expect(answers).toEqual([true, false, false, false, '欢迎请入座'])
  expect(opened.errors).toEqual([])
})
