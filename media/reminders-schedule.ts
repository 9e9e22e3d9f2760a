// The schedule of the timed reminders: pure steps from one shared state to the next. Any number of windows may
// take the same step; what a step starts or ends follows from the state and the time alone.
import type { ActiveReminder, ReminderState, ReminderTask } from './records.ts'

const minuteMs = 60_000

const scales = { min: 50, max: 200, usual: 100 }

/** A size in percent from whatever is stored or typed. */
export function scaleValue(value: unknown): number {
  return Math.min(scales.max, Math.max(scales.min, Number(value) || scales.usual))
}

export const emptyState = (): ReminderState => ({ tasks: [], active: null })

/** When it is next that time of day (HH:MM), in milliseconds since the epoch; always after `now`. */
export function nextReminderTime(clock: string, now = Date.now()): number {
  const [hours = 0, minutes = 0] = clock.split(':').map(Number)
  const next = new Date(now)
  next.setHours(hours, minutes, 0, 0)
  if (next.getTime() > now) return next.getTime()
  next.setDate(next.getDate() + 1)
  // Set once more: the day on which the clocks change is not 24 hours long.
  next.setHours(hours, minutes, 0, 0)
  return next.getTime()
}

function endShowing(task: ReminderTask, now: number): void {
  task.completed += 1
  if (task.completed >= task.count) Object.assign(task, { enabled: false, dueAt: null })
  else task.dueAt = now + task.intervalMinutes * minuteMs
}

/** The task that has waited longest begins. */
function startShowing(tasks: readonly ReminderTask[], now: number): ActiveReminder | null {
  const isDue = (task: ReminderTask): task is ReminderTask & { dueAt: number } =>
    task.enabled && task.dueAt !== null && task.dueAt <= now
  const [next] = tasks.filter(isDue).sort((a, b) => a.dueAt - b.dueAt || (a.id < b.id ? -1 : 1))
  if (!next) return null
  const { id, text, background, titleScale, textScale, completed, durationSeconds } = next
  return {
    taskId: id,
    text,
    background,
    titleScale,
    textScale,
    number: completed + 1,
    until: now + durationSeconds * 1000,
  }
}

/** One step: ends the showing whose time is up or whose task is gone, and starts the next one that is due. */
export function advanceReminders(state: ReminderState, now = Date.now()): ReminderState {
  const tasks = state.tasks.map(task => ({ ...task }))
  const { active } = state
  const shown = active ? tasks.find(task => task.id === active.taskId && task.enabled) : undefined
  if (active && shown && now < active.until) return { tasks, active }
  if (shown) endShowing(shown, now)
  return { tasks, active: startShowing(tasks, now) }
}
