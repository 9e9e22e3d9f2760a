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
  const isRefused = error instanceof Refusal
  writeText(button, isRefused ? error.way : t('重试本项'))
  if (!isRefused) return action
  return async () => {
    try {
      // What is wanted by now may need nothing to be lifted.
      return await action()
    } catch (again) {
      if (!(again instanceof Refusal)) throw again
      await again.lift()
      return action()
    }
  }
}
