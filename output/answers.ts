// Who waits for the screens to answer a frame, and for how long.

import { isShownEverywhere } from './receipts.ts'
import { outputState } from './state.ts'

/** What ends a wait, and the frame that it is for. */
const waits = new Map<() => void, string>()

/** Settles when all screens have answered with the frame, or it is no longer live, at the latest after so long. */
export function waitForAnswers(frameId: string, ms: number): Promise<void> {
  return new Promise(resolve => {
    const end = () => {
      waits.delete(end)
      clearTimeout(timer)
      resolve()
    }
    const timer = setTimeout(end, ms)
    waits.set(end, frameId)
  })
}

/** A screen has answered. */
export function countAnswers(): void {
  const isShown = isShownEverywhere()
  for (const [end, frameId] of waits) if (isShown || frameId !== outputState.sent?.frameId) end()
}
