// Texts of the timed reminders and their editor.
import type { MessageRows } from '../message-rows.ts'

export const reminderMessages: MessageRows = {}
