// Texts of the media library and its players.
import type { MessageRows } from '../message-rows.ts'

export const mediaMessages: MessageRows = {
  '媒体库将在后续版本提供。': [
    '媒體庫將在後續版本提供。',
    'The media library comes in a later version.',
    '미디어 보관함은 이후 버전에서 제공됩니다.',
  ],
}
