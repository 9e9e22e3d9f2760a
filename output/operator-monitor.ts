// The popover of the top bar with a silent mirror of what the screens have confirmed.

import type { LiveState } from '../common/frames/live-state.ts'
import { t } from '../common/i18n.ts'
import { $, showFeedback } from '../common/ui-actions.ts'
import { releaseCountdown, renderCountdown } from '../media/countdown.ts'
import { releaseVideo, renderVideo } from '../media/media.ts'
import { releasePresentation, renderPresentation } from '../presentations/presentations.ts'
import { frameOnAir } from './delivery.ts'
import { mountPrompterControls, startNoticeDisplay } from './output-extras.ts'
import { fitStage, renderHymnStage, renderQuickPage, renderStage } from './stage.ts'
import { isProjectorOpen, outputBusy, outputState } from './state.ts'

const mirrorPauseMs = 350
const edgeMargin = 12

/** The JSON text of the frame that the mirror last finished drawing. */
let mirrored = ''
let isDrawing = false
/** Counts the closings, so that a drawing begun before one shows nothing after it. */
let epoch = 0

const popover = () => $('#output-monitor')
const panel = () => $('#monitor-preview-panel')
const stage = () => $('#monitor-preview')
const isOpen = () => popover().matches(':popover-open')

const showError = (message = '') => showFeedback($('#output-monitor-error'), message)

export function releaseOperatorMonitor(): void {
  releaseVideo(stage())
  releasePresentation(stage())
  releaseCountdown(stage())
  stage().replaceChildren()
  delete panel().dataset.frameId
  mirrored = ''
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
  const notice = panel().querySelector<HTMLElement>('.output-notice')
  const isBlack = !outputState.live || outputState.live.kind === 'black'
  const forNotice = isProjectorOpen() && isBlack && notice?.hidden === false
  panel().hidden = !forNotice
  if (outputBusy()) return
  if (mirrored || (stage().childElementCount > 0 && !forNotice)) releaseOperatorMonitor()
  if (forNotice && !stage().classList.contains('is-black')) renderStage(stage(), undefined, { black: true })
  showError()
}

export async function syncOperatorMonitor(): Promise<void> {
  if (!isOpen() || isDrawing) return
  const live = frameOnAir()
  if (!live || live.kind === 'black') {
    showNoFrame()
    return
  }
  const text = JSON.stringify(live)
  if (text === mirrored) {
    // It was hidden while the windows were opening.
    panel().hidden = false
    return
  }
  isDrawing = true
  const begun = epoch
  try {
    releaseOtherViews(live.kind)
    await draw(live)
    if (begun !== epoch || outputState.live?.frameId !== live.frameId) return
    mirrored = text
    panel().dataset.frameId = live.frameId
    panel().hidden = false
    fitStage(stage())
    showError()
  } catch {
    if (begun === epoch) showError(t('画面加载失败，正在重试'))
  } finally {
    isDrawing = false
  }
}

/** The mirror goes at once when the frame that it shows has left the screens. */
export function syncMirrorWithLive(): void {
  const { live } = outputState
  const isStale = live !== undefined && live.kind !== 'black' && panel().dataset.frameId !== live.frameId
  if (isProjectorOpen() && !isStale) return
  panel().hidden = true
  // A frame that is confirmed already takes its place before anybody sees the gap.
  void syncOperatorMonitor()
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

export function positionOutputMonitor(): void {
  if (!isOpen()) return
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

let followPrompter: ReturnType<typeof mountPrompterControls> = () => {}

/** The prompter's controls follow the live slide while a stage display is there to show its notes. */
export function syncPrompter(): void {
  const { visible, roles } = outputState.desktopState
  followPrompter(
    outputState.live,
    visible.some(({ id }) => roles?.[id] === 'stage'),
  )
}

export function startMonitor(): void {
  const trigger = $('#show-live')
  popover().addEventListener('toggle', event => {
    const isOpening = event.newState === 'open'
    trigger.setAttribute('aria-expanded', String(isOpening))
    if (isOpening) {
      positionOutputMonitor()
      void syncOperatorMonitor()
    } else {
      epoch++
      releaseOperatorMonitor()
      showError()
    }
  })
  startNoticeDisplay('audience', panel())
  followPrompter = mountPrompterControls(panel())
  syncPrompter()
  window.addEventListener('resize', positionOutputMonitor)
  new ResizeObserver(positionOutputMonitor).observe(popover())
  new ResizeObserver(() => fitStage(stage())).observe(stage())
  setInterval(() => void syncOperatorMonitor(), mirrorPauseMs)
}
