// Texts of the page frame, of the start-up and of the language control.
import type { MessageRows } from '../message-rows.ts'

/**
 * Collects the wording for start-up, language choice and PDF reading errors, together with common
 * words such as cancel and save and the hints for empty areas. Rows are keyed by Simplified
 * Chinese and give Traditional Chinese, English and Korean in that order. Slots carry numbers, so
 * a translation can place its values in a different order from the key.
 */
export const pageMessages: MessageRows = {
  岚光投影: ['岚光投影', 'Velarion', 'Velarion'],
  '岚光投影 · 提醒': ['岚光投影 · 提醒', 'Velarion · Reminder', 'Velarion · 알림'],

  // Start-up
  重新打开岚光投影: ['重新開啟岚光投影', 'Reopen Velarion', 'Velarion 다시 열기'],
  '正在载入经文…': ['正在載入經文…', 'Loading Scripture…', '성경을 불러오는 중…'],
  经文未载入: ['經文未載入', 'Scripture not loaded', '성경을 불러오지 못했습니다'],
  打开岚光投影后即可选段: [
    '開啟岚光投影後即可選段',
    'Open Velarion to choose a passage',
    'Velarion을 열면 구절을 선택할 수 있습니다',
  ],
  '岚光投影启动超时。请重新打开页面，或将本页地址复制到 Chrome 或 Edge。': [
    '岚光投影啟動逾時。請重新開啟頁面，或將本頁網址複製到 Chrome 或 Edge。',
    'Velarion is taking too long to start. Reopen this page, or copy its address into Chrome or Edge.',
    'Velarion 시작이 지연되고 있습니다. 페이지를 다시 열거나 이 페이지 주소를 Chrome 또는 Edge에 붙여 넣으세요.',
  ],
  '岚光投影启动失败：{0} 请重新打开页面。': [
    '岚光投影啟動失敗：{0} 請重新開啟頁面。',
    'Velarion could not start: {0} Reopen this page.',
    'Velarion을 시작하지 못했습니다: {0} 페이지를 다시 여세요.',
  ],

  // Interface language
  界面语言: ['介面語言', 'Interface language', '인터페이스 언어'],
  选择语言: ['選擇語言', 'Language', '언어 선택'],
  简体中文: ['簡體中文', 'Simplified Chinese', '중국어 간체'],
  繁体中文: ['繁體中文', 'Traditional Chinese', '중국어 번체'],
  英文: ['英文', 'English', '영어'],
  韩文: ['韓文', 'Korean', '한국어'],
  '应用后重新载入操作台，幻灯片会保存为草稿。新查找的经文默认使用对应语言的译本；已有文档、歌词和上屏经文保留原文。': [
    '套用後會重新載入操作台，投影片會儲存為草稿。新搜尋的經文預設使用對應語言的譯本；現有文件、歌詞和投影中的經文保留原文。',
    'The console reloads and open slides are saved as drafts. New Scripture searches use the Bible edition of that language; existing documents, lyrics and passages on screen keep their text.',
    '적용하면 콘솔을 다시 불러오며 슬라이드는 초안으로 저장됩니다. 새로 찾는 성경 구절은 해당 언어의 번역본을 사용하고, 기존 문서와 가사, 송출 중인 구절은 원문 그대로 유지됩니다.',
  ],
  应用语言: ['套用語言', 'Apply', '언어 적용'],
  '请先结束现场或暂停播放，再切换语言。': [
    '請先結束現場或暫停播放，再切換語言。',
    'End the live session or pause playback before changing the language.',
    '현장 송출을 끝내거나 재생을 일시 정지한 뒤 언어를 바꾸세요.',
  ],
  '语言设置保存失败，请重试。': [
    '語言設定儲存失敗，請重試。',
    'The language could not be saved. Try again.',
    '언어 설정을 저장하지 못했습니다. 다시 시도하세요.',
  ],

  // PDF files
  '这份 PDF 有密码保护，请先解除密码。': [
    '這份 PDF 有密碼保護，請先解除密碼。',
    'This PDF is protected by a password. Remove the password first.',
    '암호로 보호된 PDF입니다. 먼저 암호를 해제하세요.',
  ],
  '无法读取这份 PDF，文件可能已损坏。': [
    '無法讀取這份 PDF，檔案可能已損毀。',
    'This PDF cannot be read. The file may be damaged.',
    'PDF를 읽을 수 없습니다. 파일이 손상되었을 수 있습니다.',
  ],

  // Words that every area uses
  取消: ['取消', 'Cancel', '취소'],
  关闭: ['關閉', 'Close', '닫기'],
  保存: ['儲存', 'Save', '저장'],
  '操作失败，请重试。': [
    '操作失敗，請重試。',
    'Something went wrong. Please try again.',
    '작업하지 못했습니다. 다시 시도하세요.',
  ],
  '共 {0} 个文件': ['共 {0} 個檔案', '{0} files total', '총 {0}개 파일'],
  '显示 {0} / {1} 项': ['顯示 {0} / {1} 項', 'Showing {0} of {1} items', '{1}개 중 {0}개 표시'],
  '将从「{0}」移除《{1}》。': [
    '將從「{0}」移除《{1}》。',
    '“{1}” will be removed from “{0}”.',
    '‘{0}’에서 ‘{1}’ 곡을 제거합니다.',
  ],
  ' · 第 {0} 步': [' · 第 {0} 步', ' · Step {0}', ' · {0}단계'],
  '溢出 · ': ['溢出 · ', 'Overflow · ', '넘침 · '],

  // Shown by the style sheet in an empty text or group
  '输入正文，选中文字后可设置格式': [
    '輸入內文，選取文字後可設定格式',
    'Type the text, then select words to format them',
    '본문을 입력하고 글자를 선택하면 서식을 지정할 수 있습니다',
  ],
  '此分组暂无页面，请在左侧新建页面': [
    '此群組尚無頁面，請在左側新增頁面',
    'This group has no pages yet. Add one on the left.',
    '이 그룹에는 아직 페이지가 없습니다. 왼쪽에서 새 페이지를 만드세요.',
  ],
}
