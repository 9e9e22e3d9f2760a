// Texts of the panel for PowerPoint's own show.
import type { MessageRows } from '../message-rows.ts'

/**
 * Labels the controls for a slide show run by PowerPoint itself; {0} is the page number, so page 4
 * reads "PowerPoint slide show · Page 4".
 */
export const nativeShowMessages: MessageRows = {
  'PowerPoint 原生放映': ['PowerPoint 原生放映', 'PowerPoint slide show', 'PowerPoint 슬라이드 쇼'],
  '请选择 PowerPoint 文件': ['請選擇 PowerPoint 檔案', 'Choose a PowerPoint file', 'PowerPoint 파일을 선택하세요'],
  开始放映: ['開始放映', 'Start show', '쇼 시작'],
  结束放映: ['結束放映', 'End show', '쇼 끝내기'],
  跳页: ['跳頁', 'Go', '이동'],
  '原生放映 · 第 {0} 页': [
    '原生放映 · 第 {0} 頁',
    'PowerPoint slide show · Page {0}',
    'PowerPoint 슬라이드 쇼 · {0}페이지',
  ],
}
