// Two small hymnals in place of the shipped ones: `openConsole({ handle: answerHymns })`.
import type { Page } from 'playwright-core'
import type * as consoleEntry from './console-entry.ts'

/**
 * Stands in for the hymn files that pages fetch, with lyrics, indexes and score sheets all derived
 * from one table so that they agree. answerHymns takes each request and picks the answer by its
 * path, and what it returns undefined for is left to others. leaveSong works from the other side:
 * its callback runs inside the page, where it reaches the console through the global declared
 * here.
 */
declare const part: typeof consoleEntry

interface TestSong {
  title: string
  scoreTitle?: string
  /** One text for each stanza. */
  lyrics: string[]
  pages?: number
}

/** By hymnal and number. */
const hymnals: Record<string, Record<string, TestSong>> = {
  new: {
    1: { title: '清晨颂赞', lyrics: ['晨光照亮山岗\n万物向你歌唱', '风雨中你是磐石\n长夜里你仍同在'] },
    2: { title: '活水涌流', lyrics: ['活水的江河\n从殿中流出'] },
    3: { title: '平安如江河', scoreTitle: 'Peace like a river', lyrics: ['平安如江河\n流过我心田'] },
    4: { title: '谷中百合', lyrics: [] },
    5: { title: '同心合意', lyrics: ['你我同来\n合意祷告', '【副歌】\n哈利路亚\n赞美不停'] },
    10: { title: '旷野之路', lyrics: ['旷野有道路\n沙漠有江河'] },
    12: { title: '奉献所有', lyrics: ['一切所有\n都献给你', '词：佚名\n我的光阴\n我的双手'], pages: 2 },
    120: { title: '赞美不停', lyrics: ['从日出之地\n到日落之处'] },
    短歌3: { title: '阿们', lyrics: ['阿们 阿们'] },
  },
  yage: {
    7: { title: '牧者的声音', lyrics: ['牧者呼唤我\n我认得声音'] },
    12: { title: '更深经历', lyrics: ['更深经历你\nDeeper and deeper\n更像你样式\nMore like you'] },
    700: { title: '差遣我', lyrics: ['我在这里\n请差遣我'] },
  },
}

/**
 * Keys join hymnal and number, as in "new:12", since both hymnals have a 12. A song without lyrics
 * still gets an entry, with no sections, and counts as reviewed like the others.
 */
function lyricsFile(): object {
  const songs = Object.entries(hymnals).flatMap(([book, songs]) =>
    Object.entries(songs).map(([number, { lyrics }]) => {
      const sections = lyrics.map((text, index) => ({ label: `第 ${index + 1} 节`, lines: text.split('\n') }))
      return [`${book}:${number}`, sections] as const
    }),
  )
  return { version: 1, songs: Object.fromEntries(songs), reviewed: songs.map(([id]) => id) }
}

function hymnalIndex(book: string): object {
  // Song 12 of the first hymnal has two pages and so lists 12-1.png and 12-2.png; a song without a
  // page count gets one.
  const entries = Object.entries(hymnals[book] ?? {}).map(([number, { title, scoreTitle, pages = 1 }]) => {
    return { number, title, scoreTitle, pages: Array.from({ length: pages }, (_, page) => `${number}-${page + 1}.png`) }
  })
  return { entries }
}

/** A sheet with its file name on it and staves below. */
function scorePage(name: string): Response {
  const staves = Array.from({ length: 40 }, (_, line) => 260 + Math.floor(line / 5) * 150 + (line % 5) * 14)
  const lines = staves.map(y => `<path d="M80 ${y}h1040" stroke="#000"/>`).join('')
  const sheet = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="1500">
    <rect width="1200" height="1500" fill="#fff"/><text x="80" y="150" font-size="60">${name}</text>${lines}</svg>`
  return new Response(sheet, { headers: { 'content-type': 'image/svg+xml' } })
}

/** Answers what pages ask of the hymnals, and nothing else. */
export function answerHymns(request: Request): Response | undefined {
  const path = decodeURIComponent(new URL(request.url).pathname)
  if (path === '/data/hymn-lyrics.json') return Response.json(lyricsFile())
  if (!path.startsWith('/local-hymns/')) return undefined
  // "/local-hymns/new.json" gives a book alone and so its index, "/local-hymns/new/12-2.png" a
  // book and a page. A path that fits neither leaves the book empty, which ends in the 404 below.
  const [, book = '', page] = /^\/local-hymns\/(\w+)(?:\.json|\/(.+))$/.exec(path) ?? []
  if (!hymnals[book]) return new Response(null, { status: 404 })
  return page ? scorePage(page) : Response.json(hymnalIndex(book))
}

/** Back to the first hymnal, with no dialog open, nothing searched for and no song chosen. */
export async function leaveSong(page: Page): Promise<void> {
  await page.evaluate(async () => {
    for (const dialog of document.querySelectorAll<HTMLDialogElement>('dialog[open]')) dialog.close()
    document.querySelector<HTMLElement>('#search-clear')!.click()
    await part.consoleState.hymnWorkspace!.restore({ bookId: 'new' })
  })
}
