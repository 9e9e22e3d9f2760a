// Texts of the files that carry a whole service.
import type { MessageRows } from '../message-rows.ts'

export const flowBundleMessages: MessageRows = {}
