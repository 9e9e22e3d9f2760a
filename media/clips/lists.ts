// The two lists of the library, one of sounds and one of films, and which files they take.
import { freeName } from '../../common/free-name.ts'
import { interfaceErrorMessage, joinTexts, t } from '../../common/i18n.ts'
import {
  type AssetReference,
  isAssetReference,
  isTooLarge,
  type StorageTransaction,
  storage,
} from '../../common/storage.ts'
import type { MediaItem, MediaList, MediaType } from '../records.ts'

interface MediaKind {
  mimeType: string
  extensions: readonly string[]
}

const kinds: Record<MediaType, MediaKind> = {
  audio: { mimeType: 'audio/', extensions: ['.mp3', '.wav', '.m4a', '.ogg', '.flac'] },
  video: { mimeType: 'video/', extensions: ['.mp4', '.webm', '.mov', '.m4v'] },
}

/** For a file chooser. */
export const acceptedFiles = (type: MediaType): string => [`${type}/*`, ...kinds[type].extensions].join(',')

const hasMimeType = (type: MediaType, file: File) => file.type.startsWith(kinds[type].mimeType)

function hasExtension(type: MediaType, { name }: File): boolean {
  return kinds[type].extensions.some(extension => name.toLowerCase().endsWith(extension))
}

/** The MIME type decides; the name counts only where there is none. */
export const isAccepted = (type: MediaType, file: File): boolean =>
  file.size > 0 && (file.type ? hasMimeType : hasExtension)(type, file)

/** For whoever takes both. One of them is enough: many systems name no type, or one that says nothing. */
export const mediaTypeOf = (file: File): MediaType | undefined =>
  (['audio', 'video'] as const).find(type => file.size > 0 && (hasMimeType(type, file) || hasExtension(type, file)))

/** A file on its way into a list. */
export interface NewMedia extends Pick<MediaItem, 'title' | 'originalName' | 'duration'> {
  /** Who plays the file under an id of its own finds it there, whatever the list calls it. */
  id?: string
  /** None when it is stored under the id already. */
  file?: Blob | AssetReference
}

/** Whoever has a file that the library can't take learns what to do with it. */
export async function clipHash(file: Blob): Promise<string> {
  try {
    return await storage.assetHash(file)
  } catch (error) {
    if (!isTooLarge(error)) throw error
    const reason = joinTexts(interfaceErrorMessage(error), t('每个文件最多 110 MB，请先压缩或剪短。'))
    throw new Error(reason, { cause: 413 })
  }
}

async function storedHash(access: StorageTransaction, id: string): Promise<string | undefined> {
  const stored = await access.get('mediaFiles', id, { files: false })
  return isAssetReference(stored) ? stored.$asset : undefined
}

/** Of two films with one name nobody knows which one the screens will get. */
export function freeTitle(type: MediaType, title: string, items: readonly MediaItem[]): string {
  const titles = type === 'video' ? items.map(item => item.title) : []
  return freeName(title, titles, t('{0}（{1}）'))
}

/**
 * Lists a file unless its content is in the list, and stores it where the library lacks it. Answers its entry; nothing
 * when there is no file.
 */
export async function listMedia(
  type: MediaType,
  { id, file, ...texts }: NewMedia,
): Promise<{ item: MediaItem; file: AssetReference } | undefined> {
  const hashOfFile = file instanceof Blob ? await clipHash(file) : file?.$asset
  const size = file instanceof Blob ? { size: file.size } : {}
  const item = await storage.write(async access => {
    const contentHash = hashOfFile ?? (id && (await storedHash(access, id)))
    if (!contentHash) return undefined
    if (id && file && !(await storedHash(access, id))) access.put('mediaFiles', id, file)
    const key = `default-${type}`
    const list = ((await access.get('mediaLists', key)) ?? { id: key, type, items: [] }) as MediaList
    for (const known of list.items) {
      // Entries of older versions don't tell their content.
      const isSame = known.id === id || (known.contentHash ?? (await storedHash(access, known.id))) === contentHash
      if (!isSame) continue
      if (file && !(await storedHash(access, known.id))) access.put('mediaFiles', known.id, file)
      return known
    }
    const title = freeTitle(type, texts.title, list.items)
    const entry: MediaItem = { id: id ?? crypto.randomUUID(), ...texts, title, ...size, contentHash }
    if (!id) access.add('mediaFiles', entry.id, file)
    access.put('mediaLists', key, { ...list, items: [...list.items, entry] })
    return entry
  })
  const stored = item && (await storage.get('mediaFiles', id ?? item.id, { files: false }))
  return item && isAssetReference(stored) ? { item, file: stored } : undefined
}

/** Whether the list has the file: under its id, or its content under another one, as after a second import. */
export async function isListed(type: MediaType, id: string): Promise<boolean> {
  const { items = [] } = ((await storage.get('mediaLists', `default-${type}`)) ?? {}) as Partial<MediaList>
  if (items.some(item => item.id === id)) return true
  const contentHash = await storage.storedAssetHash('mediaFiles', id)
  if (!contentHash) return false
  for (const item of items) {
    if ((item.contentHash ?? (await storage.storedAssetHash('mediaFiles', item.id))) === contentHash) return true
  }
  return false
}

/** Each id once: at its first place, with its last fields. */
const mergedItems = (lists: readonly MediaList[]): MediaItem[] => [
  ...new Map(lists.flatMap(list => list.items).map(item => [item.id, item])).values(),
]

/** Reads both lists. Those of older versions move into them first. */
export function loadDefaultLists(): Promise<Partial<Record<MediaType, MediaList>>> {
  return storage.write(async access => {
    // They hold no files, and to look for some takes its time in a long one.
    const stored = (await access.all('mediaLists', { files: false })) as MediaList[]
    const lists: Partial<Record<MediaType, MediaList>> = {}
    for (const type of ['audio', 'video'] as const) {
      const id = `default-${type}`
      const ofType = stored.filter(list => list.type === type)
      const own = ofType.find(list => list.id === id)
      const older = ofType.filter(list => list !== own)
      lists[type] = own
      if (own && !older.length) continue
      lists[type] = { id, type, items: mergedItems(own ? [own, ...older] : older) }
      access.put('mediaLists', id, lists[type])
      for (const list of older) access.delete('mediaLists', list.id)
    }
    return lists
  })
}
