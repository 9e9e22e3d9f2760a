// Ends the projection session: the windows close, what still plays stops, and the last frame stays stored.
import { shell } from '../console/shell-state.ts'
import { $ } from '../console/ui-actions.ts'
import { t } from '../desktop/i18n.ts'
import { displayFeedback, outputError, requestDesktop } from './desktop-windows.ts'
import { deliveryEnd, syncOutputControls } from './lock.ts'
import { setPreviewDeliveryFeedback } from './push.ts'
import { closeSession } from './session.ts'

/**
 * Waits for a running delivery to settle before it asks for the close, since that delivery could
 * still open windows or put its previous frame back. Throws when a window stays open.
 */
export async function endScene(): Promise<void> {
  const button = $<HTMLButtonElement>('#end-scene')
  shell.endingScene = true
  button.disabled = true
  syncOutputControls()
  try {
    // A waiting delivery sees the end, puts its previous frame back and settles.
    await deliveryEnd()
    const state = await requestDesktop('close')
    // Nothing below runs unless all windows are gone, so a failed close leaves the sound, the
    // background and the session as they were.
    if (state.visible.length || state.status !== 'closed') throw new Error(t('仍有投影窗口打开，请重试。'))
    shell.liveAssistant?.stopAssistantVideo()
    shell.mediaWorkspace?.stopBackground()
    shell.countdownSound?.stop()
    shell.liveAssistant?.end()
    setPreviewDeliveryFeedback()
    closeSession()
  } finally {
    shell.endingScene = false
    button.disabled = false
    syncOutputControls()
  }
}

export function setupEndScene(): void {
  const dialog = $<HTMLDialogElement>('#end-scene-dialog')
  const alert = $('#end-scene-feedback')
  const open = () => {
    // A dialog left with Escape keeps its old return value, so an earlier `end` would end the
    // session again.
    dialog.returnValue = ''
    dialog.showModal()
  }
  $('#end-scene').addEventListener('click', () => {
    // Cleared here and not in `open`, which also brings the dialog back after a failure, with the
    // reason in it.
    displayFeedback('', '', alert)
    open()
  })
  dialog.addEventListener('close', async () => {
    if (dialog.returnValue !== 'end' || shell.endingScene) return
    try {
      await endScene()
    } catch (error) {
      displayFeedback(outputError(error), 'error', alert)
      open()
    }
  })
}
