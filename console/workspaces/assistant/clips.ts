// The films and sounds that the assistant plays: their files, and the film that plays in the console while the screens
// keep their frame.

import type { CueOf } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { button, element } from '../../../common/ui-actions.ts'
import { checkMedia, disposeMedia, listMedia, readMediaFile } from '../../../media/clips.ts'
import type { MediaType } from '../../../media/records.ts'
import { consoleState } from '../../state.ts'

export type Clip = Omit<CueOf<'video' | 'audio'>, 'id'>

/** Keeps the files in memory: screens get a film much sooner from a window that holds it than from the library. */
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

let playing: { box: HTMLElement; player: HTMLVideoElement; source: string } | undefined

export const playsAssistantVideo = (): boolean => playing?.player.paused === false

export function stopAssistantVideo(): void {
  if (!playing) return
  const { box, player, source } = playing
  playing = undefined
  disposeMedia(player, source)
  box.remove()
}

/** Takes the place of the film before it. */
export async function playAssistantVideo(title: string, file: Blob): Promise<void> {
  stopAssistantVideo()
  consoleState.mediaWorkspace.pauseAudio()
  const label = t('后台视频 · ') + title
  const player = element('video')
  player.controls = true
  player.playsInline = true
  player.ariaLabel = label
  const box = element('div', 'assistant-background-video')
  box.append(element('strong', '', label), player, button(t('停止后台视频'), stopAssistantVideo))
  const source = URL.createObjectURL(file)
  player.src = source
  const started = { box, player, source }
  playing = started
  consoleState.liveAssistant.audioDock.append(box)
  try {
    await player.play()
  } catch (error) {
    // A newer film has ended this one on purpose.
    if (playing !== started) return
    stopAssistantVideo()
    throw error
  }
}
