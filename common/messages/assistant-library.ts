// Texts of the contents that can be put into a list.
import type { MessageRows } from '../message-rows.ts'

export const assistantLibraryMessages: MessageRows = {}
