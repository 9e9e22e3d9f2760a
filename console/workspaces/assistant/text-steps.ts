// The way through the text on the screens: beyond their edge, and from screen to screen of a song that is led so.

import type { LiveState } from '../../../common/frames/live-state.ts'
import { t } from '../../../common/i18n.ts'
import { lyricPages, selectedLyricPage, turnedSong } from '../../../hymns/lyrics.ts'
import { screens } from '../../../output/screens.ts'
import { outputState } from '../../../output/state.ts'
import { hasMoreText, turnScreens } from '../../../output/text-turns.ts'
import { previewedHymn } from '../../modes/hymns.ts'
import { showsHymn } from '../../modes/matching.ts'
import { project } from '../../project.ts'
import { sendPreview } from '../../push-outcome.ts'
import { shell } from '../../shell-state.ts'

type Direction = 1 | -1
type LiveSong = Extract<LiveState, { kind: 'hymn' }>

/** It stays the song that was sent, also while the windows are away. */
function sentSong(): LiveSong | undefined {
  const sent = screens.sent()
  return outputState.sceneActive && sent?.kind === 'hymn' ? sent : undefined
}

/** The song on its next or previous screen. */
function nextScreen(direction: Direction): LiveSong | undefined {
  const song = sentSong()
  return song && turnedSong(song, direction)
}

/** With the words that were corrected while it is sung, unless they are cut into other screens than those sung so far. */
async function correctedSong(song: LiveSong): Promise<LiveSong> {
  const corrected = await shell.hymnWorkspace?.correctedSong(song)
  return corrected && lyricPages(corrected).length === lyricPages(song).length
    ? { ...corrected, frameId: song.frameId }
    : song
}

export function moreText(direction: Direction): string | undefined {
  if (hasMoreText(direction)) return direction > 0 ? t('下方还有内容 ↓') : t('上方还有内容 ↑')
  return selectedLyricPage(nextScreen(direction))?.screenLabel
}

/** Ends once the screens have answered a song's next screen. */
export async function turnText(direction: Direction): Promise<void> {
  if (hasMoreText(direction)) {
    turnScreens(direction)
    return
  }
  let song = sentSong()
  if (!song || !nextScreen(direction)) return
  const next = async () => {
    song = await correctedSong(song!)
    return { ...turnedSong(song, direction)!, scroll: direction > 0 ? 0 : 1 }
  }
  await sendPreview(() =>
    project(next(), {
      onAir() {
        // Whoever prepares something else in the song's page keeps it.
        if (showsHymn(song, previewedHymn())) shell.hymnLive?.lead(turnedSong(song!, direction)!.lyricPage)
      },
    }),
  )
}
