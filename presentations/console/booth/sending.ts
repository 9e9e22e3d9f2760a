// The booth's button that puts a page on the screens, and how that went.

import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import type { DeliveryResult } from '../../../common/screens.ts'
import { followed, whenChanged } from '../../../common/signals.ts'
import {
  $,
  deliveryMessage,
  type FeedbackState,
  Refusal,
  rememberFocus,
  sayIfSlow,
  setFeedbackState,
} from '../../../common/ui-actions.ts'

type Send = () => Promise<DeliveryResult>

interface SendingOptions {
  /** The live frame. */
  liveFrame(): string | undefined
  /** Every screen shows it. */
  isComplete(): boolean
}

export interface Sending {
  send(send: Send): Promise<void>
  /** Forgets the last outcome: something else is chosen. */
  clear(): void
  /** Says something until it no longer holds. */
  hint(message: string, isOver: () => boolean): void
}

export const reportInBooth = (message: string, state: FeedbackState = '') =>
  setFeedbackState($('#booth-feedback'), message, state)

export function createSending({ liveFrame, isComplete }: SendingOptions): Sending {
  const button = $<HTMLButtonElement>('#booth-send')
  const again = $('#booth-send-retry')
  const line = $('#booth-feedback')
  /** What the line says until it is over, unless somebody else has written there meanwhile. */
  const last = followed<{ text: string; isOver: (() => boolean) | undefined }>({ text: '', isOver: undefined })
  let retry: Send | undefined
  let isSending = false

  function offerRetry(next?: Send): void {
    retry = next
    again.hidden = !next
  }

  function keepUntil(isOver: () => boolean): void {
    last.text = line.textContent
    last.isOver = isOver
  }

  function clear(): void {
    offerRetry()
    // What is still under way goes on, and a hint stays.
    if (!['success', 'error'].includes(line.dataset.feedback ?? '')) return
    last.isOver = undefined
    reportInBooth('')
  }

  /**
   * The report of a fully confirmed send is over as soon as another frame is live, that of missing screens when they
   * have answered after all.
   */
  function report(result: DeliveryResult): void {
    const { confirmed, expected, missing, retry } = result
    reportInBooth(deliveryMessage(result), missing.length ? 'error' : 'success')
    offerRetry(retry)
    const frame = liveFrame()
    if (confirmed === expected) keepUntil(() => liveFrame() !== frame)
    else if (confirmed) keepUntil(isComplete)
  }

  async function send(deliver: Send): Promise<void> {
    if (isSending) return
    isSending = true
    last.isOver = undefined
    const giveFocusBack = rememberFocus()
    const tellSlow = () => {
      button.disabled = true
      offerRetry()
      reportInBooth(t('正在发送画面…'), 'working')
    }
    try {
      report(await sayIfSlow(deliver(), tellSlow))
    } catch (error) {
      reportInBooth(interfaceErrorMessage(error, '上屏失败，请检查投影连接。'), 'error')
      offerRetry(error instanceof Refusal ? undefined : deliver)
    }
    isSending = false
    button.disabled = false
    // Without it the arrows would move the screens in place of the preview.
    giveFocusBack(button)
  }

  again.addEventListener('click', () => {
    if (retry) void send(retry)
  })
  whenChanged(
    () => last.isOver?.() ?? false,
    isOver => {
      if (!isOver) return
      last.isOver = undefined
      if (line.textContent !== last.text) return
      offerRetry()
      reportInBooth('')
    },
  )
  return {
    send,
    clear,
    hint(message, isOver) {
      reportInBooth(message)
      keepUntil(isOver)
    },
  }
}
