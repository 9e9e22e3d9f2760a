/*
 * Runs localScoreSongs in a browser page and checks the songs or the error that come back. The
 * handler given to the page looks up the path of a request in `answers` and notes it in `asked`;
 * both are reset before each test and can still be changed once the page is open. The module keeps
 * its promise of the words for as long as its page lives, so each test opens a page of its own.
 * The last three tests also replace the time limits, so that no real wait is needed.
 */
import { beforeEach, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import type * as scores from './scores.ts'

declare const part: typeof scores

/**
 * Song 158 stands in every list, song 2 has an entry without sections, and 999 is absent from the
 * index, so it must not become a song.
 */
const lyricsFile = {
  version: 1,
  songs: {
    'canaan:158': [{ label: '第 1 节', lines: ['恩典奇妙'] }],
    'canaan:2': [],
    'canaan:999': [{ label: '第 1 节', lines: ['没有这首'] }],
  },
  lowCoverage: ['canaan:158'],
  reviewed: ['canaan:158'],
  onlineReviewed: { 'canaan:158': 'a hymnal' },
}
/**
 * The second entry has no revision, so its song gets the one made from the book,
 * `canaan-local-score-1`.
 */
const index = {
  entries: [
    { number: '158', title: '奇异恩典', scoreTitle: 'Amazing grace', pages: ['158-1.png', '158-2.png'], revision: 'r' },
    { number: '2', title: '圣哉', pages: ['002-1.webp'] },
  ],
}

/** What the page gets for each path; nothing: it waits for ever. */
let answers: Record<string, Response | undefined>
let asked: string[]

beforeEach(() => {
  asked = []
  answers = { '/data/hymn-lyrics.json': Response.json(lyricsFile), '/local-hymns/canaan.json': Response.json(index) }
})

function openScores(init?: string): Promise<PartPage> {
  return openPart('hymns/scores.ts', {
    init,
    handle(request) {
      const { pathname } = new URL(request.url)
      asked.push(pathname)
      // A response is cloned because its body can be read just once. A path set to undefined gets
      // a promise that stays pending, which is why `in` has to tell it from a path that was not
      // set.
      return pathname in answers ? (answers[pathname]?.clone() ?? new Promise(() => {})) : undefined
    },
  })
}

/**
 * The function runs in the page and can't see variables of the test, so the book is handed over as
 * an argument.
 */
const read = ({ page }: PartPage, book = 'canaan') => page.evaluate(book => part.localScoreSongs(book), book)

test('a hymnal becomes songs with their words, pages and stamps', async () => {
  const opened = await openScores()
  expect(await read(opened)).toMatchObject([
    {
      id: 'canaan:158',
      revision: 'r',
      scoreTitle: 'Amazing grace',
      lyrics: lyricsFile.songs['canaan:158'],
      scores: { numbered: [], staff: [] },
      sourcePages: [
        { localScore: '158-1.png', scoreBook: 'canaan' },
        { localScore: '158-2.png', scoreBook: 'canaan' },
      ],
      lyricsFromScore: true,
      lyricsReviewed: true,
      lyricsOnlineSource: 'a hymnal',
      lyricsMayBeIncomplete: true,
    },
    {
      id: 'canaan:2',
      revision: 'canaan-local-score-1',
      lyrics: [],
      sourcePages: [{ localScore: '002-1.webp', scoreBook: 'canaan' }],
      lyricsFromScore: false,
      lyricsReviewed: false,
      lyricsMayBeIncomplete: false,
    },
  ])
  // A second read fetches the index again but takes the words from the promise that the module has
  // kept.
  await read(opened)
  expect(asked.filter(path => path.startsWith('/data/'))).toHaveLength(1)
})

test('a missing index is an empty hymnal, any other answer a failure', async () => {
  const opened = await openScores()
  answers['/local-hymns/yage.json'] = new Response(null, { status: 404 })
  answers['/local-hymns/new.json'] = new Response(null, { status: 500 })
  // With status 200 this passes the check of the status and fails while the body is parsed.
  answers['/local-hymns/choruses.json'] = new Response('no JSON')
  expect(await read(opened, 'yage')).toEqual([])
  await expect(read(opened, 'new')).rejects.toThrow('500')
  await expect(read(opened, 'choruses')).rejects.toThrow('JSON')
})

test('unreadable words leave the songs without any, and the next hymnal asks again', async () => {
  const opened = await openScores()
  answers['/data/hymn-lyrics.json'] = new Response(null, { status: 502 })
  // `{}` matches whatever song stands second; the array still has to have two.
  expect(await read(opened)).toMatchObject([{ lyrics: [], lyricsReviewed: false }, {}])
  answers['/data/hymn-lyrics.json'] = Response.json(lyricsFile)
  expect(await read(opened)).toMatchObject([{ lyrics: [{}], lyricsReviewed: true }, {}])
})

/** Limits that the test lets run out, and a moment to do so: once the index has been read. */
const controls = `
  const limits = []
  AbortSignal.timeout = () => {
    const limit = new AbortController()
    limits.push(limit)
    return limit.signal
  }
  window.runOut = () => limits.forEach(limit => limit.abort(new Error('too late')))
  const { json } = Response.prototype
  Response.prototype.json = async function () {
    const body = await json.call(this)
    if (this.url.endsWith('canaan.json')) setTimeout(() => window.indexRead())
    return body
  }`

interface Controls {
  runOut(): void
  indexRead(): void
}

test('words that never come cost a hymnal nothing but the wait for them', async () => {
  const { page } = await openScores(controls)
  answers['/data/hymn-lyrics.json'] = undefined
  const songs = await page.evaluate(() => {
    const controls = window as unknown as Controls
    // The limits run out just after the index was parsed, so the abort reaches nothing but the
    // request for the words, which then counts as a failed read.
    controls.indexRead = controls.runOut
    return part.localScoreSongs('canaan')
  })
  expect(songs).toMatchObject([{ lyrics: [] }, { lyrics: [] }])
})

test('an index that never comes fails its hymnal', async () => {
  const { page } = await openScores(controls)
  answers['/local-hymns/canaan.json'] = undefined
  const failure = await page.evaluate(() => {
    // Both requests start before the first await inside localScoreSongs, so both limits exist when
    // runOut is called on the next line.
    const songs = part.localScoreSongs('canaan')
    ;(window as unknown as Controls).runOut()
    return songs.then(String, String)
  })
  expect(failure).toBe('Error: too late')
})

test('a call that is given up fails although its index has come', async () => {
  const { page } = await openScores(controls)
  answers['/data/hymn-lyrics.json'] = undefined
  const failure = await page.evaluate(() => {
    const caller = new AbortController()
    const controls = window as unknown as Controls
    controls.indexRead = () => {
      // The caller's signal stands in for the index limit, and the index is already read when it
      // aborts. Ending the wait for the words leads on to throwIfAborted; without that check the
      // call would return songs without words.
      caller.abort(new Error('given up'))
      controls.runOut()
    }
    return part.localScoreSongs('canaan', { signal: caller.signal }).then(String, String)
  })
  expect(failure).toBe('Error: given up')
})
