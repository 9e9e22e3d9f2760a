// Texts of the account menu, the sign-in and the profile.
import type { MessageRows } from '../message-rows.ts'

export const accountMessages: MessageRows = {}
