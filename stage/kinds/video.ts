// Films, and sounds with their title as a caption.

import type { MediaContent } from '../../common/flow-records.ts'
import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { atNextSecond } from '../../common/ui-actions.ts'
import { clockFace } from '../../media/countdown.ts'
import { mediaDuration, readMediaFile, releaseVideo, renderVideo, videoPosition } from '../../media/media.ts'
import { checkClip } from './clip-check.ts'
import type { CueKind, FrameKind } from './kind.ts'

const hourSeconds = 3600

/** Of a frame that doesn't tell its length. */
interface Film {
  /** Unknown until the file has been read, and where it doesn't tell. */
  seconds?: number
  read: Promise<void>
}

const films = new Map<string, Film>()

async function readLength(mediaId: string): Promise<number | undefined> {
  const file = await storage.get('mediaFiles', mediaId)
  return file instanceof Blob ? mediaDuration(file, 'video') : undefined
}

function filmOf({ mediaId }: VideoFrame): Film {
  const known = films.get(mediaId)
  if (known) return known
  const film: Film = {
    read: readLength(mediaId).then(
      seconds => {
        film.seconds = seconds
      },
      () => {},
    ),
  }
  films.set(mediaId, film)
  return film
}

/** Nothing for what has no end, or none that is known. */
function leftMs(frame: VideoFrame): number | undefined {
  if (frame.loop) return undefined
  const seconds = frame.duration ?? filmOf(frame).seconds
  return seconds && Math.max(0, seconds - videoPosition(frame, seconds)) * 1000
}

function text(frame: VideoFrame): string {
  const seconds = Math.ceil((leftMs(frame) ?? 0) / 1000)
  const playing = t('视频播放中')
  return seconds ? `${playing}\n${t('还剩 {0}', [clockFace(seconds, seconds >= hourSeconds)])}` : playing
}

function whenWordsChange(frame: VideoFrame, changed: () => void): () => void {
  const left = leftMs(frame)
  if (frame.loop || left !== undefined) {
    return atNextSecond(frame.playing && frame.startedAt !== undefined ? (left ?? 0) : 0, changed)
  }
  let hasEnded = false
  const film = filmOf(frame)
  void film.read.then(() => {
    if (film.seconds && !hasEnded) changed()
  })
  return () => {
    hasEnded = true
  }
}

export const video: FrameKind<VideoFrame> & CueKind<MediaContent> = {
  draw: renderVideo,
  release: releaseVideo,
  label: ({ title }) => title || t('视频'),
  words: frame => ({ title: frame.title, text: text(frame), next: '' }),
  whenWordsChange,
  async check({ kind, mediaId, file }, signal) {
    const hash = (await storage.storedAssetHash('mediaFiles', mediaId)) ?? file?.$asset
    await checkClip(kind, hash, () => readMediaFile(mediaId, file), signal)
  },
  standsOn: ({ mediaId }, space, key) => space === 'mediaFiles' && key === mediaId,
}
