/*
 * Runs `findContent` inside a real console page and checks how it cuts scripture and song words
 * into slide pages. Scripture comes from served texts and needs the panel initialized first; songs
 * come from a replaced `slideMatches`. Both tests share one opened page, and what they compare is
 * plain data returned from the browser.
 */
import { beforeAll, expect, test } from 'vitest'
import type { PartPage } from '../../testing/browser.ts'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'
import { serveTexts } from '../../testing/texts.ts'

declare const part: typeof consoleEntry

let opened: PartPage

beforeAll(async () => {
  opened = await openConsole({ handle: serveTexts() })
  await opened.page.evaluate(() => part.initializeScripture())
})

/** The titles of its pages, each with what their lines begin with. */
const passage = (query: string) =>
  opened.page.evaluate(async query => {
    const [match] = await part.findContent('scripture', query)
    const pages = match!.pages as { title: string; body: string }[]
    // A line is the verse label, two spaces and the text, so the first part of the split is the
    // label alone.
    return pages.map(({ title, body }) => [title, ...body.split('\n').map(line => line.split('  ')[0])])
  }, query)

test('a passage is one page, whose verses name their chapter where there are two', async () => {
  expect(await passage('约 3:16-18')).toEqual([['约翰福音 3:16–18', '16', '17', '18']])
  expect(await passage('约 3:35-4:2')).toEqual([['约翰福音 3:35–4:2', '3:35', '3:36', '4:1', '4:2']])
  await expect(passage('约 99:1')).rejects.toThrow('找不到这个经文范围，请检查章号和节号。')
})

test('words of a song fill pages of six lines, each of one section and with the whole translation', async () => {
  const pages = await opened.page.evaluate(async () => {
    const lines = (count: number) => ({ lines: Array.from({ length: count }, (_, line) => String(line)) })
    const chorus = { lines: ['【副歌】', '光', 'Light', '爱', 'Love', '平安', 'Peace', '盼望', 'Hope'] }
    const song = { title: '晨光颂', book: '旧诗', format: 'lyrics', sections: [lines(13), lines(0), lines(2), chorus] }
    // Replaces only the lookup of songs; the cutting into pages is the real one.
    const hymnWorkspace = { ...part.consoleState.hymnWorkspace, slideMatches: async () => [song] }
    Object.assign(part.consoleState, { hymnWorkspace })
    const [match] = await part.findContent('lyrics', { songId: 's' })
    const found = await (match!.pages as () => Promise<{ body: string }[]>)()
    return [match!.title, ...found.map(({ body }) => body.split('\n').length), found.at(-1)!.body]
  })
  // Thirteen lines give pages of 6, 6 and 1, the empty section gives none, and two lines give 2.
  // The chorus loses its marker line, and its other eight give 6 and 2, so no line is parted from
  // its translation.
  expect(pages).toEqual(['晨光颂 · 旧诗', 6, 6, 1, 2, 6, 2, '盼望\nHope'])
})
