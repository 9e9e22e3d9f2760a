// The way through the text on the screens: beyond their edge, and from screen to screen of a song that is led so.

import type { HymnFrame } from '../../../common/frames/hymn.ts'
import type { FrameMarks } from '../../../common/frames/live-state.ts'
import { t } from '../../../common/i18n.ts'
import { selectedLyricPage, turnedSong } from '../../../hymns/lyrics.ts'
import { screens } from '../../../output/screens.ts'
import { outputState } from '../../../output/state.ts'
import { hasMoreText, turnScreens } from '../../../output/text-turns.ts'
import { previewedHymn } from '../../modes/hymns.ts'
import { showsHymn } from '../../modes/matching.ts'
import { project } from '../../project.ts'
import { sendPreview } from '../../push-outcome.ts'
import { shell } from '../../shell-state.ts'

type Direction = 1 | -1

/** The song on its next or previous screen. It stays the one that was sent, also while the windows are away. */
function nextScreen(direction: Direction): (HymnFrame & FrameMarks) | undefined {
  const sent = screens.sent()
  return outputState.sceneActive && sent?.kind === 'hymn' ? turnedSong(sent, direction) : undefined
}

export function moreText(direction: Direction): string | undefined {
  if (hasMoreText(direction)) return direction > 0 ? t('下方还有内容 ↓') : t('上方还有内容 ↑')
  return selectedLyricPage(nextScreen(direction))?.screenLabel
}

export function turnText(direction: Direction): void {
  if (hasMoreText(direction)) {
    turnScreens(direction)
    return
  }
  const song = nextScreen(direction)
  if (!song) return
  // Whoever prepares something else in the song's page keeps it.
  const isPreviewed = showsHymn(screens.sent(), previewedHymn())
  const frame = { ...song, scroll: direction > 0 ? 0 : 1 }
  void sendPreview(() =>
    project(frame, {
      onAir() {
        if (isPreviewed) shell.hymnLive?.lead(song.lyricPage)
      },
    }),
  )
}
