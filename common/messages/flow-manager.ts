// Texts of the room of the saved flows.
import type { MessageRows } from '../message-rows.ts'

export const flowManagerMessages: MessageRows = {}
