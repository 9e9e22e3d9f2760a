// Texts of the console widgets.
import type { MessageRows } from '../message-rows.ts'

/**
 * Maps the widgets' Simplified Chinese texts to Traditional Chinese, English and Korean. English
 * puts counts after a colon, so 1 and 5 need no separate plural form.
 */
export const widgetMessages: MessageRows = {
  选择: ['選擇', 'Choose', '선택'],
  选择文件: ['選擇檔案', 'Choose file', '파일 선택'],
  '请选择文件。': ['請選擇檔案。', 'Choose a file.', '파일을 선택하세요.'],
  常用颜色: ['常用顏色', 'Common colors', '자주 쓰는 색'],
  '{0}，当前 {1}': ['{0}，目前 {1}', '{0}, now {1}', '{0}, 현재 {1}'],
  选择时间: ['選擇時間', 'Choose a time', '시간 선택'],
  '提醒中，{0} 项提醒': ['提醒中，{0} 項提醒', 'Reminder showing, reminders: {0}', '알림 표시 중, 알림 {0}개'],
  '{0} 项待执行': ['{0} 項待執行', 'Reminders waiting: {0}', '대기 중인 알림 {0}개'],
}
