// One thread draws the console and hears the screens. What a frame changes in the console is therefore drawn once
// the screens have answered.

import { aside } from './changes.ts'
import { isShownEverywhere } from './receipts.ts'

/** The console does not wait longer for a slow screen. */
const patienceMs = 50

const waiting = new Set<() => void>()
/** Ends the wait of the running delivery. */
let endWait: (() => void) | undefined
let timer: ReturnType<typeof setTimeout> | undefined

/** Runs `draw` when all screens have answered the live frame, at the latest after a moment; asked for again before that, once. */
export function afterAnswers(draw: () => void): void {
  waiting.add(draw)
  timer ??= setTimeout(drawWaiting, patienceMs)
}

/** Settles when all screens have answered the live frame, at the latest after so many milliseconds. */
export function waitForAnswers(ms: number): Promise<void> {
  return new Promise(resolve => {
    endWait = resolve
    setTimeout(resolve, ms)
  })
}

/** A screen has answered. */
export function countAnswers(): void {
  if (!isShownEverywhere()) return
  endWait?.()
  if (timer === undefined) return
  clearTimeout(timer)
  timer = setTimeout(drawWaiting)
}

function drawWaiting(): void {
  timer = undefined
  const draws = [...waiting]
  waiting.clear()
  for (const draw of draws) aside(draw)
}
