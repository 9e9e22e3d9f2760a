// Texts of what the assistant plays.
import type { MessageRows } from '../message-rows.ts'

/**
 * Words the state of playback, the ways back to an earlier picture and the reasons why an item
 * can't play. The key `后台视频 · ` ends in a blank, and so do its translations, which keeps the dot
 * apart from what follows. The lookup tries the exact key before a trimmed one, so this row is
 * found only when asked for with that blank; texts of markup are trimmed first and would miss it.
 * Going back has one row for a title and another for a page number, since the sentences differ.
 */
export const assistantLiveMessages: MessageRows = {
  '后台视频 · ': ['背景影片 · ', 'Background video · ', '배경 동영상 · '],
  停止后台视频: ['停止背景影片', 'Stop background video', '배경 동영상 중지'],
  '无法预览这项内容。': ['無法預覽這項內容。', 'This item cannot be previewed.', '이 항목은 미리 볼 수 없습니다.'],
  '本页第 {0} 步': ['本頁第 {0} 步', 'Step {0} of the page', '이 페이지의 {0}단계'],
  '已继续，可播放下一项。': [
    '已繼續，可播放下一項。',
    'Continued. You can play the next item.',
    '계속합니다. 다음 항목을 재생할 수 있습니다.',
  ],
  仍然继续: ['仍然繼續', 'Go on anyway', '그래도 계속'],
  跳过本项: ['略過本項', 'Skip this item', '이 항목 건너뛰기'],
  '已返回原画面。': ['已返回原畫面。', 'The earlier picture is back.', '이전 화면으로 돌아왔습니다.'],
  '返回「{0}」': ['返回「{0}」', 'Back to “{0}”', '돌아가기: {0}'],
  '返回第 {0} 页': ['返回第 {0} 頁', 'Back to page {0}', '{0}페이지로 돌아가기'],
  '正在后台播放，大屏保持原画面。': [
    '正在背景播放，大螢幕保持原畫面。',
    'Playing in the background. The screens stay as they are.',
    '배경에서 재생 중입니다. 화면은 그대로입니다.',
  ],
  '播放失败，请检查素材。': [
    '播放失敗，請檢查素材。',
    'It could not be played. Check the file.',
    '재생하지 못했습니다. 자료를 확인하세요.',
  ],
  '已撤销插入。': ['已復原插入。', 'The insertion has been undone.', '삽입을 취소했습니다.'],
  '已恢复移除的项目。': ['已恢復移除的項目。', 'The removed item is back.', '제거한 항목을 되돌렸습니다.'],
  '视频文件已移除，请重新导入。': [
    '影片檔案已移除，請重新匯入。',
    'The video file is gone. Import it again.',
    '동영상 파일이 없어졌습니다. 다시 가져오세요.',
  ],
  '找不到视频文件，请重新导入。': [
    '找不到影片檔案，請重新匯入。',
    'The video file cannot be found. Import it again.',
    '동영상 파일을 찾을 수 없습니다. 다시 가져오세요.',
  ],
  '文档已更新，请重新打开后执行。': [
    '文件已更新，請重新開啟後執行。',
    'The document has changed. Open it again, then play the page.',
    '문서가 바뀌었습니다. 다시 연 다음 실행하세요.',
  ],
  '原文档已更新或移除，无法返回原画面。': [
    '原文件已更新或移除，無法返回原畫面。',
    'The document has changed or is gone, so there is no way back to its page.',
    '원래 문서가 바뀌었거나 없어져 이전 화면으로 돌아갈 수 없습니다.',
  ],
}
