// What the timed reminders are given.

import { setupReminders } from '../../media/reminders.ts'

export function createReminders(): void {
  setupReminders()
}
