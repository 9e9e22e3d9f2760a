// Timed reminders: the console's workspace and the overlay on the screens.
import { $ } from '../common/ui-actions.ts'

/** There is nothing to open yet, so its entry stays out of the rail. */
export function setupReminders(): void {
  $('#reminder-open').hidden = true
}

export function startReminderDisplay(): void {}
