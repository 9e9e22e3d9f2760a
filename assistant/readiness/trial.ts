// Plays a clip inside the opening check, to be heard and seen by the operator alone. There is one player at a time.

import type { CueOf } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { element } from '../../common/ui-actions.ts'
import { disposeMedia, readMediaFile } from '../../media/clips.ts'

export type Clip = CueOf<'audio' | 'video'>

export interface Trial {
  /** Puts the player into the row, once the file is read. */
  start(clip: Clip, row: HTMLElement): Promise<void>
  release(): void
}

/** `isMuted` is asked when the file is at hand. */
export function createTrial(isMuted: () => boolean): Trial {
  let player: HTMLMediaElement | undefined
  let wanted: HTMLElement | undefined

  function release(): void {
    wanted = undefined
    if (!player) return
    disposeMedia(player, player.src)
    player.remove()
    player = undefined
  }

  return {
    async start(clip, row) {
      wanted = row
      const file = await readMediaFile(clip.mediaId, clip.file)
      if (wanted !== row || !row.checkVisibility()) return
      if (!file) throw new Error(t('找不到媒体文件。'))
      release()
      player = element(clip.kind)
      player.controls = true
      player.muted = isMuted()
      player.ariaLabel = `${player.muted ? t('静音试播') : t('试播')} ${clip.title}`
      if (player instanceof HTMLVideoElement) player.playsInline = true
      player.src = URL.createObjectURL(file)
      row.append(player)
      player.focus()
      player.play().catch(() => {})
    },
    release,
  }
}
