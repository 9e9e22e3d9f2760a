// The popover of the top bar with a silent mirror of what the screens have confirmed.

import type { LiveState } from '../common/frames/live-state.ts'
import { t } from '../common/i18n.ts'
import { drawn, followed } from '../common/signals.ts'
import { $, showFeedback } from '../common/ui-actions.ts'
import { releaseCountdown, renderCountdown } from '../media/countdown.ts'
import { releaseVideo, renderVideo } from '../media/media.ts'
import { releasePresentation, renderPresentation } from '../presentations/presentations.ts'
import { mountPrompterControls, startNoticeDisplay } from './output-extras.ts'
import { fitStage, renderHymnStage, renderQuickPage, renderStage } from './stage.ts'
import { isProjectorOpen, outputState } from './state.ts'

const retryPauseMs = 350
const edgeMargin = 12

const monitor = followed({
  isOpen: false,
  /** A notice runs over the mirror. */
  hasNotice: false,
})

/** The frame that the mirror last finished drawing. */
let mirrored: LiveState | undefined
let isDrawing = false
/** Counts the closings, so that a drawing begun before one shows nothing after it. */
let epoch = 0

const popover = () => $('#output-monitor')
const panel = () => $('#monitor-preview-panel')
const stage = () => $('#monitor-preview')

const showError = (message = '') => showFeedback($('#output-monitor-error'), message)

function releaseOperatorMonitor(): void {
  releaseVideo(stage())
  releasePresentation(stage())
  releaseCountdown(stage())
  stage().replaceChildren()
  mirrored = undefined
}

/** Views that the frame does not use; its own kind's view is kept when only its position or size changes. */
function releaseOtherViews(kind: LiveState['kind']): void {
  if (kind !== 'video') releaseVideo(stage())
  if (kind !== 'presentation') releasePresentation(stage())
  if (kind !== 'countdown') releaseCountdown(stage())
}

async function draw(live: LiveState): Promise<unknown> {
  const target = stage()
  switch (live.kind) {
    case 'video':
      return renderVideo(target, live, { preview: true, muted: true })
    case 'presentation':
      return renderPresentation(target, live, { preview: true })
    case 'countdown':
      return renderCountdown(target, live)
    case 'quick-page':
      return renderQuickPage(target, live)
    case 'hymn':
      return renderHymnStage(target, live)
    case 'black':
      return renderStage(target, undefined, { black: true })
    default:
      return renderStage(target, live.groups ?? (live.verses && [live.verses]), live)
  }
}

/** Without a frame the mirror is black, and shown only for the notice that runs over it. */
function showNoFrame(): void {
  const forNotice = isProjectorOpen() && monitor.hasNotice
  panel().hidden = !forNotice
  releaseOperatorMonitor()
  if (forNotice) renderStage(stage(), undefined, { black: true })
  showError()
}

async function syncOperatorMonitor(): Promise<void> {
  const { shown } = outputState
  if (!monitor.isOpen) return
  if (!shown || shown.kind === 'black') return showNoFrame()
  if (isDrawing || shown === mirrored) return
  isDrawing = true
  const begun = epoch
  const isCurrent = () => begun === epoch && outputState.shown === shown
  try {
    releaseOtherViews(shown.kind)
    await draw(shown)
    if (!isCurrent()) return
    mirrored = shown
    panel().hidden = false
    fitStage(stage())
    showError()
  } catch {
    if (!isCurrent()) return
    showError(t('画面加载失败，正在重试'))
    setTimeout(() => void syncOperatorMonitor(), retryPauseMs)
  } finally {
    isDrawing = false
    if (!isCurrent()) void syncOperatorMonitor()
  }
}

/** Right-aligned to its trigger, or left of the preview pane, which it then leaves in sight. */
export function monitorLeft(
  triggerRight: number,
  width: number,
  windowWidth: number,
  /** Left edge of the preview pane, when there is one to keep clear. */
  paneLeft: number | undefined,
): number {
  const beside = paneLeft === undefined ? Number.NEGATIVE_INFINITY : paneLeft - edgeMargin - width
  const left = beside >= edgeMargin ? Math.min(triggerRight - width, beside) : triggerRight - width
  return Math.max(edgeMargin, Math.min(left, windowWidth - width - edgeMargin))
}

function positionOutputMonitor(): void {
  if (!monitor.isOpen) return
  const booth = document.querySelector('#presentation-booth:not([hidden]) #booth-preview')
  const pane = (booth ?? $('#console-projection')).getBoundingClientRect()
  const hasPicture = !$('#output-monitor-content').hidden || !panel().hidden
  const left = monitorLeft(
    $('#show-live').getBoundingClientRect().right,
    popover().offsetWidth,
    window.innerWidth,
    hasPicture && pane.width > 0 ? pane.left : undefined,
  )
  popover().style.left = `${left}px`
}

export function startMonitor(): void {
  const trigger = $('#show-live')
  popover().addEventListener('toggle', event => {
    monitor.isOpen = event.newState === 'open'
    trigger.setAttribute('aria-expanded', String(monitor.isOpen))
    if (monitor.isOpen) positionOutputMonitor()
    else {
      epoch++
      releaseOperatorMonitor()
      showError()
    }
  })
  const notice = startNoticeDisplay('audience', panel())
  const followNotice = () => {
    monitor.hasNotice = !notice.hidden
  }
  followNotice()
  new MutationObserver(followNotice).observe(notice, { attributeFilter: ['hidden'] })
  const followPrompter = mountPrompterControls(panel())
  // They follow the live slide while a stage display is there to show its notes.
  drawn(() => {
    const { live, desktopState } = outputState
    const { visible, roles } = desktopState
    followPrompter(
      live,
      visible.some(({ id }) => roles?.[id] === 'stage'),
    )
  })
  drawn(() => void syncOperatorMonitor())
  window.addEventListener('resize', positionOutputMonitor)
  new ResizeObserver(positionOutputMonitor).observe(popover())
  new ResizeObserver(() => fitStage(stage())).observe(stage())
}
