// The part of the countdown editor that says how long a countdown runs, or until when.
import { t } from '../../common/i18n.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { countdownTarget, lengthText, nextClockTime, type Timing } from './timing.ts'

export interface TimingFields {
  fill(timing: Partial<Timing>): void
  /** Both ways, whichever counts. */
  read(): Timing
  /** For the preview: a clock that stands at 0 where the time is no time. */
  readValid(): Timing
  /** Shows the fields that count, and what follows from them now. */
  refresh(): void
}

/**
 * Stands in for whatever a new task lacks: ten minutes (600 s) as the length, and 10:10 should the
 * kind be switched to a time of day.
 */
const usual: Timing = { timing: 'duration', seconds: 600, clock: '10:10' }
const minuteMs = 60_000

/** Also of a disabled field, whose limits the browser does not watch. */
function wholeNumber({ valueAsNumber: value, min, max }: HTMLInputElement): number | undefined {
  // An empty field gives NaN, which `isInteger` turns down. The field needs its `max`: without one
  // `Number('')` makes the limit 0. As 0 is a valid answer, callers compare with `undefined` and
  // don't test for truth.
  return Number.isInteger(value) && value >= Number(min) && value <= Number(max) ? value : undefined
}

const twoDigits = (value: number): string => String(value).padStart(2, '0')

function clockHint(clock: string | undefined): string {
  if (!clock) return t('请填写有效的时刻，例如 10 时 10 分。')
  const now = Date.now()
  // The target and the distance are taken from one `now`, so they agree. An end 69.5 minutes away
  // is floored to 69, which reads as 1 hour and 9 minutes.
  const endAt = nextClockTime(clock, now)
  const minutes = Math.floor((endAt - now) / minuteMs)
  const left = minutes ? lengthText([Math.floor(minutes / 60), ' 小时'], [minutes % 60, ' 分钟']) : t('不到 1 分钟')
  return t('{0}，距现在 {1}。', [countdownTarget({ timing: 'clock', seconds: 0, clock, endAt }, now), left])
}

/** `changed` hears of the buttons; what is typed announces itself. */
export function setupTimingFields(changed: () => void): TimingFields {
  const kind = $<HTMLSelectElement>('#countdown-kind')
  const field = (name: string) => $<HTMLInputElement>(`#countdown-${name}`)
  const minutes = field('minutes')
  const seconds = field('seconds')
  const hour = field('clock-hour')
  const minute = field('clock-minute')
  const lengths = [...document.querySelectorAll<HTMLButtonElement>('#countdown-duration-shortcuts > button')]
  const clocks = [...document.querySelectorAll<HTMLButtonElement>('#countdown-clock-shortcuts > [data-clock]')]
  /** What the fields began with: its time of day stands in for one that is no time. */
  let filled = usual

  function readClock(): string | undefined {
    const parts = [hour, minute].map(wholeNumber)
    // Looks for `undefined`, since hour 0 counts: 0 and 5 give "00:05". One bad part makes the
    // whole time invalid.
    return parts.includes(undefined) ? undefined : parts.map(part => twoDigits(part!)).join(':')
  }

  function writeClock(clock: string): void {
    // An empty text leaves both fields empty.
    const [hours = '', rest = ''] = clock.split(':')
    hour.value = hours
    minute.value = rest
  }

  for (const each of lengths) {
    each.addEventListener('click', () => {
      minutes.value = each.dataset.minutes ?? ''
      // A value set by script fires no input event, hence the call of `changed` below.
      seconds.value = '0'
      changed()
    })
  }
  for (const each of clocks) {
    each.addEventListener('click', () => {
      writeClock(each.dataset.clock ?? '')
      changed()
    })
  }
  $('#countdown-clock-next-hour').addEventListener('click', () => {
    // The remainder carries the last hour over midnight: at 23:40, (23 + 1) % 24 gives "00:00".
    writeClock(`${twoDigits((new Date().getHours() + 1) % 24)}:00`)
    changed()
  })
  for (const part of [hour, minute]) {
    // Waits until the field is left; padding "1" to "01" during typing would get in the way of
    // "10".
    part.addEventListener('blur', () => {
      const value = wholeNumber(part)
      if (value !== undefined) part.value = twoDigits(value)
    })
  }

  // Never fails: a bad minute or second counts as 0, and a bad time of day gives way to the one in
  // `filled`.
  const read = (): Timing => ({
    timing: kind.value as Timing['timing'],
    seconds: (wholeNumber(minutes) ?? 0) * 60 + (wholeNumber(seconds) ?? 0),
    clock: readClock() ?? filled.clock,
  })

  return {
    fill(timing) {
      // A new object, so the next line changes neither the task nor `usual`.
      filled = { ...usual, ...timing }
      filled.clock ||= usual.clock
      kind.value = filled.timing
      // The reverse of `read`: 605 seconds become 10 and 5, and 10 * 60 + 5 gives 605 again. Hours
      // stay in the minutes.
      minutes.valueAsNumber = Math.floor(filled.seconds / 60)
      seconds.valueAsNumber = filled.seconds % 60
      writeClock(filled.clock)
    },
    read,
    readValid() {
      // Only the pair that counts is checked; a fault in the other doesn't stop the preview.
      const parts = kind.value === 'clock' ? [hour, minute] : [minutes, seconds]
      const isValid = parts.every(part => wholeNumber(part) !== undefined)
      return isValid ? read() : { ...read(), timing: 'duration', seconds: 0 }
    },
    refresh() {
      const isClock = kind.value === 'clock'
      for (const [group, counts] of [
        ['duration', !isClock],
        ['clock', isClock],
      ] as const) {
        const fields = $<HTMLFieldSetElement>(`#countdown-${group}-fields`)
        // Disabling keeps the browser from validating fields that don't count. Script can still
        // read them, which `read` relies on.
        fields.hidden = fields.disabled = !counts
      }
      const clock = readClock()
      for (const each of lengths) {
        // Minutes are compared as text, seconds as a number: "00" seconds still match, "05"
        // minutes don't match "5".
        each.ariaPressed = String(seconds.valueAsNumber === 0 && minutes.value === each.dataset.minutes)
      }
      for (const each of clocks) each.ariaPressed = String(each.dataset.clock === clock)
      writeText($('#countdown-time-hint'), isClock ? clockHint(clock) : t('投屏时开始计时。'))
    },
  }
}
