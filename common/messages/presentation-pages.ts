// Texts on the stage of a presentation page, of its checks, and of the playback preview.
import type { MessageRows } from '../message-rows.ts'

export const presentationPageMessages: MessageRows = {
  幻灯片预览: ['投影片預覽', 'Slide preview', '슬라이드 미리보기'],
  退出预览: ['退出預覽', 'Leave preview', '미리보기 종료'],
  从头预览: ['從頭預覽', 'From the beginning', '처음부터 미리보기'],
  上一步: ['上一步', 'Back', '이전 단계'],
  下一步: ['下一步', 'Next', '다음 단계'],
  '找不到演示文件，请重新导入。': [
    '找不到簡報檔案，請重新匯入。',
    'The presentation is missing. Please import it again.',
    '프레젠테이션을 찾을 수 없습니다. 다시 가져와 주세요.',
  ],
  '演示文件已不在文件列表中。': [
    '簡報檔案已不在檔案清單中。',
    'The document is no longer in the library.',
    '이 문서는 더 이상 보관함에 없습니다.',
  ],
}
