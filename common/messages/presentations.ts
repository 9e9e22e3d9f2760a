// Texts of the document library, the slide booth and document packages.
import type { MessageRows } from '../message-rows.ts'

export const presentationMessages: MessageRows = {
  快速使用: ['快速使用', 'Quick use', '빠른 사용'],
  '幻灯片文档库将在后续版本提供。': [
    '投影片文件庫將在後續版本提供。',
    'The slide library comes in a later version.',
    '슬라이드 보관함은 이후 버전에서 제공됩니다.',
  ],
  '演示文件已不在文件列表中。': [
    '簡報檔案已不在檔案清單中。',
    'The document is no longer in the library.',
    '이 문서는 더 이상 보관함에 없습니다.',
  ],
}
