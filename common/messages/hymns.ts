// Texts of the hymn library, its editors and the live controls of a song.
import type { MessageRows } from '../message-rows.ts'

export const hymnMessages: MessageRows = {
  '导入 Excel 诗歌资料': ['匯入 Excel 詩歌資料', 'Import hymns from Excel', 'Excel 찬양 자료 가져오기'],
  下载模板: ['下載範本', 'Download template', '서식 파일 다운로드'],
  '诗歌库将在后续版本提供。': [
    '詩歌庫將在後續版本提供。',
    'The hymn library comes in a later version.',
    '찬양 보관함은 이후 버전에서 제공됩니다.',
  ],
  '无法读取歌谱。': ['無法讀取歌譜。', 'The score cannot be read.', '악보를 읽을 수 없습니다.'],
}
