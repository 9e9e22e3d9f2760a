// Texts of what the assistant plays.
import type { MessageRows } from '../message-rows.ts'

export const assistantLiveMessages: MessageRows = {
  '后台视频 · ': ['背景影片 · ', 'Background video · ', '배경 동영상 · '],
  停止后台视频: ['停止背景影片', 'Stop background video', '배경 동영상 중지'],
  '无法预览这项内容。': ['無法預覽這項內容。', 'This item can’t be previewed.', '이 항목은 미리 볼 수 없습니다.'],
}
