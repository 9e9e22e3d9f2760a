// The two lists of the library, one of sounds and one of films, and which files they take.
import { storage } from '../../common/storage.ts'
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

/** The MIME type decides; the name counts only where there is none. */
export function isAccepted(type: MediaType, file: File): boolean {
  if (!file.size) return false
  const { mimeType, extensions } = kinds[type]
  if (file.type) return file.type.startsWith(mimeType)
  const name = file.name.toLowerCase()
  return extensions.some(extension => name.endsWith(extension))
}

/** Each id once: at its first place, with its last fields. */
const mergedItems = (lists: readonly MediaList[]): MediaItem[] => [
  ...new Map(lists.flatMap(list => list.items).map(item => [item.id, item])).values(),
]

/** Reads both lists. Those of older versions move into them first. */
export async function loadDefaultLists(): Promise<Partial<Record<MediaType, MediaList>>> {
  await storage.write(async access => {
    const stored = (await access.all('mediaLists')) as MediaList[]
    for (const type of ['audio', 'video'] as const) {
      const id = `default-${type}`
      const ofType = stored.filter(list => list.type === type)
      const own = ofType.find(list => list.id === id)
      const older = ofType.filter(list => list !== own)
      if (own && !older.length) continue
      access.put('mediaLists', id, { id, type, items: mergedItems(own ? [own, ...older] : older) })
      for (const list of older) access.delete('mediaLists', list.id)
    }
  })
  const lists = (await storage.all('mediaLists')) as MediaList[]
  return Object.fromEntries(lists.map(list => [list.type, list]))
}
