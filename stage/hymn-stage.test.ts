/*
 * Draws hymn frames in a browser page and checks what then stands on the stage: text, place, font
 * size, motion, and the requests that scores cause. The page is opened once, so the stage and the
 * loaded pictures carry over from test to test, and only the log of requests is emptied in
 * between. Score requests end in the handler of beforeAll unless a test routes them elsewhere. A
 * test that turns motion off has to turn it on again, because the preference also belongs to the
 * shared page.
 */
import type { Page } from 'playwright-core'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import type { HymnFrame } from '../common/frames/hymn.ts'
import type { PartPage } from '../testing/browser.ts'
import { openStage, type StagePage } from '../testing/stage.ts'

/** Score pages that the page asked for, by path. */
const asked: string[] = []
let opened: PartPage
let page: Page

const picture = '<svg xmlns="http://www.w3.org/2000/svg" width="600" height="800"><path d="M0 0h600v800z"/></svg>'

beforeAll(async () => {
  opened = await openStage({
    handle(request) {
      const { pathname, search } = new URL(request.url)
      if (!pathname.startsWith('/local-hymns/')) return undefined
      // Logged before the answer is chosen, so refused and missing pages count as requests too.
      asked.push(pathname + search)
      // A request limited to this machine is refused with 428, which the cache test sees as a page
      // marked downloadRequired.
      if (search === '?local=1') return new Response(null, { status: 428 })
      if (pathname.includes('missing')) return new Response(null, { status: 404 })
      return new Response(picture, { headers: { 'content-type': 'image/svg+xml' } })
    },
  })
  page = opened.page
})
beforeEach(() => {
  asked.length = 0
})

const song: HymnFrame = {
  kind: 'hymn',
  songId: 'custom:1',
  songRevision: 'a',
  title: '晨光颂',
  format: 'lyrics',
  sections: [
    { lines: ['清晨的光照亮山岗', '万物苏醒向你歌唱'] },
    { lines: [' ', '作词：某人', '我要赞美', '我要颂扬', '你的慈爱存到永远', '你的信实广大无边'] },
  ],
}
/**
 * The book becomes part of the path: 1-1.png is asked for as /local-hymns/new/1-1.png. Pages
 * without a book, as in the cache test, come from the supplement folder.
 */
const score = (...files: string[]): HymnFrame => ({
  ...song,
  format: 'numbered',
  sections: files.map(localScore => ({ localScore, scoreBook: 'new' })),
})

/**
 * The inner function runs in the browser and can't see the variables of this file, so frame and
 * options travel as arguments.
 */
const draw = (frame: HymnFrame, options?: { retry?: boolean }): Promise<boolean> =>
  page.evaluate(
    ([frame, options]) => {
      const { part, stage } = window as unknown as StagePage
      return part.renderHymnStage(stage, frame, options)
    },
    [frame, options] as const,
  )

/** Of the frame that is on the stage, not of the one that is leaving. */
const texts = (selector: string): Promise<string[]> =>
  page.locator(`.stage-frame:not(.hymn-previous-frame) ${selector}`).allTextContents()
const running = (): Promise<number> => page.evaluate(() => document.getAnimations().length)
/**
 * While two frames are on the stage, the leaving one is appended last, so the first track found is
 * that of the new frame.
 */
const fontSize = (): Promise<string> =>
  page.evaluate(() => getComputedStyle(document.querySelector('.hymn-track')!).fontSize)

test('a song runs as one text unless the frame names one of its screens', async () => {
  expect(await draw(song)).toBe(true)
  expect(await texts('.hymn-stanza')).toHaveLength(2)
  // The title is part of the key, so a new name alone leads to a new drawing.
  await draw({ ...song, title: '晨光新颂' })
  expect(await texts('.stage-ref'), 'renamed').toEqual(['晨光新颂'])
  await draw({ ...song, lyricPage: 0 })
  expect(await texts('.hymn-line')).toEqual(['清晨的光照亮山岗', '万物苏醒向你歌唱'])
  // The second section opens with a blank line and a credit line. The cue passes over both and
  // stops after one line, although more follow.
  expect(await texts('.hymn-next-line'), 'neither blank nor credit line').toEqual(['我要赞美'])
  await draw({ ...song, lyricPage: 1 })
  expect(await texts('.hymn-next-line'), 'nothing follows').toEqual([])
  await draw({ ...song, lyricPage: 0, lyricStyle: { showNextLine: false } })
  expect(await texts('.hymn-next-line'), 'turned off').toEqual([])
  // Two sections give screens 0 and 1. Screen 2 doesn't exist, so the song is drawn as one text
  // again.
  await draw({ ...song, lyricPage: 2 })
  expect(await texts('.hymn-stanza')).toHaveLength(2)
  // A frame without content clears the stage entirely, heading included.
  await draw({ ...song, sections: [] })
  expect(await page.locator('#stage > *').count()).toBe(0)
})

test('a song whose words are corrected goes on where it stood', async () => {
  const sections = Array.from({ length: 9 }, (_, stanza) => ({ lines: Array(4).fill(`第 ${stanza + 1} 节的歌词`) }))
  // Finds the first of the four equal lines of stanza 9 and asks whether it starts above the lower
  // edge of the viewport, which at the top of the song it doesn't.
  const isRead = () =>
    page.evaluate(() => {
      const last = [...document.querySelectorAll('.hymn-line')].find(line => line.textContent === '第 9 节的歌词')!
      return last.getBoundingClientRect().top < document.querySelector('.hymn-viewport')!.getBoundingClientRect().bottom
    })
  await draw({ ...song, sections, scroll: 1 })
  // One change puts a stanza in front, the other shortens the first. Both move the later stanzas,
  // and neither frame names a scroll position, so the place must come from the view that stood
  // before.
  for (const changed of [[{ lines: ['引子', '引子二'] }, ...sections], sections.with(0, { lines: ['改'] })]) {
    await draw({ ...song, songRevision: 'b', sections: changed })
    expect(await isRead()).toBe(true)
  }
  await draw({ ...song, songId: 'custom:2', sections })
  expect(await isRead(), 'another song').toBe(false)

  const imported = { ...song, songId: 'new:1' }
  await draw({ ...imported, sections, scroll: 1 })
  // Stanza 9 keeps its words, because isRead looks for that line. Title and the eight other
  // stanzas differ, which is enough to make it another song despite the equal id.
  const others = sections.map((section, stanza) =>
    stanza < 8 ? { lines: Array(4).fill(`别的歌 ${stanza}`) } : section,
  )
  await draw({ ...imported, songRevision: 'b', title: '别的歌', sections: others })
  expect(await isRead(), 'another song with the same number').toBe(false)
})

test('a long song in two languages begins with its first line, however small and close its lines are', async () => {
  const sections = Array.from({ length: 12 }, () => ({
    lines: ['奇异恩典何等甘甜', 'Amazing grace, how sweet the sound'],
  }))
  await draw({ ...song, sections, lyricStyle: { bilingual: true, primaryLineHeight: 1.2 }, textZoom: 70 })
  // Asks what is really visible at the centre of the first line. A line that is scrolled away or
  // covered would give another element, even though its box can still be measured.
  const seen = await page.evaluate(() => {
    const { x, y, width, height } = document.querySelector('.hymn-line')!.getBoundingClientRect()
    return document.elementFromPoint(x + width / 2, y + height / 2)?.textContent
  })
  expect(seen).toBe('奇异恩典何等甘甜')
})

test('the title page shows title and credits, also when the style hides titles', async () => {
  const lyricCredits = { text: '作词：某人', hideCreditLines: true }
  await draw({ ...song, lyricStyle: { showTitle: false } })
  expect(await page.locator('.stage-ref').isVisible()).toBe(false)
  // The style still hides titles here, so it is the title page alone that brings the heading back.
  await draw({ ...song, lyricTitlePage: true, lyricStyle: { showTitle: false }, lyricCredits })
  expect(await page.locator('.stage-ref').isVisible()).toBe(true)
  expect(await texts('.stage-lines')).toEqual(['作词：某人'])
})

test('all screens of a song have the size of the fullest one, at any zoom', async () => {
  // Two lines on one screen and nine on the other: fitted separately, the short screen would come
  // out larger.
  const long = {
    ...song,
    sections: [song.sections![0], { lines: Array(9).fill('你的慈爱存到永远') }],
    lyricStyle: { lines: 9 },
  }
  // Nothing moves: what is measured stands.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const sizes = new Set<string>()
  for (const [lyricPage, textZoom] of [
    [0, 100],
    [1, 100],
    [1, 160],
    [0, 160],
  ] as const) {
    // The order changes the screen, then the zoom, then the screen again, so a size that depended
    // on either would add a second entry to the set.
    await draw({ ...long, lyricPage, textZoom } as HymnFrame)
    sizes.add(await fontSize())
    const overflow = await page.evaluate(() => {
      const viewport = document.querySelector('.hymn-viewport')!
      return viewport.scrollHeight - viewport.clientHeight
    })
    // One pixel is allowed for rounding of the two heights.
    expect(overflow).toBeLessThanOrEqual(1)
  }
  expect([...sizes]).toHaveLength(1)
  await page.emulateMedia({ reducedMotion: 'no-preference' })
})

test('one screen forward the cue grows into the first line; other changes slide', async () => {
  const plain = { ...song, sections: [{ lines: ['清晨的光', '照亮山岗'] }, { lines: ['我要赞美', '我要颂扬'] }] }
  const positions = async (from: number, to: number) => {
    // The retry draws the starting screen afresh and without motion, so no hand-off from an
    // earlier call is still running when the cue is measured.
    await draw({ ...plain, lyricPage: from }, { retry: true })
    return page.evaluate(
      async ([before, after]) => {
        const { part, stage } = window as unknown as StagePage
        const top = (selector: string) => stage.querySelector(selector)?.getBoundingClientRect().top
        await part.renderHymnStage(stage, before)
        const cue = top('.hymn-next-line')
        await part.renderHymnStage(stage, after)
        // The renderer starts its motion in an animation frame requested before this one, so the
        // animations exist once this wait is over.
        await new Promise(requestAnimationFrame)
        const animations = document.getAnimations()
        // Paused right after their start, the lines still stand about where the motion begins.
        for (const animation of animations) animation.pause()
        const line = top('.hymn-stage:not(.hymn-previous-frame) .hymn-line')
        const leaving = stage.querySelectorAll('.hymn-previous-frame').length
        // Finishing settles the promise that removes the leaving frame. The removal runs after
        // this code yields, hence the wait for one more frame.
        for (const animation of animations) animation.finish()
        await new Promise(requestAnimationFrame)
        return {
          cue,
          line,
          end: top('.hymn-line'),
          leaving,
          left: stage.querySelectorAll('.hymn-previous-frame').length,
        }
      },
      [
        { ...plain, lyricPage: from },
        { ...plain, lyricPage: to },
      ] as const,
    )
  }
  const forward = await positions(0, 1)
  // The line starts within 12 px of the place of the cue, then ends more than 50 px higher.
  expect(Math.abs(forward.line! - forward.cue!)).toBeLessThan(12)
  expect(forward.end).toBeLessThan(forward.line! - 50)
  expect([forward.leaving, forward.left]).toEqual([1, 0])
  const back = await positions(1, 0)
  // Going back, the text slides down by 15 percent of the stage's height: 108 px at 720.
  expect(back.end! - back.line!, 'comes from above').toBeCloseTo(720 * 0.15, 0)

  await page.emulateMedia({ reducedMotion: 'reduce' })
  await draw({ ...plain, lyricPage: 1 })
  expect(await running()).toBe(0)
  await page.emulateMedia({ reducedMotion: 'no-preference' })
})

test('a score with an unreadable page shows the others and keeps its answer until a retry', async () => {
  const frame = score('1-1.png', 'missing.png')
  expect(await draw(frame)).toBe(false)
  expect(await page.locator('.hymn-track > img').count()).toBe(1)
  expect(await texts('.hymn-score-error')).toEqual(['无法读取第 2 张谱页。'])
  // The width is a zoom and not part of the key. The view stays, gives its earlier answer again,
  // and the log remains at two requests.
  expect(await draw({ ...frame, scoreWidth: 50 })).toBe(false)
  expect(asked).toEqual(['/local-hymns/new/1-1.png', '/local-hymns/new/missing.png'])
  expect(await draw(frame, { retry: true })).toBe(false)
  // A retry asks for both pages again, also for the one that was read before: two and two make
  // four.
  expect(asked).toHaveLength(4)
  expect(await draw(score('1-1.png'))).toBe(true)
  // Another list of pages means a new drawing, but the picture itself comes from the cache.
  expect(asked, 'kept from before').toHaveLength(4)
})

test('a score that failed once is read again when it comes back', async () => {
  // Only the first request is aborted; the second reaches the handler and succeeds.
  await page.route('**/2-1.png', route => route.abort(), { times: 1 })
  expect(await draw(score('2-1.png'))).toBe(false)
  // The song takes the score off the stage, so the next draw can't simply repeat the answer of the
  // old view.
  await draw(song)
  expect(await draw(score('2-1.png'))).toBe(true)
})

test('a score of scans that are too large to be kept is shown whole', async () => {
  // Ten times each side makes 48 million pixels a page.
  const large = picture.replace('width="600" height="800"', 'width="6000" height="8000"')
  await page.route('**/scan-*.png', route => route.fulfill({ contentType: 'image/svg+xml', body: large }))
  expect(await draw(score('scan-1.png', 'scan-2.png', 'scan-3.png'))).toBe(true)
})

test('a newer frame ends the loading of a score', async () => {
  const answers = await page.evaluate(
    ([first, second]) => {
      const { part, stage } = window as unknown as StagePage
      // Both calls start in the same turn. The song replaces the view before the score has its
      // page, so the first answer is false whatever the request brings.
      return Promise.all([part.renderHymnStage(stage, first), part.renderHymnStage(stage, second)])
    },
    [score('slow.png'), song] as const,
  )
  expect(answers).toEqual([false, true])
})

test('score pictures are shared and the least used leave the cache', async () => {
  const load = (files: string[], options: { revision?: string; localOnly?: boolean; abort?: boolean }) =>
    page.evaluate(
      async ([files, { abort, ...options }]) => {
        const { part } = window as unknown as StagePage
        // A signal can't be passed into the page, so it is made there and fires almost at once.
        const signal = abort ? AbortSignal.timeout(0) : undefined
        const pages = await Promise.all(
          files.map((localScore, index) => part.loadScore({ localScore }, '歌', index, { ...options, signal })),
        )
        return pages.map(({ tagName, dataset }) => dataset.downloadRequired ?? tagName)
      },
      [files, options] as const,
    )
  const revision = 'b'
  const files = Array.from({ length: 12 }, (_, index) => `${index}.png`)
  // One caller gives up; the others still get the picture that all wait for.
  const [given] = await Promise.all([load(['0.png'], { revision, abort: true }), load(files, { revision })])
  expect(given).toEqual(['P'])
  expect(asked).toHaveLength(12)
  // Reading 0.png again makes 1.png the least used, and more.png then pushes 1.png out. The next
  // load therefore asks for 1.png but not for 0.png.
  await load(['0.png', 'more.png'], { revision })
  expect(asked.slice(12)).toEqual(['/local-hymns/supplement/more.png'])
  await load(['0.png', '1.png'], { revision })
  expect(asked.slice(13)).toEqual(['/local-hymns/supplement/1.png'])
  // The picture is in the cache by now, yet a load limited to this machine doesn't take it from
  // there.
  expect(await load(['0.png'], { revision, localOnly: true })).toEqual(['true'])
  expect(opened.errors).toEqual([])
})
