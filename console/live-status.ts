// The output status in the top bar and its popover.

import type { LiveState } from '../common/frames/live-state.ts'
import { t } from '../common/i18n.ts'
import { drawn, whenChanged } from '../common/signals.ts'
import { $, writeHidden, writeIcon, writeText } from '../common/ui-actions.ts'
import { displayFeedback, outputError, requestDesktop } from '../output/desktop-windows.ts'
import { dropLostFrame } from '../output/live-store.ts'
import { followLostScreens, lostScreens, refuseWithoutScreens, screenNews } from '../output/lost-screens.ts'
import { awaitsScreens, frameReceiptCount, intendedTargets, pictureSize } from '../output/receipts.ts'
import { connectionText, type OutputStatusText, outputStatusText } from '../output/screen-status.ts'
import { screens } from '../output/screens.ts'
import { reopenSession } from '../output/session.ts'
import { isProjectorOpen, outputBusy, outputState } from '../output/state.ts'
import { syncPresentationAudio } from '../presentations/pages.ts'
import { frameLabel } from '../stage/stage.ts'
import { runMediaCommand } from './modes/presentation.ts'

/** The previews have the shape of one screen, and their texts its line breaks. */
function syncPreviewShape(): void {
  const size = pictureSize()
  const shape = {
    '--projection-ratio': size ? String(size.width / size.height) : '',
    '--screen-width': size ? `${size.width}px` : '',
  }
  const places = ['preview', 'preview-frame', 'countdown-background-preview', 'countdown-preview-frame', 'output-tools']
  for (const id of places) {
    const { style } = $(`#${id}`)
    for (const [name, value] of Object.entries(shape)) {
      if (style.getPropertyValue(name) !== value) style.setProperty(name, value)
    }
  }
}

function renderConnection(): void {
  const { version } = outputState.desktopState
  writeText($('#console-version'), version ? t('版本 {0}', [version]) : '')
  writeHidden($('#console-version'), !version)
  const { isOpen, isMissing, label, shortLabel, button, usable } = connectionText(outputState.desktopState)
  const news = screenNews()
  const badge = $('#connection')
  badge.classList.toggle('on-air', isOpen)
  badge.dataset.state = news.state || (isMissing ? 'lost' : '')
  badge.title = news.text || label
  writeText($('#connection-label'), news.text || label)
  writeText($('#connection-short'), news.text || shortLabel)
  const line = $('#output-monitor-connection')
  writeText(line, label)
  writeHidden(line, !isOpen)
  const toggle = $<HTMLButtonElement>('#open-projector')
  toggle.setAttribute('aria-label', button)
  writeIcon($('#open-projector-icon'), isOpen ? 'minimize' : 'screen')
  toggle.title = `${button} · ${label}`
  toggle.disabled = !usable
  // The badge can only open the output windows. Only the icon minimises them.
  badge.toggleAttribute('data-opens', usable && !isOpen)
  if (usable && !isOpen) badge.setAttribute('for', toggle.id)
  else badge.removeAttribute('for')
}

/** The connection button and the popover's action: shows the output windows, or puts them away. */
export async function toggleProjectionWindow(): Promise<void> {
  const line = $('#projection-window-feedback')
  displayFeedback('', '', line)
  const isOpen = isProjectorOpen()
  try {
    if (!isOpen) {
      // Asked before the session and its frame are touched.
      refuseWithoutScreens()
      reopenSession()
      // The windows open all the same when the library can't answer.
      await dropLostFrame().catch(() => {})
    }
    await requestDesktop(isOpen ? 'minimize' : 'show')
  } catch (error) {
    displayFeedback(outputError(error), 'error', line)
  }
}

function describeContent(live: LiveState): string {
  if (live.kind !== 'presentation') return frameLabel(live)
  const parts = [t('第 {0} 页', [live.page]), live.title]
  if ((live.step ?? 1) > 1) parts.push(t('第 {0} 步', [live.step]))
  return parts.filter(Boolean).join(' · ')
}

/** How many screens show the frame, of those that are to show it. */
function countScreens(): { shown: number; intended: number } {
  const intended = intendedTargets()
  return { shown: frameReceiptCount(screens.sent()?.frameId, intended), intended: intended.length }
}

function projectionOutputStatus(): OutputStatusText {
  return outputStatusText({
    desktopState: outputState.desktopState,
    live: screens.sent(),
    ...countScreens(),
    delivering: outputBusy(),
    describe: describeContent,
  })
}

function renderOutputStatus(): void {
  const trigger = $('#show-live')
  // While the screens take their usual time to answer, a status without a warning stays without one.
  const isCalm = awaitsScreens() && trigger.dataset.state !== 'warning'
  if (isCalm && trigger.dataset.state === 'live') return
  const { state: found, status, action, content } = projectionOutputStatus()
  const state = isCalm ? 'idle' : found
  const label = state === 'live' ? t('正在上屏') : t('当前投影')
  writeText(trigger, label)
  trigger.title = `${label} · ${content || status}`
  trigger.dataset.state = state
  // The count shows only beside a warning, and not while a delivery still waits for answers.
  const { shown, intended } = countScreens()
  writeText($('#connection-shown'), t('{0}/{1} 块屏幕', [shown, intended]))
  writeHidden($('#connection-shown'), state !== 'warning' || outputBusy())
  $('#output-monitor').dataset.state = state
  $('#output-monitor-state').dataset.state = state
  writeText($('#output-monitor-state'), status)
  const line = $('#output-monitor-content')
  writeText(line, content)
  writeHidden(line, !content)
  const button = $<HTMLButtonElement>('#output-monitor-action')
  writeHidden(button, !action)
  if (!action) return
  button.dataset.action = action
  writeText(button, { settings: t('投屏设置'), resume: t('恢复投影'), open: t('打开投影') }[action])
}

/** The sound of what the screens show comes from the console. */
function followSound(): void {
  whenChanged(screens.shown, shown => {
    syncPresentationAudio(shown?.kind === 'presentation' ? shown : undefined, runMediaCommand)
  })
}

/** From now on the top bar and its popover follow the screens. */
export function setupLiveStatus(): void {
  drawn(syncPreviewShape)
  drawn(renderConnection)
  drawn(renderOutputStatus)
  followSound()
  followLostScreens()
  // What the connection button was refused for is over.
  whenChanged(lostScreens, lost => {
    if (!lost) displayFeedback('', '', $('#projection-window-feedback'))
  })
}
