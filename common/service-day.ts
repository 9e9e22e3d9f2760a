// The day of a service. Night services go on after midnight.

const dayBeginsAtHour = 4
/** A service that is led at that hour keeps its day until so long after its last step. */
const afterStepMs = 2 * 3_600_000

export interface LongDay {
  /** What `serviceDate` answers until then. */
  date: number
  until: number
}

let longDay: LongDay | undefined

function dateAt(time: Date): Date {
  time.setHours(time.getHours() - dayBeginsAtHour)
  return time
}

/** Today, at an hour that means nothing. */
export function serviceDate(): Date {
  const now = new Date()
  return longDay && now.getTime() < longDay.until ? new Date(longDay.date) : dateAt(now)
}

/** The number of today, which grows by one with each day. */
export function serviceDay(): number {
  const date = serviceDate()
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000
}

/** After a step of the service, or its end. Answers what a new start gives back to `keepDay`. */
export function lengthenDay(isLed: boolean): LongDay | undefined {
  const now = new Date()
  const today = serviceDate()
  const isToday = (time: Date) => dateAt(time).toDateString() === today.toDateString()
  const until = now.getTime() + afterStepMs
  if (isLed) longDay = isToday(new Date(until)) ? undefined : { date: today.getTime(), until }
  // Past its hour the day stays, since the service may go on after a break.
  else if (isToday(now)) longDay = undefined
  return longDay
}

export function keepDay(day: LongDay | undefined): void {
  longDay = day
}
