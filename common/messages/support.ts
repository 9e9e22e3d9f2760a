// Texts of the help-and-feedback page.
import type { MessageRows } from '../message-rows.ts'

export const supportMessages: MessageRows = {}
