// What the timed reminders are given.

import { enhanceTextColor, enhanceTimeInput, renderReminderBadge } from '../../common/widgets/index.ts'
import { setupReminders } from '../../media/reminders.ts'

export function createReminders(): void {
  setupReminders({ renderReminderBadge, enhanceTimeInput, enhanceTextColor })
}
