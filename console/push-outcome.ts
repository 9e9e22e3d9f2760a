// The outcome of a push: the line under its button, with a retry for what did not reach every screen.

import { t } from '../common/i18n.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { whenChanged } from '../common/signals.ts'
import { $, deliveryMessage, Refusal, rememberFocus, sayIfSlow } from '../common/ui-actions.ts'
import { outcomeText } from '../output/confirmation.ts'
import { displayFeedback, outputError } from '../output/desktop-windows.ts'
import { intendedTargets, isShownEverywhere } from '../output/receipts.ts'
import { outputBusy } from '../output/state.ts'
import { shell } from './shell-state.ts'

type Send = () => Promise<DeliveryResult>

let storedRetry: (() => Promise<void>) | undefined
/** The reported push has not reached every screen. */
let isIncomplete = false
/** Without arguments it clears the outcome of the last push. */
export function setPreviewDeliveryFeedback(
  message = '',
  retry?: () => Promise<void>,
  state: 'working' | 'success' | 'error' = 'error',
): void {
  storedRetry = retry
  isIncomplete = false
  $('#push-retry').hidden = !retry
  displayFeedback(message, state)
}

/** A slow screen can follow after the push was reported as incomplete, or after its window was rebuilt. */
export function followLateScreens(): void {
  whenChanged(
    () => !outputBusy() && isShownEverywhere(),
    isComplete => {
      if (!isComplete || !isIncomplete) return
      const { length } = intendedTargets()
      setPreviewDeliveryFeedback(outcomeText(length, length), undefined, 'success')
    },
  )
}

export const retryPush = (): Promise<void> | undefined => storedRetry?.()

/** Counts the sends: the outcome of one that another has followed is old. */
let sends = 0

/** Runs one send with its feedback. */
export async function sendPreview(send: Send): Promise<void> {
  if (outputBusy()) return
  const { mode } = shell
  const giveFocusBack = rememberFocus()
  const own = ++sends
  // The operator may have gone on to another mode, whose line says nothing about this push.
  const isTold = () => shell.mode === mode && sends === own
  const report = (message: string, retry?: Send, state?: 'success' | 'error') => {
    if (isTold()) setPreviewDeliveryFeedback(message, retry && (() => sendPreview(retry)), state)
  }
  const tellSlow = () => {
    if (isTold()) setPreviewDeliveryFeedback(t('正在发送画面…'), undefined, 'working')
  }
  try {
    const result = await sayIfSlow(send(), tellSlow)
    const { confirmed, missing, retry } = result
    report(deliveryMessage(result), retry, missing.length ? 'error' : 'success')
    if (confirmed && missing.length && isTold()) isIncomplete = true
  } catch (error) {
    report(outputError(error), error instanceof Refusal ? undefined : send, 'error')
  }
  giveFocusBack($('#push'))
}
