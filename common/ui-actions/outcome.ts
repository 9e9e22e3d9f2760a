// How a sending to the screens went: told in the line beside the button that began it, with a retry for what has not
// arrived.

import { interfaceErrorMessage, t } from '../i18n.ts'
import type { DeliveryResult } from '../screens.ts'
import { change, followed, whenChanged } from '../signals.ts'
import { deliveryMessage } from './delivery-message.ts'
import type { FeedbackState } from './dom.ts'
import { rememberFocus } from './focus.ts'
import { actionIcon } from './icon-marks.ts'
import { sayIfSlow } from './slow-work.ts'
import { writeText } from './write.ts'

type Send = () => Promise<DeliveryResult>

/** How long something holds, and what follows it. */
interface Term {
  isOver?: () => boolean
  /** By default the line is empty then. */
  whenOver?: () => void
}

/** The operator has sent something else meanwhile, or ended the session: that is no failure. */
export class Overtaken extends Error {}

/** What stands in the way of a sending, and can be ended by one more press. */
export class Refusal extends Error {
  /** Says on the button what it does besides sending. */
  readonly way: string
  readonly lift: () => Promise<unknown>
  /** It no longer stands in the way, or the operator has gone on to something else. */
  readonly isOver: () => boolean

  constructor(message: string, way: string, { lift, isOver }: Pick<Refusal, 'lift' | 'isOver'>) {
    super(message)
    this.way = way
    this.lift = lift
    this.isOver = isOver
  }
}

interface OutcomeOptions {
  /** Gets the focus when what was pressed can't have it back. */
  fallback: HTMLElement
  line: HTMLElement
  again: HTMLElement
  write(message: string, state: FeedbackState): void
  /** For a failure that has no words. */
  failure: string
  isBusy(): boolean
  /** Where the operator is: elsewhere an outcome says nothing. */
  place?(): unknown
  termOf(result: DeliveryResult): Term
  /** The sending takes its time. */
  setSlow?(isSlow: boolean): void
}

interface Report extends Term {
  /** Of the button beside the line. */
  retry?: Send
  label?: string
}

export interface Outcome {
  send(deliver: Send): Promise<void>
  /** Without a message it forgets the last outcome. */
  tell(message?: string, state?: FeedbackState, report?: Report): void
}

export function createOutcome(options: OutcomeOptions): Outcome {
  const { fallback, line, again, write, failure, isBusy, place = () => undefined, termOf, setSlow } = options
  const told = followed<Term & { text: string }>({ text: '', isOver: undefined, whenOver: undefined })
  let storedRetry: Send | undefined
  /** Counts the sendings: the outcome of one that another has followed is old. */
  let sends = 0

  function tell(message = '', state: FeedbackState = '', { retry, label, isOver, whenOver }: Report = {}): void {
    storedRetry = retry
    again.hidden = !retry
    writeText(again, label ?? t('重试本项'))
    if (again.dataset.actionIcon) actionIcon(again, label ? 'send' : again.dataset.actionIcon)
    write(message, state)
    change(told, { text: message, isOver, whenOver })
  }

  async function send(deliver: Send): Promise<void> {
    if (isBusy()) return
    const own = ++sends
    const origin = place()
    const report: typeof tell = (...outcome) => {
      if (own === sends && place() === origin) tell(...outcome)
    }
    const giveFocusBack = rememberFocus()
    const tellSlow = () => {
      setSlow?.(true)
      report(t('正在发送画面…'), 'working')
    }
    try {
      const result = await sayIfSlow(deliver(), tellSlow)
      const { missing, retry } = result
      report(deliveryMessage(result), missing.length ? 'error' : 'success', { retry, ...termOf(result) })
    } catch (error) {
      if (error instanceof Refusal) {
        // Its words are translated, and may name a screen in another language.
        const { message, way: label, lift, isOver } = error
        const retry = async () => {
          await lift()
          return deliver()
        }
        report(message, 'error', { retry, label, isOver })
      } else if (error instanceof Overtaken) report()
      else report(interfaceErrorMessage(error, failure), 'error', { retry: deliver })
    }
    setSlow?.(false)
    giveFocusBack(fallback)
  }

  again.addEventListener('click', () => {
    if (storedRetry) void send(storedRetry)
  })
  whenChanged(
    () => told.isOver?.() ?? false,
    isOver => {
      if (!isOver) return
      // Somebody else may have written there meanwhile.
      if (line.textContent === told.text) (told.whenOver ?? tell)()
      else told.isOver = undefined
    },
  )
  return { send, tell }
}
