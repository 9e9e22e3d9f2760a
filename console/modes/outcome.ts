// Follows pictures that are drawn asynchronously: a score, a slide or a film may still load, or can't be shown.

import { change, followed } from '../../common/signals.ts'

export type Outcome = 'loading' | 'ready' | 'failed'

export interface Outcomes {
  /** Of the picture that the key stands for. */
  of(key: string): Outcome
  /** Only the newest drawing says something about the preview. */
  follow(key: string, drawing: Promise<boolean>): void
  fail(key: string): void
}

export function createOutcomes(): Outcomes {
  const last = followed<{ key: string; outcome: Outcome }>({ key: '', outcome: 'loading' })
  let newest: Promise<boolean> | undefined
  return {
    of: key => (last.key === key ? last.outcome : 'loading'),
    follow(key, drawing) {
      newest = drawing
      const settle = (isReady: boolean) => {
        if (newest === drawing) change(last, { key, outcome: isReady ? 'ready' : 'failed' })
      }
      drawing.then(settle, () => settle(false))
    },
    fail: key => change(last, { key, outcome: 'failed' }),
  }
}
