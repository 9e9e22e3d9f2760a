// When a countdown ends.
export { nextReminderTime as nextClockTime } from '../reminders-schedule.ts'
