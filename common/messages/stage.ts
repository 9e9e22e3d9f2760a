// What stands on a stage besides the content, and the words for lyrics and scores.
import type { MessageRows } from '../message-rows.ts'

/**
 * Maps the Simplified Chinese wording of the stage to Traditional Chinese, English and Korean, in
 * that order. A numbered slot keeps its number in each column, though its place may move: with a
 * song's name, 2 and 5, the screen row reads "name · Screen 2 of 5". The key for the score page
 * begins and ends with a space, as its translations do; trimming one side breaks the lookup or the
 * spacing.
 */
export const stageMessages: MessageRows = {
  '岚光投影 · 投影窗口': ['岚光投影 · 投影窗口', 'Velarion · Output', 'Velarion · 송출 화면'],
  投影画面: ['投影畫面', 'Projected picture', '송출 화면'],
  '等待连接岚光投影。请从同一个浏览器的控制台打开投影。': [
    '等待連接岚光投影。請從同一個瀏覽器的操作台開啟投影。',
    'Waiting for Velarion. Open the output from the console in the same browser.',
    'Velarion 연결을 기다리는 중입니다. 같은 브라우저의 콘솔에서 송출을 여세요.',
  ],
  '按 Esc 返回操作台': ['按 Esc 返回操作台', 'Press Esc to return to the console', 'Esc 키를 누르면 콘솔로 돌아갑니다'],
  连续经文: ['連續經文', 'Scripture passage', '성경 본문'],
  整首诗歌: ['整首詩歌', 'Whole song', '찬양 전체'],
  歌名与署名: ['歌名與署名', 'Title and credits', '제목과 저작 정보'],
  下一句: ['下一句', 'Next line', '다음 소절'],
  '第 {0} 段': ['第 {0} 段', 'Section {0}', '{0}절'],
  '{0} · 第 {1}/{2} 屏': ['{0} · 第 {1}/{2} 頁', '{0} · Screen {1} of {2}', '{0} · 화면 {1}/{2}'],
  歌词: ['歌詞', 'Lyrics', '가사'],
  歌谱: ['歌譜', 'Score', '악보'],
  简谱: ['簡譜', 'Numbered notation', '숫자 악보'],
  五线谱: ['五線譜', 'Staff notation', '오선 악보'],
  '正在载入歌谱…': ['正在載入歌譜…', 'Loading the score…', '악보를 불러오는 중…'],
  '正在载入第 {0} 页…': ['正在載入第 {0} 頁…', 'Loading page {0}…', '{0}페이지를 불러오는 중…'],
  ' · 谱页 ': [' · 譜頁 ', ' · Score page ', ' · 악보 '],
  '无法读取第 {0} 张谱页。': [
    '無法讀取第 {0} 張譜頁。',
    'Score page {0} cannot be read.',
    '{0}번째 악보를 읽을 수 없습니다.',
  ],
}
