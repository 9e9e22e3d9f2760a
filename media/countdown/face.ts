// The lines of a countdown: the message, the clock and the reminder. They move on by themselves, one timer for
// each face, which wakes when the second changes.
import type { CountdownFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { atNextSecond, element, screenText, writeHidden, writeText } from '../../common/ui-actions.ts'
import { createClock } from './clock.ts'
import { hasHours, readCountdown } from './timing.ts'

export const usualReminder = '请将手机关机或调至静音，谢谢配合。'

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

  let endWait = () => {}
  let showsHours: boolean | undefined
  let paint = (_remaining: number) => {}

  function tick(state: CountdownFrame): void {
    const { text, seconds, isOver, runningMs } = readCountdown(state)
    writeText(message, screenText(text))
    writeHidden(digits, isOver)
    writeHidden(reminder, isOver || !state.showReminder)
    paint(seconds)
    scene.classList.toggle('countdown-finished', isOver)
    endWait = atNextSecond(runningMs, () => tick(state))
  }

  return {
    update(state) {
      endWait()
      writeText(reminder, screenText(state.reminder || t(usualReminder)))
      const hours = hasHours(state, Date.now())
      if (hours !== showsHours) paint = createClock(digits, hours)
      showsHours = hours
      tick(state)
    },
    stop: () => endWait(),
  }
}
