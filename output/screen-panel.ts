// The panel with one row for each screen: who shows the live frame, who does not, and what can be done.

import { joinList, t } from '../common/i18n.ts'
import { drawn, followed } from '../common/signals.ts'
import { $, button, element, type FeedbackState } from '../common/ui-actions.ts'
import { displayFeedback, outputError } from './desktop-windows.ts'
import { openProjectionSettings } from './projection-settings.ts'
import { intendedTargets, screenHasFrame } from './receipts.ts'
import { recoverProjectionTargets } from './recovery.ts'
import { type ScreenTarget, screenTargets } from './screen-status.ts'
import { isProjectorOpen, outputBusy, outputState } from './state.ts'

/** What the operator and a recovery have made of the panel. */
const panel = followed({
  isOpen: false,
  /** One of the screens is being rebuilt: the windows are opening, and the outcome is still to come. */
  isRecovering: false,
})

function projectionTargets(): ScreenTarget[] {
  const frameId = outputState.sent?.frameId
  return screenTargets(
    outputState.desktopState,
    intendedTargets(),
    id => frameId !== undefined && screenHasFrame(id, frameId),
  )
}

export function mountScreenStatus(after: HTMLElement): void {
  const details = element('details', 'screen-status')
  const heading = element('summary')
  const list = element('ul', 'screen-status-rows')
  const feedback = element('p', 'screen-status-feedback')
  feedback.setAttribute('role', 'status')
  feedback.hidden = true
  details.append(heading, list, feedback)
  details.addEventListener('toggle', () => {
    panel.isOpen = details.open
  })
  after.after(details)

  const report = (message: string, state: FeedbackState) => displayFeedback(message, state, feedback)
  /** What the rows were last drawn from. */
  let rows = ''
  drawn(() => {
    const targets = projectionTargets()
    const unconfirmed = targets.filter(target => !target.confirmed)
    const isLocked = outputBusy()
    const isNeeded = panel.isOpen || (unconfirmed.length > 0 && !isLocked)
    const isShown = outputState.sent !== undefined && (isProjectorOpen() || panel.isRecovering) && isNeeded
    details.hidden = !isShown
    if (!isShown) {
      details.open = false
      rows = ''
      report('', '')
      return
    }
    const state = JSON.stringify([targets, isLocked])
    if (rows === state) return
    rows = state
    if (unconfirmed.length && feedback.dataset.feedback === 'success') report('', '')
    details.dataset.state = unconfirmed.length ? 'warning' : 'ready'
    heading.textContent = unconfirmed.length
      ? t('待确认：{0}', [joinList(unconfirmed.map(target => target.role))])
      : t('投影屏幕均已确认')
    drawRows(
      list,
      heading,
      targets.map(target => screenRow(target, isLocked, report)),
    )
  })
}

/** A redraw takes the focused button away; the same button gets the focus back, else the heading. */
function drawRows(list: HTMLElement, heading: HTMLElement, rows: readonly HTMLElement[]): void {
  const focused = list.contains(document.activeElement)
    ? (document.activeElement as HTMLElement).dataset.screen
    : undefined
  list.replaceChildren(...rows)
  if (focused === undefined) return
  const again = list.querySelector<HTMLButtonElement>(`button[data-screen="${focused}"]:enabled`)
  ;(again ?? heading).focus({ preventScroll: true })
}

type Report = (message: string, state: FeedbackState) => void

function screenRow(target: ScreenTarget, isLocked: boolean, report: Report): HTMLElement {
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
  const action = connected ? button(t('重试此屏'), () => retryScreen(id, report)) : button(t('投屏设置'), openSettings)
  action.setAttribute('aria-label', `${action.textContent} · ${title}`)
  action.dataset.screen = String(id)
  action.disabled = isLocked
  row.append(action)
  return row
}

async function retryScreen(id: number, report: Report): Promise<void> {
  report(t('正在恢复此屏…'), 'working')
  panel.isRecovering = true
  try {
    const { message, missing } = await recoverProjectionTargets(outputState.sent?.frameId ?? '', [id])
    report(message, missing.length ? 'error' : 'success')
  } catch (error) {
    report(outputError(error), 'error')
  } finally {
    panel.isRecovering = false
  }
}
