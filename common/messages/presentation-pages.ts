// Texts on the stage of a presentation page, of its checks, and of the playback preview.
import type { MessageRows } from '../message-rows.ts'

/**
 * Pairs simplified Chinese stage texts with their traditional Chinese, English and Korean forms,
 * in that order. Placeholders go by number, not by position, so a translation may reorder them:
 * for step 2 of 5, the English row reads “Step 2 of 5” while the Korean puts {1} first, “5단계 중
 * 2단계”. Two keys begin alike with 找不到演示文件; one goes on to ask for a new import and the other stops
 * there, so they must stay separate rows.
 */
export const presentationPageMessages: MessageRows = {
  幻灯片预览: ['投影片預覽', 'Slide preview', '슬라이드 미리보기'],
  退出预览: ['退出預覽', 'Leave preview', '미리보기 종료'],
  从头预览: ['從頭預覽', 'From the beginning', '처음부터 미리보기'],
  上一步: ['上一步', 'Back', '이전 단계'],
  下一步: ['下一步', 'Next', '다음 단계'],
  '找不到演示文件，请重新导入。': [
    '找不到簡報檔案，請重新匯入。',
    'The presentation is missing. Import it again.',
    '프레젠테이션을 찾을 수 없습니다. 다시 가져오세요.',
  ],
  '找不到原稿 PDF。': ['找不到原稿 PDF。', 'The original PDF is missing.', '원본 PDF를 찾을 수 없습니다.'],
  '找不到演示文件。': ['找不到簡報檔案。', 'The presentation is missing.', '프레젠테이션을 찾을 수 없습니다.'],
  '正在读取幻灯片…': ['正在讀取投影片…', 'Reading the slides…', '슬라이드를 읽는 중…'],
  '无法读取幻灯片。': ['無法讀取投影片。', 'The slide cannot be read.', '슬라이드를 읽을 수 없습니다.'],
  跳转到幻灯片: ['跳至投影片', 'Go to slide', '슬라이드로 이동'],
  触发动画: ['觸發動畫', 'Play animation', '애니메이션 실행'],
  播放幻灯片视频: ['播放投影片影片', 'Play the video on the slide', '슬라이드 동영상 재생'],
  '第 {0} / {1} 步': ['第 {0} / {1} 步', 'Step {0} of {1}', '{1}단계 중 {0}단계'],
  '文档版本已更新。': ['文件版本已更新。', 'The document has a newer version.', '문서가 새 버전으로 바뀌었습니다.'],
  '该页已移除，请重新选择。': [
    '該頁已移除，請重新選擇。',
    'This page was removed. Choose another one.',
    '이 페이지는 삭제되었습니다. 다시 선택하세요.',
  ],
  '演示文件已不在文件列表中。': [
    '簡報檔案已不在檔案清單中。',
    'The document is no longer in the library.',
    '이 문서는 더 이상 보관함에 없습니다.',
  ],
}
