// The booth's button that puts a page on the screens, and how that went.

import type { PresentationState } from '../../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import type { DeliveryResult } from '../../../common/screens.ts'
import { $, type FeedbackState, setFeedbackState } from '../../../common/ui-actions.ts'

type Send = () => Promise<DeliveryResult>

interface SendingOptions {
  /** At least one screen shows the state. `prior` is where the selection stood before the next line was shown. */
  confirmed(state: PresentationState, prior: PresentationState | undefined): void
  /** The frame on air. */
  liveFrame(): string | undefined
  /** Every screen shows it. */
  isComplete(): boolean
  ended(): void
}

export interface Sending {
  send(state: PresentationState, send: Send, prior?: PresentationState): Promise<void>
  /** Forgets the last outcome: something else is chosen. */
  clear(): void
  /**
   * The report of a fully confirmed send is over as soon as another frame is live, that of missing screens when they
   * have answered after all.
   */
  follow(): void
}

export const reportInBooth = (message: string, state: FeedbackState = '') =>
  setFeedbackState($('#booth-feedback'), message, state)

export function createSending({ confirmed, liveFrame, isComplete, ended }: SendingOptions): Sending {
  const button = $<HTMLButtonElement>('#booth-send')
  const again = $('#booth-send-retry')
  /** Whether the report of the last send no longer holds. */
  let isOver = () => false
  let retry: (() => Promise<void>) | undefined

  function offerRetry(next?: () => Promise<void>): void {
    retry = next
    again.hidden = !next
  }

  function clear(): void {
    offerRetry()
    isOver = () => false
    // What is still under way goes on, and a hint stays.
    if (['success', 'error'].includes($('#booth-feedback').dataset.feedback ?? '')) reportInBooth('')
  }

  async function send(state: PresentationState, deliver: Send, prior?: PresentationState): Promise<void> {
    if (button.disabled) return
    const hadFocus = document.activeElement === button || document.activeElement === again
    button.disabled = true
    clear()
    reportInBooth(t('正在发送画面…'), 'working')
    try {
      const { confirmed: shown, expected, message, missing, retry: next } = await deliver()
      if (shown) confirmed(state, prior)
      if (shown === expected) {
        const frame = liveFrame()
        isOver = () => liveFrame() !== frame
      } else if (shown) isOver = isComplete
      const names = missing.length ? ` · ${t('未确认屏幕：{0}', [missing.join('、')])}` : ''
      reportInBooth(message + names, missing.length ? 'error' : 'success')
      if (next) offerRetry(() => send(state, next, prior))
    } catch (error) {
      reportInBooth(interfaceErrorMessage(error, '上屏失败，请检查投影连接。'), 'error')
      offerRetry(() => send(state, deliver, prior))
    } finally {
      button.disabled = false
      // The browser took the focus from it, and the arrows would move the screens in place of the preview.
      if (hadFocus && document.activeElement === document.body) button.focus({ preventScroll: true })
      ended()
    }
  }

  again.addEventListener('click', () => void retry?.())
  return {
    send,
    clear,
    follow() {
      if (isOver()) clear()
    },
  }
}
