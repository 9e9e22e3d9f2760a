// The files of films and sounds that the assistant plays.

import type { CueOf } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { checkMedia, listMedia, readMediaFile } from '../../../media/media.ts'
import type { MediaType } from '../../../media/records.ts'

export type Clip = Omit<CueOf<'video' | 'audio'>, 'id'>

/** Screens get a film from a window that holds it much sooner than from the library. */
const heldFiles = new Set<unknown>()

export const releaseFiles = (): void => heldFiles.clear()

export const readClip = ({ mediaId, file }: Clip): Promise<Blob | undefined> => readMediaFile(mediaId, file)

/** Puts back what the operator has removed from the media library since. */
export async function listClip({ kind, mediaId: id, title, duration, file }: Clip): Promise<void> {
  if (!(await listMedia(kind, { id, title, duration, file }))) throw new Error(t('视频文件已移除，请重新导入。'))
}

/** Fails unless the clip is listed and plays here. Its file is held until `releaseFiles`. */
export async function checkClip(type: MediaType, mediaId: string, signal: AbortSignal): Promise<void> {
  releaseFiles()
  heldFiles.add(await storage.get('mediaFiles', mediaId))
  await checkMedia(type, mediaId, signal)
}
