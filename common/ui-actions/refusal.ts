// A refusal that the operator can lift leads on itself: the button below its message does so, and then tries again.

import { t } from '../i18n.ts'
import { writeText } from './write.ts'

export class Refusal extends Error {
  /** On the button. */
  readonly way: string
  /** Lifts the refusal. */
  readonly lift: () => Promise<unknown>

  constructor(message: string, way: string, lift: () => Promise<unknown>) {
    super(message)
    this.way = way
    this.lift = lift
  }
}

/** Names the button for what has failed, and answers what a press on it begins. */
export function offerAgain<T>(button: HTMLElement, action: () => Promise<T>, error?: unknown): () => Promise<T> {
  const refusal = error instanceof Refusal ? error : undefined
  writeText(button, refusal?.way ?? t('重试本项'))
  if (!refusal) return action
  return async () => {
    await refusal.lift()
    return action()
  }
}
