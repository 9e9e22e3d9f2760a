// The preview pane: what the push would put on the screens in the current mode, or what they show. And the slides mode's
// booth, which follows the session.

import { t } from '../common/i18n.ts'
import { drawn, whenChanged } from '../common/signals.ts'
import { $, writeHidden, writeIcon, writeText } from '../common/ui-actions.ts'
import { screens } from '../output/screens.ts'
import { outputState } from '../output/state.ts'
import { bibleEditions } from '../scripture/bible-editions.ts'
import { passageReady } from '../scripture/preview.ts'
import { setupCountdowns } from './modes/countdown.ts'
import { writeCaption } from './modes/headings.ts'
import { hymnStatus, isScore, previewedFormat, previewedHymn } from './modes/hymns.ts'
import { modes } from './modes/index.ts'
import { setupMedia } from './modes/media.ts'
import { renderScrollNavigation, renderZoom } from './preview/text-controls.ts'
import { renderPush } from './push.ts'
import { consoleState } from './state.ts'
import { openSong } from './workspaces/assistant/return-frame.ts'

/** Whether the current mode's preview shows what the service is at. */
export const matchesLive = (): boolean => modes[consoleState.mode].isLive()

/** Tells the preview from the screens: the frame round the picture, the heading's icon, the tag and the push button. */
function renderPreviewStatus(): void {
  const isSeen = matchesLive() && screens.shown() !== undefined
  const pane = $('#console-projection')
  pane.toggleAttribute('data-live', isSeen)
  $('#preview-frame').dataset.state = isSeen ? 'live' : 'ready'
  const format = consoleState.mode === 'hymns' && previewedFormat()
  const badge = $('#preview-status')
  writeText(
    badge,
    modes[consoleState.mode].isReady() && !isSeen ? [t('待上屏'), format].filter(Boolean).join(' · ') : '',
  )
  writeHidden(badge, !badge.textContent)
}

/** The buttons that change the previewed text itself. */
function renderTextActions(): void {
  const hasPassage = consoleState.mode === 'bible' && passageReady()
  const hymn = consoleState.mode === 'hymns' ? previewedHymn() : undefined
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
function renderPlayerArea(): void {
  const isMedia = consoleState.mode === 'media'
  const isAudio = isMedia && consoleState.mediaWorkspace.selection().type === 'audio'
  const hasVideo = isMedia && !isAudio && consoleState.mediaWorkspace.current() !== undefined
  document.body.classList.toggle('media-audio-mode', isAudio)
  document.body.classList.toggle('media-video-unselected', isMedia && !isAudio && !hasVideo)
  writeHidden($('#preview-frame'), isMedia && !hasVideo)
  writeText($('#preview-title'), isAudio ? t('音频播放') : t('投屏预览'))
  writeIcon($('#preview-icon'), isAudio ? 'audio' : 'screen')
}

/** From now on the preview follows the mode, what is chosen in it, and the screens. */
export function setupPreview(): void {
  const stage = $('#preview')
  let { mode } = consoleState
  whenChanged(
    () => consoleState.mode,
    next => {
      modes[mode].release?.(stage)
      mode = next
    },
  )
  setupMedia()
  setupCountdowns()
  drawn(renderTextActions)
  drawn(renderPlayerArea)
  drawn(() => modes[consoleState.mode].draw(stage))
  drawn(() => {
    writeCaption(modes[consoleState.mode].caption())
    modes[consoleState.mode].writeLines?.()
  })
  drawn(() => writeHidden($('#retry-score'), consoleState.mode !== 'hymns' || hymnStatus() !== 'failed'))
  drawn(renderZoom)
  drawn(renderScrollNavigation)
  drawn(renderPush)
  drawn(renderPreviewStatus)
}

/** After a reload the workspaces go on where the screens are. */
function recoverWorkspaces(): void {
  const { presentation, hymnWorkspace, mode } = consoleState
  if (mode === 'presentation') void presentation.enter()
  const shown = screens.shown()
  if (shown?.kind === 'hymn' && hymnWorkspace.current()?.songId === shown.songId) void openSong()
}

/** The slides mode shows its booth as long as a session runs. */
export function followSession(): void {
  whenChanged(
    () => outputState.sceneActive,
    isActive => {
      if (outputState.sceneRecovered) {
        recoverWorkspaces()
        return
      }
      consoleState.presentation.resetScene()
      if (!isActive) consoleState.presentation.leave()
    },
  )
}
