// The lines of a countdown: the message, the clock and the reminder. They move on by themselves, one timer for
// each face, which wakes when the second changes.
import type { CountdownFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { element, screenText, writeHidden, writeText } from '../../common/ui-actions.ts'
import { createClock } from './clock.ts'
import { countdownLeftMs, hasHours, secondsUntil } from './timing.ts'

export const usualReminder = '请将手机关机或调至静音，谢谢配合。'

/** A timer may fire a moment early: the second has not changed then, and is waited for again. */
const shortestPauseMs = 16

export interface Face {
  /** Goes on with a newer frame of the same run. */
  update(state: CountdownFrame): void
  stop(): void
}

export function createFace(scene: HTMLElement, lines: HTMLElement): Face {
  const message = element('p', 'countdown-message')
  const digits = element('div', 'countdown-digits')
  digits.role = 'timer'
  const reminder = element('p', 'countdown-reminder')
  lines.replaceChildren(message, digits, reminder)

  let timer: ReturnType<typeof setTimeout> | undefined
  let showsHours: boolean | undefined
  let paint = (_remaining: number) => {}

  function tick(state: CountdownFrame): void {
    const { endAt, pausedMs, text, finish, showReminder } = state
    const leftMs = countdownLeftMs(state, Date.now())
    const remaining = secondsUntil(leftMs, 0)
    const isFinished = remaining === 0 && endAt !== undefined
    writeText(message, screenText(isFinished ? finish : text))
    writeHidden(digits, isFinished)
    writeHidden(reminder, isFinished || !showReminder)
    paint(remaining)
    scene.classList.toggle('countdown-finished', isFinished)
    if (remaining === 0 || endAt === undefined || pausedMs) return
    timer = setTimeout(() => tick(state), Math.max(shortestPauseMs, leftMs % 1000 || 1000))
  }

  return {
    update(state) {
      clearTimeout(timer)
      writeText(reminder, screenText(state.reminder || t(usualReminder)))
      const hours = hasHours(state, Date.now())
      if (hours !== showsHours) paint = createClock(digits, hours)
      showsHours = hours
      tick(state)
    },
    stop: () => clearTimeout(timer),
  }
}
