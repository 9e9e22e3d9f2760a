// A service from the first verse to the film, as one operator runs it on three screens.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Samples, samples } from '../testing/media.ts'
import type { Program } from '../testing/program.ts'
import { startOnThreeScreens } from '../testing/three-screens.ts'

declare const sample: Samples['sample']

let program: Program
let page: Page

beforeAll(async () => {
  ;({ program, page } = await startOnThreeScreens())
  await page.addScriptTag({ content: samples })
})
afterAll(() => program.close())

/** The hall paints slides as pictures; stream and stage always have the words. */
async function expectOnScreens(text: string, isPicture = false): Promise<void> {
  const [hall, ...others] = await program.outputs(3)
  for (const output of isPicture ? others : [hall!, ...others]) await output.getByText(text).first().waitFor()
  await page.getByText('已上屏 · 3 块屏幕').waitFor()
}

test('scripture, a song screen by screen, slides and a film follow each other on every screen', async () => {
  // The first start shows the documents; the box leads to the passages.
  await page.click('#search-form .search-box')
  await page.keyboard.type('约 3:16')
  await page.keyboard.press('Enter')
  await page.click('#push')
  await expectOnScreens('约翰福音 3:16')
  // Whoever types the next place and sends at once means that one.
  await page.fill('#search', '约 3:17')
  await page.click('#push')
  await expectOnScreens('约翰福音 3:17')
  // A verse that was clicked after that counts in its turn, and a place that there isn't sends nothing.
  await page.fill('#search', '约 3:18')
  await page.click('#reading-content .verse:has-text("光来到世间")')
  await page.click('#push')
  await expectOnScreens('约翰福音 3:19')
  await page.click('#reading-content .verse:has-text("凡作恶的便恨光")')
  await page.fill('#search', '约 3:99')
  await page.click('#push')
  await page.locator('#search-feedback', { hasText: '找不到这个经文范围' }).waitFor()

  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.click('.hymn-formats > :text("歌词")')
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  await page.click('#hymn-section-send')
  await expectOnScreens('我们的神是座坚城')
  await page.click('#hymn-section-next:has-text("下一屏"):not(:has-text("预览"))')
  await expectOnScreens('权势狡诈为甲')

  await page.click('#mode-presentation')
  await page.click('.card:has-text("会议议程") .card-cover, .imported-file-pick >> nth=0')
  // The song is on the screens: the list doesn't change by itself.
  await page.click('#booth-document-switch')
  await page.waitForSelector('#booth-document-switch', { state: 'hidden' })
  await page.click('button:has-text("上屏第 1 页")')
  await expectOnScreens('把事情谈清楚', true)

  await page.click('#mode-media')
  await page.click('#media-video')
  await page.waitForSelector('#media-empty-import:enabled')
  await page.evaluate(() => {
    const files = new DataTransfer()
    files.items.add(sample('film.mp4'))
    const input = document.querySelector<HTMLInputElement>('#media-files')!
    input.files = files.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
  })
  await page.click('#media-items li >> nth=0')
  await page.click('#push')
  const [hall] = await program.outputs(3)
  await expect.poll(() => hall!.evaluate(() => document.querySelector('video')?.currentTime ?? 0)).toBeGreaterThan(0.2)
})

test('captions of another shape than the hall miss no verse of a long passage', async () => {
  await page.click('#mode-bible')
  await page.fill('#search', '诗 119:1-24')
  await page.click('#push')
  await page.getByText('已上屏 · 下方还有内容 ↓').waitFor()
  const [hall, stream] = await program.outputs(3)
  /** The verses that begin in sight. */
  const readHall = () =>
    hall!.evaluate(() => {
      const { top, bottom } = document.querySelector('.stage-scroll-viewport')!.getBoundingClientRect()
      const numbers = [...document.querySelectorAll('.stage-scroll-viewport .stage-number')]
      const isSeen = (box: DOMRect) => box.top > top - 5 && box.bottom < bottom
      return numbers.filter(number => isSeen(number.getBoundingClientRect())).map(number => Number(number.textContent))
    })
  const readStream = () =>
    stream!.evaluate(() => {
      const place = document.querySelector('.role-current')!
      const { top, bottom } = place.getBoundingClientRect()
      const text = document.createTreeWalker(place, NodeFilter.SHOW_TEXT).nextNode() as Text
      const range = document.createRange()
      return [...text.data.matchAll(/^\d+/gm)].flatMap(({ 0: number, index }) => {
        range.setStart(text, index)
        range.setEnd(text, index + number.length)
        const box = range.getBoundingClientRect()
        return box.top > top - 5 && box.bottom < bottom + 5 ? [Number(number)] : []
      })
    })
  const turn = async (direction: 'up' | 'down', first: number) => {
    await page.click('#preview-scroll-menu-open')
    await page.click(`#preview-scroll-${direction}`)
    await expect.poll(async () => (await readHall())[0]).toBe(first)
    await expect.poll(async () => (await readStream())[0]).toBe(first)
  }
  for (const first of [7, 13, 18]) await turn('down', first)
  expect((await readStream()).at(-1)).toBe(24)

  // It takes its room from the text in the hall alone.
  await page.click('#output-tools-button')
  await page.getByLabel('通知内容').fill('请将手机调至静音')
  await page.getByRole('button', { name: '显示通知' }).click()
  for (const first of [14, 7]) await turn('up', first)

  // Whoever looks it up again wants its beginning, which the screens show only once it is sent.
  await page.fill('#search', '诗 119:1-24')
  await page.press('#search', 'Enter')
  await page.waitForSelector('#preview-frame[data-state="ready"]')
  expect((await readHall())[0]).toBe(7)
  await page.click('#push')
  await expect.poll(async () => (await readHall())[0]).toBe(1)
})

test('what can be pressed answers while the scripture is still being read', async () => {
  const reading = Promise.withResolvers<void>()
  await page.route('**/*.txt', async route => {
    await reading.promise
    await route.continue()
  })
  await page.reload({ waitUntil: 'commit' })
  await page.locator('body:not([data-starting]) #output-tools-button').click()
  await page.locator('#output-tools-title').waitFor()
  reading.resolve()
  await page.locator('#workbench-toggle:enabled').waitFor({ state: 'attached' })
})
