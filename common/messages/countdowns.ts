// Texts of the countdown tasks, their editor and the clock on the screens.
import type { MessageRows } from '../message-rows.ts'

export const countdownMessages: MessageRows = {
  '倒计时任务将在后续版本提供。': [
    '倒數計時任務將在後續版本提供。',
    'Countdowns come in a later version.',
    '카운트다운은 이후 버전에서 제공됩니다.',
  ],
}
