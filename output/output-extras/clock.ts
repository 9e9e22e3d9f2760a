// The projection clock in the corner of the audience screens.
import { element } from '../../common/ui-actions.ts'
import {
  clockKey,
  followSetting,
  normalizeClock,
  type ProjectionClockSettings,
  readProjectionClock,
} from './settings.ts'

const minuteMs = 60_000

/**
 * Padding keeps the time at five characters, so that each index matches its slot in the clock.
 */
function localTime(): string {
  const now = new Date()
  return [now.getHours(), now.getMinutes()].map(part => String(part).padStart(2, '0')).join(':')
}

/** Runs the clock for the life of the page; a notice at the top of the page moves it down. */
export function startProjectionClock(clock: HTMLTimeElement, notice: HTMLElement): void {
  const slots = Array.from('00:00', character =>
    character === ':' ? document.createTextNode(character) : element('span', 'projection-clock-digit', character),
  )
  clock.replaceChildren(...slots)

  const render = (settings: ProjectionClockSettings) => {
    const wasVisible = !clock.hidden
    clock.hidden = !settings.visible
    if (!settings.visible) return
    const time = localTime()
    // dateTime holds the time last drawn; ticks within the same minute leave the digits alone.
    // While hidden it goes stale, and the next showing catches up without marking digits.
    if (clock.dateTime !== time) {
      for (const [index, slot] of slots.entries()) {
        if (slot instanceof Text || slot.textContent === time[index]) continue
        const digit = element('span', 'projection-clock-digit', time[index])
        digit.classList.toggle('is-updating', wasVisible)
        slot.replaceWith(digit)
        slots[index] = digit
      }
      clock.dateTime = time
    }
    clock.dataset.size = settings.size
  }

  let timer = 0
  const tick = () => {
    // Focus and visibility changes call tick too; without this, each would start one more chain of
    // timers.
    clearTimeout(timer)
    render(readProjectionClock())
    // Aims at the next whole minute instead of a fixed interval, so delays do not add up: at 40 s
    // past, it waits 20 000 ms.
    timer = window.setTimeout(tick, minuteMs - (Date.now() % minuteMs))
  }
  tick()
  window.addEventListener('focus', tick)
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') tick()
  })
  // Draws the announced value at once instead of waiting up to a minute for the next tick.
  followSetting(clockKey, value => render(normalizeClock(value)))
  new ResizeObserver(() => {
    clock.style.setProperty('--notice-height', `${notice.offsetHeight}px`)
  }).observe(notice)
}
