// The preview pane: what the push would put on the screens in the current mode, or the live frame itself.

import { t } from '../common/i18n.ts'
import { writeHidden, writeIcon, writeText } from '../common/ui-actions/write.ts'
import { $ } from '../common/ui-actions.ts'
import { releaseCountdown } from '../media/countdown.ts'
import { releaseVideo } from '../media/media.ts'
import { frameReceiptCount } from '../output/receipts.ts'
import { hymnFormatLabel } from '../output/stage.ts'
import { releasePresentation } from '../presentations/presentations.ts'
import { bibleEditions } from '../scripture/bible-editions.ts'
import { countdownIsLive, previewHasPassed, renderCountdownPreview } from './modes/countdown.ts'
import {
  forgetHymnPreview,
  hymnIsLive,
  hymnSections,
  isScore,
  previewedHymn,
  renderHymnPreview,
} from './modes/hymns.ts'
import { renderMediaPreview, syncVideoPreview, videoIsLive } from './modes/media.ts'
import { redrawSlide, renderSlidePreview, slideIsLive } from './modes/presentation.ts'
import { passageIsLive, passageReady, renderPassagePreview } from './modes/scripture.ts'
import { operations } from './operations.ts'
import { renderScrollNavigation, renderZoom } from './preview/text-controls.ts'
import { type ConsoleMode, isProjectorOpen, outputBusy, shell } from './shell-state.ts'

const isLiveIn: Record<ConsoleMode, () => boolean> = {
  bible: passageIsLive,
  hymns: hymnIsLive,
  presentation: slideIsLive,
  media: videoIsLive,
  countdown: countdownIsLive,
}

/** Whether the current mode's preview shows what is live. */
export const matchesLive = (): boolean => isLiveIn[shell.mode]()

/** Whether the current mode's preview can be pushed. */
export function previewReady(): boolean {
  const { preview, mode } = shell
  if (mode === 'countdown') return shell.countdownWorkspace?.current() !== undefined
  if (mode === 'media') return preview.videoReady
  if (mode === 'presentation') return preview.presentationReady
  return mode === 'hymns' ? preview.hymnStatus === 'ready' : passageReady()
}

const pushLabels: Record<ConsoleMode, string> = {
  bible: '上屏经文',
  hymns: '上屏诗歌',
  presentation: '上屏',
  media: '上屏播放',
  countdown: '上屏倒计时',
}

export function updatePushAvailability(): void {
  const push = $<HTMLButtonElement>('#push')
  const isUsable = !outputBusy() && previewReady() && shell.desktopState.targetIds.length > 0
  push.disabled = !isUsable
  writeText(push, t(pushLabels[shell.mode]))
  const caption = $('#preview-caption').textContent
  push.title = isUsable ? `${caption}${t('（Alt + Enter）')}` : caption
  const temporary = $<HTMLButtonElement>('#scripture-push-temporary')
  writeHidden(temporary, shell.mode !== 'bible' || !shell.sceneActive)
  temporary.disabled = !isUsable
}

/**
 * Tells the preview from the screens: the frame round the picture, the heading's icon, the tag and the push
 * button. Green only once a screen has confirmed the frame that the preview shows.
 */
export function renderPreviewStatus(isLive = matchesLive()): void {
  const isOnAir = isLive && isProjectorOpen() && frameReceiptCount(shell.live?.frameId) > 0
  const pane = $('#console-projection')
  pane.toggleAttribute('data-live', isOnAir)
  $('#preview-frame').dataset.state = isOnAir ? 'live' : 'ready'
  const hymn = shell.mode === 'hymns' ? previewedHymn() : undefined
  const format = hymn && hymnFormatLabel(hymn.format, hymnSections(hymn) as typeof hymn.sections)
  const badge = $('#preview-status')
  writeText(badge, previewReady() && !isOnAir ? [t('待上屏'), format].filter(Boolean).join(' · ') : '')
  writeHidden(badge, !badge.textContent)
}

function writePage(text: string, failed = false): void {
  const line = $('#preview-page')
  writeText(line, text)
  line.toggleAttribute('data-failed', failed)
}

function writeCaption(caption: string): void {
  const line = $('#preview-caption')
  writeText(line, caption)
  line.title = caption
}

/** The buttons that change the previewed text itself. */
function renderTextActions(): void {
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

/** Views of other modes on the preview's stage; the sound of a slide on air plays on. */
function releaseOtherViews(stage: HTMLElement): void {
  const { mode, preview } = shell
  if (mode !== 'presentation') releasePresentation(stage, { preserveAudio: true })
  if (mode !== 'media') releaseVideo(stage)
  if (mode !== 'hymns') forgetHymnPreview()
  if (mode !== 'countdown') {
    releaseCountdown(stage)
    preview.countdown = undefined
  }
}

const drawPreview: Record<ConsoleMode, (stage: HTMLElement, retryScore: boolean) => void> = {
  bible: stage => writeCaption(renderPassagePreview(stage)),
  hymns: (stage, retryScore) => writeCaption(renderHymnPreview(stage, retryScore)),
  presentation(stage) {
    const { caption, page, count } = renderSlidePreview(stage, writePage)
    writeCaption(caption)
    writePage(page)
    writeText($('#selection-count'), count)
  },
  media(stage) {
    const { caption, page, count } = renderMediaPreview(stage, () => writePage(t('无法读取视频'), true))
    writeCaption(caption)
    writePage(page)
    writeText($('#selection-count'), count)
  },
  countdown(stage) {
    const { caption, page } = renderCountdownPreview(stage)
    writeCaption(caption)
    writePage(page)
  },
}

/** Only a video has a picture; the console plays audio by itself. Without countdowns a note stands in its place. */
function renderPlayerArea(): void {
  const isMedia = shell.mode === 'media'
  const hasNoCountdown = shell.mode === 'countdown' && shell.countdownWorkspace?.isEmpty() === true
  const isAudio = isMedia && shell.mediaWorkspace?.selection()?.type === 'audio'
  const hasVideo = isMedia && !isAudio && shell.mediaWorkspace?.current() !== undefined
  document.body.classList.toggle('media-audio-mode', isAudio)
  document.body.classList.toggle('media-video-unselected', isMedia && !isAudio && !hasVideo)
  writeHidden($('#preview-frame'), hasNoCountdown || (isMedia && !hasVideo))
  writeHidden($('#countdown-preview-empty'), !hasNoCountdown)
  writeText($('#preview-title'), isAudio ? t('音频播放') : t('投屏预览'))
  writeIcon($('#preview-icon'), isAudio ? 'audio' : 'screen')
}

/** Draws the preview for the current mode. `retryScore` reads a score again that could not be shown. */
export function renderPreview({ retryScore = false } = {}): void {
  const { mode } = shell
  const stage = $('#preview')
  shell.hymnLive?.sync()
  renderTextActions()
  if (shell.selection) operations.renderQueue()
  releaseOtherViews(stage)
  renderPlayerArea()
  drawPreview[mode](stage, retryScore)
  writeHidden($('#retry-score'), mode !== 'hymns' || shell.preview.hymnStatus !== 'failed')
  renderZoom()
  renderScrollNavigation()
  updatePushAvailability()
  operations.renderLiveStatus()
}

/** What moves on by itself: slides with animations, the clock of a countdown, the video on air. */
export function refreshPreview(): void {
  if (shell.mode === 'presentation') redrawSlide($('#preview'))
  else if (shell.mode === 'countdown' && previewHasPassed()) renderPreview()
  else if (shell.mode === 'media') {
    shell.mediaWorkspace?.refreshProgress()
    syncVideoPreview()
  }
}
