// Takes sounds and films from the disk into the media library, each content once.

import type { CueContent } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import type { AssetReference } from '../../common/storage.ts'
import { listMedia, mediaDuration, mediaTypeOf } from '../../media/clips.ts'
import type { MediaType } from '../../media/records.ts'

/** A clip of the media library. `file` is the reference that the library has for it. */
export type StoredMedia = Extract<CueContent, { kind: MediaType }> & { file: AssetReference }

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
