// When a countdown ends and what its clock reads: pure functions of a task or frame and the time.
import type { Frame } from '../../common/frames/live-state.ts'
import type { CountdownFrame, CountdownTask } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { nextReminderTime } from '../reminders-schedule.ts'

const hourSeconds = 3600
/** 99:59:59, and 99:59 where no hours are shown. */
const longest = { withHours: 359_999, withoutHours: 5999 }

/** When it is next that time of day, in milliseconds since the epoch; the minute itself has passed. */
export const nextClockTime = nextReminderTime

const secondsUntil = (endAt: number, now: number): number => Math.ceil((endAt - now) / 1000)

interface CountdownReading {
  /** Stands above the clock, and alone in its place once the countdown is over. */
  text: string
  seconds: number
  isOver: boolean
  /** What is left of one that runs by itself. */
  runningMs: number
}

/** What a countdown reads now, on a screen as in words. */
export function readCountdown({ endAt, pausedMs, seconds: length, text, finish }: CountdownFrame): CountdownReading {
  // A length that has not begun stands at its start.
  const leftMs = pausedMs ?? (endAt === undefined ? length * 1000 : Math.max(0, endAt - Date.now()))
  const seconds = Math.ceil(leftMs / 1000)
  const isOver = seconds === 0 && endAt !== undefined
  const isRunning = endAt !== undefined && !pausedMs
  return { text: isOver ? finish : text, seconds, isOver, runningMs: isRunning ? leftMs : 0 }
}

/** Whether the face of a frame begins with hours. A run keeps them to its end. */
export function hasHours({ showHours, timing, seconds, endAt = 0 }: CountdownFrame, now: number): boolean {
  return showHours ?? (timing === 'clock' ? secondsUntil(endAt, now) : seconds) >= hourSeconds
}

/** A frame of the task that begins now. The preview of a length stands still at its start. */
export function countdownState(
  task: CountdownTask<unknown>,
  { preview = false, now = Date.now() }: { preview?: boolean; now?: number } = {},
): CountdownFrame {
  const { id, revision, title, text, finish, showReminder, reminder } = task
  const { timing, clock, seconds, background, music, volume } = task
  const frame: CountdownFrame = {
    kind: 'countdown',
    id,
    revision,
    title,
    text,
    finish,
    showReminder,
    reminder,
    timing,
    clock,
    seconds,
    background,
    music,
    volume,
  }
  if (timing === 'clock') frame.endAt = nextClockTime(clock, now)
  else if (!preview) frame.endAt = now + seconds * 1000
  return { ...frame, showHours: hasHours(frame, now) }
}

/** False for whatever else is on the screens. */
export function countdownIsActive(state: Frame | undefined, now = Date.now()): boolean {
  if (state?.kind !== 'countdown') return false
  const { pausedMs = 0, endAt = 0 } = state
  return pausedMs > 0 || endAt > now
}

export type Timing = Pick<CountdownFrame, 'timing' | 'seconds' | 'clock'>

/** How long a countdown runs, or until when: one line. */
export function countdownTarget(
  { timing, seconds, clock, endAt = 0 }: Timing & { endAt?: number },
  now = Date.now(),
): string {
  if (timing === 'duration') return lengthText([Math.floor(seconds / 60), ' 分钟'], [seconds % 60, ' 秒'])
  if (endAt <= now) return t('倒计时已结束')
  const isToday = new Date(endAt).toDateString() === new Date(now).toDateString()
  return t(isToday ? '今天 ' : '明天 ') + clock + t(' 开始')
}

/** The amounts that are not 0, each with its unit. */
export function lengthText(...amounts: [amount: number, unit: string][]): string {
  return amounts.flatMap(([amount, unit]) => (amount ? amount + t(unit) : [])).join(' ')
}

export function clockFace(seconds: number, showHours: boolean): string {
  const shown = Math.min(seconds, showHours ? longest.withHours : longest.withoutHours)
  const minutes = Math.floor(shown / 60)
  const units = showHours ? [Math.floor(minutes / 60), minutes % 60, shown % 60] : [minutes, shown % 60]
  return units.map(unit => String(unit).padStart(2, '0')).join(':')
}
