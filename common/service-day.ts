// The day of a service. Night services go on after midnight.

const dayBeginsAtHour = 4

/** Today, at an hour that means nothing. */
export function serviceDate(): Date {
  const date = new Date()
  date.setHours(date.getHours() - dayBeginsAtHour)
  return date
}

/** The number of today, which grows by one with each day. */
export function serviceDay(): number {
  const date = serviceDate()
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000
}
