// The panel with one row for each screen: who shows the live frame, who does not, and what can be done.

import { t } from '../common/i18n.ts'
import { $, button, element } from '../common/ui-actions.ts'
import { displayFeedback, outputError } from './desktop-windows.ts'
import { openProjectionSettings } from './projection-settings.ts'
import { intendedTargets, screenHasFrame } from './receipts.ts'
import { recoverProjectionTargets } from './recovery.ts'
import { type ScreenTarget, screenTargets } from './screen-status.ts'
import { isProjectorOpen, outputBusy, outputState } from './state.ts'

interface ScreenPanel {
  panel: HTMLDetailsElement
  heading: HTMLElement
  list: HTMLElement
  feedback: HTMLElement
  /** What the rows were last drawn from. */
  drawn: string
  /** One of its screens is being rebuilt: the windows are opening, and the outcome is still to come. */
  isRecovering: boolean
}

const panels: ScreenPanel[] = []

export function projectionTargets(): ScreenTarget[] {
  const frameId = outputState.live?.frameId
  return screenTargets(
    outputState.desktopState,
    intendedTargets(),
    id => frameId !== undefined && screenHasFrame(id, frameId),
  )
}

export function mountScreenStatus(after: HTMLElement): void {
  const panel = element('details', 'screen-status')
  const heading = element('summary')
  const list = element('ul', 'screen-status-rows')
  const feedback = element('p', 'screen-status-feedback')
  feedback.setAttribute('role', 'status')
  feedback.hidden = true
  panel.hidden = true
  panel.append(heading, list, feedback)
  panel.addEventListener('toggle', renderScreenStatus)
  after.after(panel)
  panels.push({ panel, heading, list, feedback, drawn: '', isRecovering: false })
}

export function renderScreenStatus(): void {
  const targets = projectionTargets()
  const unconfirmed = targets.filter(target => !target.confirmed)
  const isLocked = outputBusy()
  const state = JSON.stringify([targets, isLocked])
  for (const entry of panels) {
    const { panel, heading, feedback } = entry
    const isOpen = isProjectorOpen() || entry.isRecovering
    const isShown = outputState.live !== undefined && isOpen && (panel.open || (unconfirmed.length > 0 && !isLocked))
    panel.hidden = !isShown
    if (!isShown) {
      panel.open = false
      entry.drawn = ''
      displayFeedback('', '', feedback)
    } else if (entry.drawn !== state) {
      entry.drawn = state
      if (unconfirmed.length && feedback.dataset.feedback === 'success') displayFeedback('', '', feedback)
      panel.dataset.state = unconfirmed.length ? 'warning' : 'ready'
      heading.textContent = unconfirmed.length
        ? t('待确认：{0}', [unconfirmed.map(target => target.role).join('、')])
        : t('投影屏幕均已确认')
      drawRows(entry, targets, isLocked)
    }
  }
}

/** A redraw takes the focused button away; the same button gets the focus back, else the heading. */
function drawRows(entry: ScreenPanel, targets: readonly ScreenTarget[], isLocked: boolean): void {
  const focused = entry.list.contains(document.activeElement)
    ? (document.activeElement as HTMLElement).dataset.screen
    : undefined
  entry.list.replaceChildren(...targets.map(target => screenRow(entry, target, isLocked)))
  if (focused === undefined) return
  const again = entry.list.querySelector<HTMLButtonElement>(`button[data-screen="${focused}"]:enabled`)
  ;(again ?? entry.heading).focus({ preventScroll: true })
}

function screenRow(entry: ScreenPanel, target: ScreenTarget, isLocked: boolean): HTMLElement {
  const { id, name, role, connected, confirmed } = target
  const row = element('li', 'screen-status-row')
  row.dataset.state = confirmed ? 'confirmed' : connected ? 'unconfirmed' : 'disconnected'
  const title = `${role} · ${name}`
  const label = element('span', 'screen-status-name', title)
  label.title = title
  const word = confirmed ? t('正常') : connected ? t('未确认') : t('屏幕未连接')
  row.append(label, element('span', 'screen-status-word', word))
  if (confirmed) return row
  // The dialog closes the popover that the panel lies in: the focus goes back to what opened that.
  const openSettings = () => void openProjectionSettings($('#show-live'))
  const action = connected ? button(t('重试此屏'), () => retryScreen(entry, id)) : button(t('投屏设置'), openSettings)
  action.setAttribute('aria-label', `${action.textContent} · ${title}`)
  action.dataset.screen = String(id)
  action.disabled = isLocked
  row.append(action)
  return row
}

async function retryScreen(entry: ScreenPanel, id: number): Promise<void> {
  const { feedback } = entry
  displayFeedback(t('正在恢复此屏…'), 'working', feedback)
  entry.isRecovering = true
  try {
    const { message, missing } = await recoverProjectionTargets(outputState.live?.frameId ?? '', [id])
    displayFeedback(message, missing.length ? 'error' : 'success', feedback)
  } catch (error) {
    displayFeedback(outputError(error), 'error', feedback)
  } finally {
    entry.isRecovering = false
  }
}
