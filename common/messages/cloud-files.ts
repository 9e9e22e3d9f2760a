// Texts of the cloud file library and of the cloud copies of documents.
import type { MessageRows } from '../message-rows.ts'

export const cloudFileMessages: MessageRows = {}
