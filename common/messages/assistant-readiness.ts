// Texts of the opening check and of the document picker.
import type { MessageRows } from '../message-rows.ts'

export const assistantReadinessMessages: MessageRows = {}
