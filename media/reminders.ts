// Timed reminders: the console's workspace and the overlay on the screens.

export function setupReminders(): void {}

export function startReminderDisplay(): void {}
