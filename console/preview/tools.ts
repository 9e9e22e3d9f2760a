// What stands around the previewed picture: the buttons for its text, and the place of the player.

import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeIcon, writeText } from '../../common/ui-actions.ts'
import { bibleEditions } from '../../scripture/bible-editions.ts'
import { passageReady } from '../../scripture/preview.ts'
import { isScore, previewedHymn } from '../modes/hymns.ts'
import { shell } from '../shell-state.ts'

/** The buttons that change the previewed text itself. */
export function renderTextActions(): void {
  const hasPassage = shell.mode === 'bible' && passageReady()
  const hymn = shell.mode === 'hymns' ? previewedHymn() : undefined
  const hasLyrics = hymn !== undefined && !isScore(hymn)
  writeHidden($('#scripture-edit'), !hasPassage)
  const hasEditions = hasPassage && bibleEditions.length > 1
  writeHidden($('#scripture-versions'), !hasEditions)
  const panel = document.querySelector<HTMLElement>('#scripture-version-panel:popover-open')
  if (panel && !hasEditions) panel.hidePopover()
  const appearance = $('#text-appearance')
  writeHidden(appearance, !hasPassage && !hasLyrics)
  writeText(appearance, hasLyrics ? t('歌词外观') : t('经文外观'))
}

/** Only a video has a picture; the console plays audio by itself. */
export function renderPlayerArea(): void {
  const isMedia = shell.mode === 'media'
  const isAudio = isMedia && shell.mediaWorkspace?.selection()?.type === 'audio'
  const hasVideo = isMedia && !isAudio && shell.mediaWorkspace?.current() !== undefined
  document.body.classList.toggle('media-audio-mode', isAudio)
  document.body.classList.toggle('media-video-unselected', isMedia && !isAudio && !hasVideo)
  writeHidden($('#preview-frame'), isMedia && !hasVideo)
  writeText($('#preview-title'), isAudio ? t('音频播放') : t('投屏预览'))
  writeIcon($('#preview-icon'), isAudio ? 'audio' : 'screen')
}
