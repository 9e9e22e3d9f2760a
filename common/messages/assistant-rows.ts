// Texts of the assistant's rows, of its dialogs and of the passage lookup.
import type { MessageRows } from '../message-rows.ts'

export const assistantRowMessages: MessageRows = {}
