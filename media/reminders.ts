// Timed reminders: the console's workspace and the overlay on the screens.
import { $ } from '../common/ui-actions.ts'

/** The kit's widgets. The screens load this module as well, and have no kit. */
export interface ReminderWidgets {
  renderReminderBadge(host: HTMLElement, count: number, active?: boolean): void
  enhanceTimeInput(input: HTMLInputElement, label: string): void
  enhanceTextColor(input: HTMLInputElement, label: string): void
}

/** There is nothing to open yet, so its entry stays out of the rail. */
export function setupReminders(_widgets: ReminderWidgets): void {
  $('#reminder-open').hidden = true
}

export function startReminderDisplay(): void {}
