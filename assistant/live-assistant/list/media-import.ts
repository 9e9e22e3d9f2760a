// Takes sounds and films from the disk into the media library, each content once.

import type { CueContent } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { type AssetReference, storage } from '../../../common/storage.ts'
import type { MediaItem, MediaList, MediaType } from '../../../media/records.ts'

const metadataMs = 12000

const fileKinds: Readonly<Record<MediaType, RegExp>> = {
  audio: /\.(mp3|wav|m4a|ogg|flac)$/i,
  video: /\.(mp4|webm|mov|m4v)$/i,
}

/** A clip of the media library. `file` is the reference that the library has for it. */
export type StoredMedia = Extract<CueContent, { kind: MediaType }> & { file: AssetReference }

function mediaKind({ type, name }: File): MediaType | undefined {
  const kinds = ['audio', 'video'] as const
  return kinds.find(kind => type.startsWith(`${kind}/`) || fileKinds[kind].test(name))
}

/** Seconds, or nothing when the file doesn't tell. */
export async function mediaDuration(file: Blob, kind: MediaType): Promise<number | undefined> {
  const player = document.createElement(kind)
  const address = URL.createObjectURL(file)
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    await new Promise<void>((resolve, reject) => {
      player.addEventListener('loadedmetadata', () => resolve())
      player.addEventListener('error', () => reject(new Error(t('无法读取媒体格式。'))))
      timer = setTimeout(() => reject(new Error(t('读取媒体超时，请检查文件。'))), metadataMs)
      player.preload = 'metadata'
      player.src = address
    })
    return Number.isFinite(player.duration) ? player.duration : undefined
  } finally {
    clearTimeout(timer)
    player.removeAttribute('src')
    player.load()
    URL.revokeObjectURL(address)
  }
}

/** Answers the entry that the library has for this content, which may be an older one with another title. */
export async function storeLocalMedia(file: File, expectedKind?: MediaType): Promise<StoredMedia> {
  const kind = mediaKind(file)
  if (!kind || !file.size) throw new Error(t('文件为空或类型不支持'))
  if (expectedKind && kind !== expectedKind) throw new Error(t('请选择同类型的素材。'))
  const duration = await mediaDuration(file, kind)
  const contentHash = await storage.assetHash(file)
  const key = `default-${kind}`
  const { id, title } = await storage.write(async access => {
    const list = ((await access.get('mediaLists', key)) as MediaList | undefined) ?? { id: key, type: kind, items: [] }
    const known = list.items.find(item => item.contentHash === contentHash)
    if (known) {
      if (!(await access.get('mediaFiles', known.id, { files: false }))) access.put('mediaFiles', known.id, file)
      return known
    }
    const { name, size } = file
    const item: MediaItem = { id: crypto.randomUUID(), title: name, originalName: name, size, contentHash, duration }
    access.add('mediaFiles', item.id, file)
    access.put('mediaLists', key, { ...list, items: [...list.items, item] })
    return item
  })
  const stored = (await storage.get('mediaFiles', id, { files: false })) as AssetReference
  return { kind, title, mediaId: id, duration, file: stored }
}
