// Films, and sounds with their title as a caption.

import type { MediaContent } from '../../common/flow-records.ts'
import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { readMediaFile, releaseVideo, renderVideo } from '../../media/clips.ts'
import { checkClip } from './clip-check.ts'
import type { CueKind, FrameKind } from './kind.ts'

/**
 * Serves cues of both kinds, 'video' and 'audio'.
 */
export const video: FrameKind<VideoFrame> & CueKind<MediaContent> = {
  draw: renderVideo,
  release: releaseVideo,
  label: ({ title }) => title || t('视频'),
  words: frame => ({ title: frame.title, text: t('视频播放中'), next: '' }),
  async check({ kind, mediaId, file }, signal) {
    // The hash of the library's record comes before that of the cue's own file. With neither,
    // checkClip can't remember the result and decodes again each time.
    const hash = (await storage.storedAssetHash('mediaFiles', mediaId)) ?? file?.$asset
    // The kind is part of what checkClip remembers, and the file is read only if that pair is new.
    await checkClip(kind, hash, () => readMediaFile(mediaId, file), signal)
  },
  standsOn: ({ mediaId }, space, key) => space === 'mediaFiles' && key === mediaId,
}
