// Ends the projection session: the windows close, what still plays stops, and the last frame stays stored.

import { t } from '../common/i18n.ts'
import { $, answerOf, isFocusLost } from '../common/ui-actions.ts'
import { deliveryEnd } from '../output/confirmation.ts'
import { controlDesktop, displayFeedback, outputError, requestDesktop } from '../output/desktop-windows.ts'
import { closeSession, followDay } from '../output/session.ts'
import { outputState } from '../output/state.ts'
import { takeBackPrepared } from './project.ts'
import { setPreviewDeliveryFeedback } from './push.ts'
import { consoleState } from './state.ts'
import { stopAssistantVideo } from './workspaces/assistant/clips.ts'

async function endScene(): Promise<void> {
  const button = $<HTMLButtonElement>('#end-scene')
  outputState.endingScene = true
  button.disabled = true
  takeBackPrepared()
  try {
    // A waiting delivery sees the end, puts its previous frame back and settles.
    await deliveryEnd()
    const state = await requestDesktop('close')
    if (state.visible.length || state.status !== 'closed') throw new Error(t('仍有投影窗口打开，请重试。'))
    stopAssistantVideo()
    consoleState.mediaWorkspace.stopBackground()
    consoleState.countdownSound.stop()
    consoleState.liveAssistant.end()
    setPreviewDeliveryFeedback()
    closeSession()
  } finally {
    // Whatever was asked for meanwhile would open the screens again.
    takeBackPrepared()
    outputState.endingScene = false
    button.disabled = false
  }
}

/** After a start: leaves behind a list at its end, and a session of another day. */
export async function endFormerSession(): Promise<void> {
  await Promise.all([controlDesktop('status'), consoleState.liveAssistant.ready])
  setInterval(followDay, 1000)
  // By the host's answer: when reloaded, the console finds its screens in use.
  if (outputState.desktopState.status === 'closed') {
    consoleState.liveAssistant.leaveEnd()
    followDay()
  }
  // The workbench may have been left open.
  consoleState.liveAssistant.revealPlace()
}

export function setupEndScene(): void {
  const alert = $('#end-scene-feedback')
  async function ask(): Promise<void> {
    if ((await answerOf($('#end-scene-dialog'))) !== 'end' || outputState.endingScene) return
    try {
      await endScene()
      // The button that was pressed is gone, and the one that opens the windows must not follow from a second press.
      if (isFocusLost() || document.activeElement === $('#end-scene')) $('#show-live').focus()
    } catch (error) {
      displayFeedback(outputError(error), 'error', alert)
      await ask()
    }
  }
  $('#end-scene').addEventListener('click', () => {
    displayFeedback('', '', alert)
    void ask()
  })
}
