// The one reminder record that all windows share: its change in a single transaction, and the loop that moves it
// on. The windows race for a due time: whichever notices it first writes it, the others find it done.
import { isStorageConflict, storage } from '../../common/storage.ts'
import type { ReminderState, ReminderTask } from '../records.ts'
import { advanceReminders, emptyState } from '../reminders-schedule.ts'

const tickMs = 500
const attempts = 4
/** What was due longer ago belongs to a former service. */
const missedMs = 6 * 3_600_000

export async function readReminders(): Promise<ReminderState> {
  return ((await storage.get('reminders', 'state')) as ReminderState | undefined) ?? emptyState()
}

/** Stores what the operation makes of the record, when that differs. After a conflict it is run again on the new one. */
export async function update(operation: (state: ReminderState) => ReminderState): Promise<ReminderState> {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await storage.write(async access => {
        const stored = ((await access.get('reminders', 'state')) as ReminderState | undefined) ?? emptyState()
        const next = operation(structuredClone(stored))
        if (JSON.stringify(next) !== JSON.stringify(stored)) access.put('reminders', 'state', next)
        return next
      })
    } catch (error) {
      if (attempt === attempts || !isStorageConflict(error)) throw error
    }
  }
}

/** Switches off what came due while no window ran. A showing that was interrupted waits from its end on. */
function withoutMissed({ tasks, active }: ReminderState): ReminderState {
  const isMissed = ({ id, enabled, dueAt }: ReminderTask) => {
    const since = id === active?.taskId ? active.until : dueAt
    return enabled && since !== null && since < Date.now() - missedMs
  }
  return { tasks: tasks.map(task => (isMissed(task) ? { ...task, enabled: false } : task)), active }
}

/**
 * Runs for the life of the page, and answers how to take a step before its turn. A library that is slow to answer is
 * not asked again meanwhile.
 */
export function poll(receive: (state: ReminderState) => void, fail: (error: unknown) => void): () => void {
  let isRunning = false
  const tick = async () => {
    if (isRunning) return
    isRunning = true
    try {
      receive(await update(state => advanceReminders(withoutMissed(state))))
    } catch (error) {
      fail(error)
    } finally {
      isRunning = false
    }
  }
  setInterval(tick, tickMs)
  window.addEventListener('focus', tick)
  document.addEventListener('visibilitychange', tick)
  void tick()
  return () => void tick()
}
