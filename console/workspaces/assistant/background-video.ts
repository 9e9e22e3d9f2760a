// The film that the assistant plays in the console while the screens keep their frame.

import { t } from '../../../common/i18n.ts'
import { button, element } from '../../../common/ui-actions.ts'
import { disposeMedia } from '../../../media/media.ts'
import { shell } from '../../shell-state.ts'

let playing: { box: HTMLElement; player: HTMLVideoElement; source: string } | undefined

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
  shell.mediaWorkspace?.pauseAudio()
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
  shell.liveAssistant?.audioDock.append(box)
  try {
    await player.play()
  } catch (error) {
    // A newer film has ended this one on purpose.
    if (playing !== started) return
    stopAssistantVideo()
    throw error
  }
}
