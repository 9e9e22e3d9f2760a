// Takes sounds and films from the disk into the media library, each content once.

import type { CueContent } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import type { AssetReference } from '../../../common/storage.ts'
import { listMedia, mediaTypeOf } from '../../../media/media.ts'
import type { MediaType } from '../../../media/records.ts'

const metadataMs = 12000

/** A clip of the media library. `file` is the reference that the library has for it. */
export type StoredMedia = Extract<CueContent, { kind: MediaType }> & { file: AssetReference }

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
  const kind = mediaTypeOf(file)
  if (!kind) throw new Error(t('文件为空或类型不支持'))
  if (expectedKind && kind !== expectedKind) throw new Error(t('请选择同类型的素材。'))
  const duration = await mediaDuration(file, kind)
  const listed = await listMedia(kind, { title: file.name, originalName: file.name, duration, file })
  const { item, file: stored } = listed!
  return { kind, title: item.title, mediaId: item.id, duration, file: stored }
}
