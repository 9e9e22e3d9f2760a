// Makes the hymnals that ship with the program, `node pictures/hymns.ts`: engraves the score pages and writes
// the indexes and the words. They are kept in the project, so no build needs this.
import { createHash } from 'node:crypto'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { closeBrowser, openPart } from '../testing/browser.ts'
import { creditsOf } from './hymns/hymn.ts'
import { type Hymnal, hymnals } from './hymns/hymnals.ts'
import { screenLyrics } from './hymns/lyrics.ts'

/**
 * Runs from top to bottom as a script: it opens one browser page, clears the score folder, then
 * goes through the hymnals song by song. For each song the page lays out the score, its pages are
 * photographed into files, and an index entry and the words for the screen are collected. Each
 * hymnal gets its index after its last song, and the words of all hymnals are written together at
 * the end. Songs are drawn strictly one after another, because they share the one browser page.
 */
const root = resolve(import.meta.dirname, '..')
const scores = join(root, 'data/hymn-scores')
/**
 * Used both in the styles and for the browser page; the two have to agree for a score page to fill
 * the picture exactly.
 */
const pageWidth = 1600
const webpQuality = 80

const css = `
  * { margin: 0; }
  body { width: ${pageWidth}px; background: white; font: 22px/32px 'Liberation Sans', 'Noto Sans CJK SC'; }
  .engraver-styles { height: 0; overflow: hidden; }
  .page { padding: 20px 0 24px; }
  header { display: grid; grid-template-columns: 1fr auto 1fr; align-items: end; gap: 0 32px; padding: 0 64px; }
  h1 { font: 700 48px/56px 'Noto Serif CJK SC'; }
  .number { font: 700 40px/48px 'Noto Serif CJK SC'; }
  .first-line { text-align: right; }
  .key { font: 26px/32px 'DejaVu Sans'; }
  .credits { grid-column: 1 / -1; margin-top: -40px; text-align: right; }
  .system + .system { margin-top: 12px; }
  svg { display: block; }
  svg .fj { font: 700 16px 'Liberation Sans'; text-anchor: middle; transform: translateX(4px); }
  .english { columns: 2; column-gap: 64px; padding: 24px 64px 0; font-size: 26px; line-height: 38px; white-space: pre-line; }
  .english p { break-inside: avoid; padding-bottom: 20px; }
`

const { page, close } = await openPart('pictures/hymns/page.ts', { css, width: pageWidth })
// Added one at a time and awaited, since the second script extends the first; both have to be
// there before the first song is laid out.
for (const script of ['abc2svg-1.js', 'jianpu-1.js']) {
  await page.addScriptTag({ path: join(root, 'node_modules/abc2svg', script) })
}
// Playwright's own screenshots know no WebP.
const browser = await page.context().newCDPSession(page)

/** Writes the pages of one song and gives their file names. */
async function drawSong(book: string, { songs, digits = 1, isBilingual = false, corrected }: Hymnal, number: string) {
  const hymn = songs[Number(number)]!
  // The function given here runs in the browser and cannot see variables of this script, so the
  // song is handed over as an argument. What comes back are plain numbers, one rectangle for each
  // page, in the order of the pages.
  const areas = await page.evaluate(
    song => {
      ;(Reflect.get(window, 'part') as typeof import('./hymns/page.ts')).layOut(song)
      return [...document.querySelectorAll('.page')].map(page => {
        const { x, y, width, height } = page.getBoundingClientRect()
        return { x, y, width, height, scale: 1 }
      })
    },
    { number, hymn, isBilingual },
  )
  // Corrected songs are saved as PNG, which loses nothing; that is also why quality is passed for
  // WebP only.
  const format = corrected?.numbers.includes(Number(number)) ? 'png' : 'webp'
  const files: string[] = []
  for (const [index, clip] of areas.entries()) {
    const picture = { format, clip, captureBeyondViewport: true } as const
    const { data } = await browser.send(
      'Page.captureScreenshot',
      format === 'webp' ? { ...picture, quality: webpQuality } : picture,
    )
    // Only the file name is padded, while the index keeps the number as it is: song 7 with three
    // digits gives 007-1.webp for its first page.
    const file = `${number.padStart(digits, '0')}-${index + 1}.${format}`
    writeFileSync(join(scores, book, file), data, 'base64')
    files.push(file)
  }
  return files
}

/** Equal for equal material, so that saved songs notice when it changes. */
function revisionOf({ songs, corrected, revisionPrefix }: Hymnal, number: string): string | undefined {
  // The fixed revision of corrected songs comes first, even where the hymnal has a prefix. Without
  // a prefix the result is undefined, and the entry is then written without a revision.
  if (corrected?.numbers.includes(Number(number))) return corrected.revision
  if (!revisionPrefix) return undefined
  // The digest covers the song's data as JSON, so a changed word or note gives a new revision, and
  // so does a changed order of the fields. Changes to the styles or the engraving do not show in
  // it.
  const digest = createHash('sha256').update(JSON.stringify(songs[Number(number)]))
  return `${revisionPrefix}${digest.digest('hex').slice(0, 16)}`
}

const writeJson = (path: string, value: unknown): void => writeFileSync(path, `${JSON.stringify(value, null, 1)}\n`)

const lyrics: Record<string, unknown> = {}
// Clears everything below the folder, so pages of songs that were removed do not stay behind. It
// comes after the browser has opened: if that fails, the old scores are still there.
rmSync(scores, { recursive: true, force: true })
for (const [book, hymnal] of Object.entries(hymnals)) {
  mkdirSync(join(scores, book), { recursive: true })
  const entries = []
  // Keys that are whole numbers come out in ascending order, whatever their order in the source,
  // so the index is sorted by number.
  for (const [number, hymn] of Object.entries(hymnal.songs)) {
    const pages = await drawSong(book, hymnal, number)
    const revision = revisionOf(hymnal, number)
    const { title, firstLine: scoreTitle, music: source } = hymn
    entries.push({ number, title, scoreTitle, pages, source, credits: creditsOf(hymn), revision })
    // The book is part of the key because the same number occurs in more than one hymnal's range
    // and all words share one object.
    lyrics[`${book}:${number}`] = screenLyrics(hymn, hymnal.isBilingual)
  }
  writeJson(join(scores, book, 'index.json'), {
    source: 'pictures/hymns.ts',
    expected: entries.length,
    entries,
    missing: [],
  })
  console.log(`${book}: ${entries.length} songs, ${entries.flatMap(entry => entry.pages).length} pages`)
}
writeJson(join(root, 'data/hymn-lyrics.json'), {
  version: 1,
  songs: lyrics,
  lowCoverage: [],
  reviewed: Object.keys(lyrics),
  onlineReviewed: {},
})
await close()
await closeBrowser()
