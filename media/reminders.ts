// Timed reminders: the console's workspace and the overlay on the screens.
export type { ReminderWidgets } from './reminders/editor.ts'
export { startReminderDisplay } from './reminders/overlay.ts'
export { setupReminders } from './reminders/workspace.ts'
