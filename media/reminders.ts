// Timed reminders: the console's workspace and the overlay on the screens.
export { startReminderDisplay } from './reminders/overlay.ts'
export { setupReminders } from './reminders/workspace.ts'
