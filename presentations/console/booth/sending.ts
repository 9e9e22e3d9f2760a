// The booth's button that puts a page on the screens, and how that went.

import type { DeliveryResult } from '../../../common/screens.ts'
import { $, createOutcome, type FeedbackState, type Outcome, setFeedbackState } from '../../../common/ui-actions.ts'

interface SendingOptions {
  /** The live frame. */
  liveFrame(): string | undefined
  /** Every screen shows it. */
  isComplete(): boolean
}

export interface Sending extends Pick<Outcome, 'send'> {
  /** Forgets the last outcome: something else is chosen. */
  clear(): void
  /** Says something until it no longer holds. */
  hint(message: string, isOver: () => boolean): void
}

export const reportInBooth = (message: string, state: FeedbackState = '') =>
  setFeedbackState($('#booth-feedback'), message, state)

export function createSending({ liveFrame, isComplete }: SendingOptions): Sending {
  const button = $<HTMLButtonElement>('#booth-send')
  const line = $('#booth-feedback')
  let isSending = false

  const { send, tell } = createOutcome({
    // A second Enter on a retry that has gone sends nothing.
    fallback: $('#booth-title'),
    line,
    again: $('#booth-send-retry'),
    write: reportInBooth,
    failure: '上屏失败，请检查投影连接。',
    isBusy: () => isSending,
    // A full success is told until another frame is live, missing screens until they have answered after all.
    termOf({ confirmed, expected }) {
      const frame = liveFrame()
      if (confirmed === expected) return { isOver: () => liveFrame() !== frame }
      return confirmed ? { isOver: isComplete } : {}
    },
    setSlow(isSlow) {
      button.disabled = isSlow
    },
  })

  async function whileSending(deliver: () => Promise<DeliveryResult>): Promise<DeliveryResult> {
    isSending = true
    try {
      return await deliver()
    } finally {
      isSending = false
    }
  }

  return {
    send: deliver => send(() => whileSending(deliver)),
    clear() {
      // What is still under way goes on, and a hint stays.
      if (['success', 'error'].includes(line.dataset.feedback ?? '')) tell()
    },
    hint: (message, isOver) => tell(message, '', { isOver }),
  }
}
