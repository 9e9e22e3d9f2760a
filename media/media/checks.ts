// Proves that a file can be played here before anything relies on it.
import { t } from '../../common/i18n.ts'
import type { MediaType } from '../records.ts'

/** Fails with the reason to show, or with the signal's. */
export async function checkMediaFile(_type: MediaType, _file: unknown, _signal: AbortSignal): Promise<void> {
  throw new Error(t('本机无法解码这个文件。'))
}

/** The same for a file that must also stand in the media list. */
export async function checkMedia(_type: MediaType, _id: string, _signal: AbortSignal): Promise<void> {
  throw new Error(t('文件已不在媒体列表中。'))
}
