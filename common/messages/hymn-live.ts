// Texts of the live controls of a song: its screens, cues, credits and appearance.
import type { MessageRows } from '../message-rows.ts'

export const hymnLiveMessages: MessageRows = {
  '歌词外观…': ['歌詞外觀…', 'Lyric appearance…', '가사 모양…'],
  '段名与舞台提示…': ['段名與舞臺提示…', 'Section names and stage notes…', '단락 이름과 무대 메모…'],
  '歌名与署名…': ['歌名與署名…', 'Title and credits…', '제목과 저작자…'],
  歌词显示方式: ['歌詞顯示方式', 'How the lyrics are shown', '가사 표시 방식'],
  整首连续: ['整首連續', 'Whole song', '전체 이어서'],
  分屏播放: ['分屏播放', 'Screen by screen', '화면별로'],
  选择待上屏歌词: ['選擇待上屏歌詞', 'Choose the lyrics to show', '표시할 가사 선택'],
  预览上一屏: ['預覽上一屏', 'Preview previous', '이전 화면 미리보기'],
  预览下一屏: ['預覽下一屏', 'Preview next', '다음 화면 미리보기'],
  上屏这一屏: ['上屏這一屏', 'Show this screen', '이 화면 표시'],
}
