// Proves that a file can be played here before anything relies on it.
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import type { MediaType } from '../records.ts'
import { isListed } from './lists.ts'
import { disposeMedia } from './player.ts'

const metadataMs = 12000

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
    disposeMedia(player, address)
  }
}

/** Fails with the reason to show, or with the signal's. */
export async function checkMediaFile(type: MediaType, file: unknown, signal: AbortSignal): Promise<void> {
  if (!(file instanceof Blob)) throw new Error(t('找不到媒体文件。'))
  signal.throwIfAborted()
  const player = document.createElement(type)
  player.preload = 'auto'
  const url = URL.createObjectURL(file)
  const waiting = new AbortController()
  try {
    await new Promise<void>((resolve, reject) => {
      const options = { signal: waiting.signal }
      const refuse = () => reject(new Error(t('本机无法解码这个文件。')))
      player.addEventListener('error', refuse, options)
      // A film whose picture can't be decoded loads like a sound.
      const hasPicture = () => player instanceof HTMLVideoElement && player.videoWidth > 0
      player.addEventListener('loadeddata', () => (type === 'audio' || hasPicture() ? resolve() : refuse()), options)
      signal.addEventListener('abort', () => reject(signal.reason), options)
      player.src = url
    })
  } finally {
    waiting.abort()
    disposeMedia(player, url)
  }
}

/** The same for a file that must also stand in the media list. */
export async function checkMedia(type: MediaType, id: string, signal: AbortSignal): Promise<void> {
  if (!(await isListed(type, id))) throw new Error(t('文件已不在媒体列表中。'))
  await checkMediaFile(type, await storage.get('mediaFiles', id), signal)
}

export async function checkPicture(file: Blob): Promise<void> {
  const picture = await createImageBitmap(file)
  picture.close()
}
