// What the slide editor makes pages from: passages of the installed edition, and words and scores of the hymnals.

import type { ScorePage } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { createCanvas, saveCanvas } from '../../common/ui-actions.ts'
import type {
  BookContent,
  Content,
  ContentKind,
  ContentMatch,
  ContentPage,
  PassageMatch,
} from '../../editor/surroundings.ts'
import type { SongMatch, SongMaterial } from '../../hymns/library.ts'
import { lyricPages, lyricSections } from '../../hymns/lyrics.ts'
import { initializeScripture, panelState } from '../../scripture/console.ts'
import { findScriptureRanges } from '../../scripture/range-search.ts'
import { bookName, books, parseReference, reference, verseLabel } from '../../scripture/scripture.ts'
import { loadScore } from '../../stage/stage.ts'
import { consoleState } from '../state.ts'

/**
 * Reads `panelState.verses` as it stands and doesn't load the edition, so scripture must have been
 * initialized before. It gives one match with one page, however long the passage is.
 */
function findPassage(query: string): ContentMatch[] {
  const found = parseReference(query)
  // The parser's own message comes first, as it knows what is wrong; the general hint is for input
  // it could say nothing about.
  if (!found?.start) throw new Error(found?.error ?? t('请输入经文位置，例如 约 3:16。'))
  const { start, end } = found
  const crossesChapters = start.chapter !== end.chapter
  // `slice` leaves out its end, hence the one more: verses 16 to 18 give three lines. A passage
  // within one chapter shows bare verse labels, while 3:35 to 4:2 gives 3:35, 3:36, 4:1 and 4:2,
  // since verse numbers alone would be ambiguous.
  const lines = panelState.verses
    .slice(start.index, end.index + 1)
    .map(verse => `${crossesChapters ? `${verse.chapter}:` : ''}${verseLabel(verse)}  ${verse.text}`)
  const title = reference(start, end)
  const page: ContentPage = {
    title,
    body: lines.join('\n'),
    layout: 'quote',
    scriptureReference: title,
    bodyStyle: { align: 'left', lineHeight: 1.5 },
  }
  return [{ title, pages: [page] }]
}

/** Cut as the screens cut a song that has no look of its own. */
function wordPages({ title, sections }: SongMatch): ContentPage[] {
  return lyricPages({ sections }).map(({ lines }) => ({ title, body: lines.join('\n'), layout: 'quote' }))
}

/**
 * `index` counts sections from 0, and for a score each section is one page. The canvas has the
 * picture's natural size, so nothing is scaled here.
 */
async function drawScore(song: SongMatch, index: number): Promise<HTMLCanvasElement> {
  const picture = await loadScore(song.sections[index] as ScorePage, song.title, index)
  // When the score can't be loaded, an element other than an image comes back, and its text
  // becomes the error's message.
  if (!(picture instanceof HTMLImageElement)) throw new Error(picture.textContent ?? '')
  // Waits until the picture is decoded, so that its natural size is known and there is something
  // to draw.
  await picture.decode()
  const { canvas, context } = createCanvas(picture.naturalWidth, picture.naturalHeight)
  context.drawImage(picture, 0, 0)
  return canvas
}

/** One page that can't be read fails them all: a song with a gap is worse than none. */
async function scorePages(song: SongMatch): Promise<ContentPage[]> {
  const pages: ContentPage[] = []
  // One page after another, which keeps the song's order and the first failure ends the loop.
  for (const index of song.sections.keys()) {
    const canvas = await drawScore(song, index)
    const image = await saveCanvas(canvas, t('无法读取歌谱图片。'), 'image/png')
    pages.push({ title: '', body: '', image, layout: 'center', theme: 'light' })
  }
  return pages
}

/**
 * The matches hold functions, so a search draws no score: pages are made when a song is chosen,
 * and a preview when it is asked for.
 */
async function findSongs(material: SongMaterial, query: { songId: string }): Promise<ContentMatch[]> {
  const songs = await consoleState.hymnWorkspace.slideMatches(query, material)
  return songs.map(song => ({
    title: `${song.title} · ${song.book}`,
    pages: async () => (material === 'lyrics' ? wordPages(song) : scorePages(song)),
    async preview() {
      if (material === 'lyrics') {
        // The preview shows whole sections, not slide pages. Empty ones are dropped, or they would
        // leave extra blank lines.
        const texts = lyricSections(song).map(({ lines }) => lines.join('\n'))
        return { text: texts.filter(Boolean).join('\n\n') }
      }
      // Only the first page is drawn; the caption tells how many there are.
      const canvas = await drawScore(song, 0)
      canvas.role = 'img'
      canvas.ariaLabel = `${song.title} · ${t('第 1 页歌谱')}`
      return { canvas, caption: t('第 1 页谱面 · 共 {0} 页', [song.sections.length]) }
    },
  }))
}

/**
 * The query's type decides, not `kind`: a string is a passage, an object a song. Being async, it
 * turns the errors thrown by `findPassage` into rejections.
 */
export async function findContent<K extends ContentKind>(kind: K, query: Content[K]['query']): Promise<ContentMatch[]> {
  return typeof query === 'string' ? findPassage(query) : findSongs(kind as SongMaterial, query)
}

async function scriptureLibrary(): Promise<{ books: BookContent[] }> {
  await initializeScripture()
  const { bibleEdition, verses } = panelState
  // Without this the library would look merely empty, though the edition's text is not installed.
  if (bibleEdition?.id === 'niv' && !verses.length) throw new Error(t('当前版本未安装英文经文。'))
  return {
    books: books
      .filter(({ chapters }) => chapters.size > 0)
      .map(book => ({
        id: book.id,
        title: bookName(book),
        bibleVersion: bibleEdition?.id ?? '',
        testament: book.testament,
        chapters: [...book.chapters].map(([number, verses]) => ({
          number,
          verses: verses.map(verse => ({ number: verse.number, label: verseLabel(verse), text: verse.text })),
        })),
      })),
  }
}

export async function contentLibrary<K extends ContentKind>(kind: K): Promise<Content[K]['library']> {
  if (kind === 'scripture') return (await scriptureLibrary()) as Content[K]['library']
  const catalog = await consoleState.hymnWorkspace.slideCatalog(kind as SongMaterial)
  // A catalog that is null or undefined becomes an empty library, so the editor needn't tell the
  // two apart.
  return (catalog ?? { songs: [], books: [] }) as Content[K]['library']
}

export async function searchScripture(query: string): Promise<PassageMatch[]> {
  // Must come before `verses` is read, which is filled by the loading.
  await initializeScripture()
  const { verses } = panelState
  // `from` and `to` are positions in this same list, and both ends belong to the passage.
  return findScriptureRanges(query, verses).map(({ from, to }) => {
    const start = verses[from]!
    const end = verses[to]!
    return { start, end, title: reference(start, end) }
  })
}
