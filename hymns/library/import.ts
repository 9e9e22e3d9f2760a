// Brings many hymns in at once, from the Excel template or a JSON file and the pictures that it names. All of it is
// checked before anything is written, and it is written in one piece.
import type { LyricSection } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { localState } from '../../common/storage.ts'
import { fieldsOf } from '../../common/unchecked.ts'
import { formats, hymnFormatLabel } from '../lyrics.ts'
import type { HymnScores, HymnSong, Song, UserHymnal } from '../records.ts'
import { sameSong } from '../same-song.ts'
import { creditsKey } from '../section-notes.ts'
import { sectionLabel } from './content-words.ts'
import { hymnBooks, localScoreBooks } from './hymnals.ts'
import { lyricsFor, normalize, type Overrides, overrideId, requiredText } from './songs.ts'
import type { HymnState } from './state.ts'
import { inspectScore, scoreTypes, sequenceKey, writeHymns } from './store.ts'
import { readHymnWorkbook } from './workbook.ts'

async function readManifest(files: File[], targetBook?: UserHymnal): Promise<unknown[]> {
  const otherTable = files.find(({ name }) => /\.(?:csv|xls)$/i.test(name))
  if (otherTable) throw new Error(t('请用 Excel 或 WPS 打开「{0}」，另存为 .xlsx 文件后再导入。', [otherTable.name]))
  const [file, another] = files.filter(({ name }) => /\.(?:xlsx|json)$/i.test(name))
  if (!file || another) throw new Error(t('请选择一个 Excel（.xlsx）文件，如有歌谱，请同时选中图片。'))
  const manifest: unknown = /\.xlsx$/i.test(file.name)
    ? await readHymnWorkbook(file, targetBook?.id)
    : JSON.parse(await file.text())
  const { version, songs } = fieldsOf(manifest)
  if (version !== 1 || !Array.isArray(songs) || songs.length === 0) {
    throw new Error(t('导入文件需要 version 为 1，且至少有一首诗歌。'))
  }
  return songs
}

/** The picked pictures by name, and those that songs use by the key under which they are stored. */
function createPictures(files: File[]) {
  const named = new Map<string, File>()
  for (const file of files) {
    if (/\.(?:xlsx|json)$/i.test(file.name)) continue
    // macOS gives Korean and accented names in parts, a table has them whole.
    const name = file.name.normalize()
    if (named.has(name)) throw new Error(t('有同名歌谱图片：{0}', [name]))
    named.set(name, file)
  }
  const keys = new Map<string, string>()
  const used = new Map<string, File>()
  return {
    used,
    async keyOf(name: unknown): Promise<string> {
      const file = named.get(String(name).normalize())
      if (!file || !scoreTypes.includes(file.type)) throw new Error(t('找不到可用的歌谱图片：{0}', [String(name)]))
      const key = keys.get(file.name) ?? (await inspectScore(file)).key
      keys.set(file.name, key)
      used.set(key, file)
      return key
    },
  }
}

function readNumber(value: unknown, book: string, targetBook?: UserHymnal): string {
  const number = normalize(typeof value === 'number' ? String(value) : typeof value === 'string' ? value : '')
    .replace(/^第/, '')
    .replace(/首$/, '')
    .replace(/^(短歌)?0+(?=\d)/, '$1')
  if (/^[1-9]\d{0,3}$/.test(number) || (book === 'new' && /^短歌[1-9]\d{0,3}$/.test(number))) return number
  throw new Error(t(targetBook ? '请填写 1 至 9999 的首号。' : '首号有误，请填写正整数；新编附录可填写「短歌1」。'))
}

function readLyrics(value: unknown): LyricSection[] {
  if (!Array.isArray(value) || value.length === 0) throw new Error(t('缺少歌词。'))
  return value.map((section: unknown, index) => {
    const { label, lines } = fieldsOf(section)
    if (!Array.isArray(lines) || lines.length === 0) throw new Error(t('有空的歌词段落。'))
    return {
      label: (typeof label === 'string' && label.trim()) || sectionLabel(index + 1),
      lines: lines.map(line => requiredText(line, '歌词行')),
    }
  })
}

type Pictures = ReturnType<typeof createPictures>

/** One after another, so that hundreds of scans are never open at once. */
async function readScores(value: unknown, pictures: Pictures): Promise<HymnScores> {
  const given = fieldsOf(value)
  const scores: HymnScores = { numbered: [], staff: [] }
  for (const format of ['numbered', 'staff'] as const) {
    const names = given[format] ?? []
    if (!Array.isArray(names)) throw new Error(t('的{0}需要按页填写文件名。', [hymnFormatLabel(format) ?? '']))
    for (const name of names) scores[format].push(await pictures.keyOf(name))
  }
  return scores
}

async function readSong(
  fields: Record<string, unknown>,
  pictures: Pictures,
  targetBook: UserHymnal | undefined,
  ids: Set<string>,
): Promise<HymnSong> {
  const book = targetBook?.id ?? localScoreBooks.find(id => id === fields.book)
  if (!book) throw new Error(t('诗集编号有误，请参照模板。'))
  const number = readNumber(fields.number, book, targetBook)
  const id = `${book}:${number}`
  if (ids.has(id)) {
    throw new Error(t('导入文件中有重复首号：{0} {1}', [targetBook?.title ?? hymnBooks[book]!, number]))
  }
  ids.add(id)
  const hasSource = typeof fields.source === 'string' && fields.source.trim() !== ''
  return {
    id,
    revision: crypto.randomUUID(),
    book,
    number,
    title: requiredText(fields.title, '歌名'),
    source: targetBook && !hasSource ? t('本机导入') : requiredText(fields.source, '来源及印次'),
    lyrics: readLyrics(fields.lyrics),
    scores: await readScores(fields.scores, pictures),
  }
}

async function readSongs(entries: unknown[], pictures: Pictures, targetBook?: UserHymnal): Promise<HymnSong[]> {
  const songs: HymnSong[] = []
  const ids = new Set<string>()
  for (const entry of entries) {
    const fields = fieldsOf(entry)
    try {
      songs.push(await readSong(fields, pictures, targetBook, ids))
    } catch (error) {
      // Among hundreds of songs the operator has to find the one that is meant.
      const title = typeof fields.title === 'string' ? fields.title.trim() : ''
      throw new Error(`${title} ${(error as Error).message}`.trim())
    }
  }
  return songs
}

/** Whether it is the same song, by either of the former one's names and by its own words or those of the operator. */
function isSuccessor({ id: songId, revision, title, lyrics }: HymnSong, former: Song, overrides: Overrides): boolean {
  const song = { songId, songRevision: revision, title, sections: lyrics }
  const copies = [former.lyrics, lyricsFor(former, overrides)].flatMap(sections =>
    [former.title, former.scoreTitle].map(title => ({ songId, songRevision: former.revision, title, sections })),
  )
  return copies.some(copy => sameSong(song, copy))
}

/**
 * Writes all songs and gives their number. With a user hymnal they are added to it, else they replace earlier ones. What
 * the operator has changed on the song of `catalog` stays with its number, unless that becomes another song.
 */
export async function importHymns(
  files: File[],
  targetBook?: UserHymnal,
  catalog: Pick<HymnState, 'songs' | 'overrides'> = { songs: [], overrides: new Map() },
): Promise<number> {
  const entries = await readManifest(files, targetBook)
  const pictures = createPictures(files)
  const songs = await readSongs(entries, pictures, targetBook)
  const known = new Map(catalog.songs.map(song => [song.id, song]))
  const replaced = songs.flatMap(song => {
    const former = known.get(song.id)
    return former && !isSuccessor(song, former, catalog.overrides) ? song.id : []
  })
  await writeHymns(async library => {
    if (targetBook) {
      const stored = (await library.all('hymnSongs', { files: false })) as HymnSong[]
      const ids = new Set(stored.map(song => song.id))
      const taken = songs.find(song => ids.has(song.id))
      if (taken) throw new Error(t('此诗集已使用第 {0} 首，请在 Excel 中调整首号。', [taken.number]))
      const next = ((await library.get('hymnScores', sequenceKey(targetBook.id))) as number | undefined) ?? 1
      const largest = Math.max(...songs.map(song => Number(song.number)))
      library.put('hymnScores', sequenceKey(targetBook.id), Math.max(next, largest + 1))
    }
    for (const [key, file] of pictures.used) library.put('hymnScores', key, file)
    for (const song of songs) library[targetBook ? 'add' : 'put']('hymnSongs', song.id, song)
    for (const id of replaced) for (const format of formats) library.delete('hymnOverrides', overrideId(id, format))
  })
  for (const id of replaced) if (localState.getItem(creditsKey(id)) !== null) localState.removeItem(creditsKey(id))
  return songs.length
}
