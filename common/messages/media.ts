// Texts of the media library and its players.
import type { MessageRows } from '../message-rows.ts'

export const mediaMessages: MessageRows = {
  '媒体库将在后续版本提供。': [
    '媒體庫將在後續版本提供。',
    'The media library comes in a later version.',
    '미디어 보관함은 이후 버전에서 제공됩니다.',
  ],
  '本机无法解码这个文件。': [
    '本機無法解碼這個檔案。',
    'This computer cannot play the file.',
    '이 컴퓨터에서 재생할 수 없는 파일입니다.',
  ],
}
