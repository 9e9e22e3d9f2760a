// What the hymn library stores: every write passes here.
import type { ScorePage } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { isStorageConflict, type StorageTransaction, storage } from '../../common/storage.ts'
import { sha256Hex } from '../../common/ui-actions.ts'
import { formats } from '../lyrics.ts'
import { type HymnOverride, type HymnSong, isPersonalBook } from '../records.ts'
import { overrideId } from './songs.ts'

export const scoreTypes: readonly string[] = ['image/png', 'image/jpeg', 'image/webp']

/** Where `hymnScores` keeps the next number of a hymnal. */
export const sequenceKey = (book: string): string => `${book}-next-number`

/** Where `preferences` keeps the list of user hymnals. */
export const userBooksKey = 'hymn-user-books-v1'

let writes = 0

/** Counts the writes of this page: what was read before the latest one is out of date. */
export const countWrites = (): number => writes

export async function writeHymns<T>(transaction: (library: StorageTransaction) => T | Promise<T>): Promise<T> {
  try {
    return await storage.write(transaction)
  } finally {
    // Also a write whose answer got lost may have been stored.
    writes++
  }
}

export interface InspectedScore {
  /** SHA-256 of the file. */
  key: string
  width: number
  height: number
}

/** Checks a picture of a score page and gives the key under which it is stored. */
export async function inspectScore(file: File): Promise<InspectedScore> {
  if (!scoreTypes.includes(file.type)) throw new Error(t('请选择 PNG、JPEG 或 WebP 图片。'))
  const picture = await createImageBitmap(file).catch(() => {
    throw new Error(t('无法读取歌谱图片：{0}', [file.name]))
  })
  const { width, height } = picture
  picture.close()
  return { key: await sha256Hex(await file.arrayBuffer()), width, height }
}

/** Another window has changed the local edit. */
export const isOverrideConflict = (error: unknown): boolean => error instanceof Error && error.name === overrideConflict

const overrideConflict = 'OverrideConflict'

const conflict = (message: string): Error => Object.assign(new Error(message), { name: overrideConflict })

/**
 * Saves the local edit of one format of a song, or removes it, if it is still the one of the expected revision.
 * `assets` are its new pictures; pages without a file are stored already.
 */
export async function writeOverride(
  id: string,
  expectedRevision: string | undefined,
  override: HymnOverride | undefined,
  assets: readonly (readonly [page: ScorePage, file?: File])[] = [],
): Promise<void> {
  const songId = id.slice(0, id.lastIndexOf(':'))
  const book = songId.slice(0, songId.indexOf(':'))
  try {
    await writeHymns(async library => {
      if (isPersonalBook(book) && !(await library.get('hymnSongs', songId))) {
        throw conflict(t('自建诗歌已在另一个窗口删除，请刷新后再试。'))
      }
      const stored = (await library.get('hymnOverrides', id, { files: false })) as HymnOverride | undefined
      if (stored?.revision !== expectedRevision) {
        throw conflict(t('本机修改已在另一个窗口更新，请重新打开编辑后再试。'))
      }
      for (const [page, file] of assets) if (page.image && file) library.put('hymnScores', page.image, file)
      if (override) library.put('hymnOverrides', id, override)
      else if (stored) library.delete('hymnOverrides', id)
    })
  } catch (error) {
    if (isStorageConflict(error)) throw conflict(error.message)
    throw error
  }
}

type HymnContent = Pick<HymnSong, 'title' | 'source' | 'lyrics' | 'scores'>

async function addHymn(
  library: StorageTransaction,
  content: HymnContent,
  file: File | undefined,
  book: string,
): Promise<HymnSong> {
  const next = ((await library.get('hymnScores', sequenceKey(book))) as number | undefined) ?? 1
  const number = String(next)
  const song = { ...content, id: `${book}:${number}`, book, number, revision: crypto.randomUUID() }
  const [image] = [...song.scores.numbered, ...song.scores.staff]
  library.add('hymnSongs', song.id, song)
  library.put('hymnScores', sequenceKey(book), next + 1)
  if (image && file) library.put('hymnScores', image, file)
  return song
}

/** With changes the hymn as it then is; without them it is deleted, and its pictures stay. */
async function changeHymn(
  library: StorageTransaction,
  { id, revision }: HymnSong,
  changes?: Partial<HymnContent>,
): Promise<HymnSong | undefined> {
  const stored = (await library.get('hymnSongs', id)) as HymnSong | undefined
  if (!stored || !isPersonalBook(stored.book) || stored.revision !== revision) {
    throw new Error(t('这首诗歌已在其他窗口修改或删除，请刷新后再试。'))
  }
  if (changes) {
    const changed = { ...stored, ...changes, revision: crypto.randomUUID() }
    library.put('hymnSongs', id, changed)
    return changed
  }
  library.delete('hymnSongs', id)
  for (const format of formats) library.delete('hymnOverrides', overrideId(id, format))
  return undefined
}

/** Adds a personal hymn with the next number of its hymnal, and its picture if it has one. */
export function writeCustomHymn(song: undefined, content: HymnContent, file?: File, book?: string): Promise<HymnSong>
/** Changes a personal hymn, if it is still the one given. */
export function writeCustomHymn(song: HymnSong, changes: Partial<HymnContent>): Promise<HymnSong>
/** Deletes a personal hymn with its local edits, if it is still the one given. */
export function writeCustomHymn(song: HymnSong): Promise<undefined>
export function writeCustomHymn(
  song: HymnSong | undefined,
  changes?: Partial<HymnContent>,
  file?: File,
  book = 'custom',
): Promise<HymnSong | undefined> {
  return writeHymns(library =>
    song ? changeHymn(library, song, changes) : addHymn(library, changes as HymnContent, file, book),
  )
}
