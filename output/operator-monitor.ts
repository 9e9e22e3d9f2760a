// The popover of the top bar with a silent mirror of what the screens have confirmed.

import type { LiveState } from '../common/frames/live-state.ts'
import { drawn, followed } from '../common/signals.ts'
import { $, showFeedback } from '../common/ui-actions.ts'
import { fitStage } from '../stage/stage.ts'
import { black, createMirror } from './mirror.ts'
import { mountPrompterControls, startNoticeDisplay } from './output-extras.ts'
import { isProjectorOpen, outputState } from './state.ts'

const edgeMargin = 12

const monitor = followed({
  isOpen: false,
  /** A notice runs over the mirror. */
  hasNotice: false,
})

const popover = () => $('#output-monitor')
const panel = () => $('#monitor-preview-panel')

const showError = (message = '') => showFeedback($('#output-monitor-error'), message)

/** Without a frame the mirror is black, and shown only for the notice that runs over it. */
function mirrored(): LiveState | undefined {
  const { shown } = outputState
  if (shown && shown.kind !== 'black') return shown
  return isProjectorOpen() && monitor.hasNotice ? black : undefined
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

export function startOperatorMonitor(): void {
  const trigger = $('#show-live')
  const followPopover = () => {
    monitor.isOpen = popover().matches(':popover-open')
    trigger.setAttribute('aria-expanded', String(monitor.isOpen))
    positionOutputMonitor()
  }
  popover().addEventListener('toggle', followPopover)
  // The markup's own button opens the popover, maybe before this module has run.
  followPopover()
  const notice = startNoticeDisplay('audience', panel())
  const followNotice = () => {
    monitor.hasNotice = !notice.hidden
  }
  followNotice()
  new MutationObserver(followNotice).observe(notice, { attributeFilter: ['hidden'] })
  const followPrompter = mountPrompterControls(panel())
  // They follow the live slide while a speaker display is there to show its notes.
  drawn(() => {
    const { sent, desktopState } = outputState
    const { visible, roles } = desktopState
    followPrompter(
      sent,
      visible.some(({ id }) => roles?.[id] === 'stage'),
    )
  })
  const stage = $('#monitor-preview')
  const mirror = createMirror(stage, {
    ready() {
      panel().hidden = false
      showError()
    },
    failed: showError,
  })
  drawn(() => {
    const frame = mirrored()
    if (!frame) panel().hidden = true
    showError()
    mirror(monitor.isOpen ? frame : undefined)
  })
  window.addEventListener('resize', positionOutputMonitor)
  new ResizeObserver(positionOutputMonitor).observe(popover())
  new ResizeObserver(() => fitStage(stage)).observe(stage)
}
