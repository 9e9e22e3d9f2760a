// Texts of the editors of words and score pages, and of the dialogs for personal hymns and hymnals.
import type { MessageRows } from '../message-rows.ts'

export const hymnEditingMessages: MessageRows = {
  新建诗集: ['新建詩集', 'New hymnal', '새 찬양집'],
  '诗集保存在本机，可在诗集下拉菜单中打开。': [
    '詩集儲存在本機，可在詩集下拉選單中開啟。',
    'The hymnal is kept on this computer. Open it from the list of hymnals.',
    '찬양집은 이 기기에 저장되며 찬양집 목록에서 열 수 있습니다.',
  ],
  诗集名称: ['詩集名稱', 'Name of the hymnal', '찬양집 이름'],
  创建诗集: ['建立詩集', 'Create hymnal', '찬양집 만들기'],
  谱式: ['譜式', 'Notation', '악보 종류'],
  歌谱图片: ['歌譜圖片', 'Picture of the score', '악보 그림'],
  '（可选）': ['（選填）', '(optional)', '(선택)'],
  '每行一句，段落之间留一个空行': [
    '每行一句，段落之間留一個空行',
    'One line of the song on each line, an empty line between sections',
    '한 줄에 한 소절씩, 단락 사이에는 빈 줄을 두세요',
  ],
  '删除自建诗歌？': ['刪除自建詩歌？', 'Delete this hymn?', '이 찬양을 삭제할까요?'],
}
