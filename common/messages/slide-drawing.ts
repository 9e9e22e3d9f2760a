// What pages of slides say by themselves.
import type { MessageRows } from '../message-rows.ts'

export const slideDrawingMessages: MessageRows = {
  '视频页 · 上屏后播放': ['影片頁 · 投影後播放', 'Video page · plays on screen', '동영상 페이지 · 송출하면 재생됩니다'],
  '音频页 · 上屏后播放': ['音訊頁 · 投影後播放', 'Audio page · plays on screen', '오디오 페이지 · 송출하면 재생됩니다'],
}
