// The scripture panel: books, chapters and the search, theme passage, translations, edited copy, appearance.
import type { MessageRows } from '../message-rows.ts'

/**
 * Translates the panel's wording from simplified Chinese keys into traditional Chinese, English
 * and Korean, in that order. Some rows are small patterns rather than sentences: '{0}，{1}' merely
 * joins two values, with a full-width comma in Chinese and a comma and space in English and
 * Korean, and '{0} 项' drops the counter in English, so 12 stays “12”. The 80 verses and the
 * shortcut Alt+T are literal text in keys and translations, and must be changed by hand if the
 * behaviour changes. The English hint on edited copies quotes “Show passage”, so it has to follow
 * that label's wording.
 */
export const scripturePanelMessages: MessageRows = {
  // Library pane
  '66 卷': ['66 卷', '66', '66권'],
  选择新约或旧约: ['選擇新約或舊約', 'Old or New Testament', '구약 또는 신약 선택'],
  旧约: ['舊約', 'Old', '구약'],
  新约: ['新約', 'New', '신약'],
  旧约书卷: ['舊約書卷', 'Books of the Old Testament', '구약 성경 목록'],
  新约书卷: ['新約書卷', 'Books of the New Testament', '신약 성경 목록'],
  查找结果: ['搜尋結果', 'Results', '검색 결과'],
  '{0} 项': ['{0} 項', '{0}', '{0}개'],
  浏览章节: ['瀏覽章節', 'Browse the chapters', '장별로 보기'],
  '没有找到经文。换个关键词或检查经文位置。': [
    '沒有找到經文。換個關鍵字或檢查經文位置。',
    'No verses found. Try another word or check the reference.',
    '구절을 찾지 못했습니다. 다른 단어로 찾거나 장절을 확인하세요.',
  ],
  '显示前 80 节。输入更多词可缩小范围。': [
    '顯示前 80 節。輸入更多詞可縮小範圍。',
    'These are the first 80 verses. Add words to narrow the search.',
    '처음 80절만 표시합니다. 단어를 더 입력해 범위를 좁히세요.',
  ],
  '经文数据无法载入。请检查本地服务后刷新页面。': [
    '經文資料無法載入。請檢查本機服務後重新載入頁面。',
    'Scripture could not be loaded. Check the local service, then reload the page.',
    '성경을 불러올 수 없습니다. 로컬 서비스를 확인한 뒤 페이지를 새로 고치세요.',
  ],
  '经文载入超时。请刷新重试。': [
    '經文載入逾時。請重新載入再試。',
    'Loading Scripture took too long. Reload and try again.',
    '성경을 불러오는 시간이 초과되었습니다. 새로 고친 뒤 다시 시도하세요.',
  ],
  '经文原文尚未下载。请检查网络后重新启动程序；仍无法下载时，请看 README。': [
    '經文原文尚未下載。請檢查網路後重新啟動程式；仍無法下載時，請看 README。',
    'The Bible text has not been downloaded yet. Check the connection and start the program again. If that doesn’t help, see the README.',
    '성경 본문을 아직 내려받지 못했습니다. 네트워크를 확인한 뒤 프로그램을 다시 시작하세요. 그래도 안 되면 README를 참고하세요.',
  ],

  // Reading pane
  '已选 {0} 节': ['已選 {0} 節', '{0} selected', '{0}개 절 선택됨'],
  设为主题经文: ['設為主題經文', 'Pin as theme', '주제 구절로 지정'],
  '固定当前选中的经文，供演示时快速返回': [
    '固定目前選取的經文，供講道時快速返回',
    'Pins the selected passage, so that you can return to it during the sermon',
    '선택한 구절을 고정해 설교 중에 바로 돌아옵니다',
  ],
  选整章: ['選整章', 'Select all', '장 전체'],
  本章经节: ['本章經節', 'Verses of this chapter', '이 장의 구절'],
  章节: ['章節', 'Chapter', '장'],
  起始节: ['起始節', 'From', '시작 절'],
  结束节: ['結束節', 'To', '끝 절'],
  '{0} 章': ['{0} 章', 'Chapter {0}', '{0}장'],
  '{0} 节': ['{0} 節', 'Verse {0}', '{0}절'],
  '{0}，{1}': ['{0}，{1}', '{0}, {1}', '{0}, {1}'],
  '选择{0}': ['選擇{0}', 'Choose: {0}', '{0} 선택'],
  微调结束节: ['微調結束節', 'Move the last verse', '끝 절 조정'],
  结束节减一: ['結束節減一', 'One verse fewer', '끝 절 하나 줄이기'],
  结束节加一: ['結束節加一', 'One verse more', '끝 절 하나 늘리기'],

  // Theme passage
  '主题经文：{0}': ['主題經文：{0}', 'Theme passage: {0}', '주제 구절: {0}'],
  '主题经文保存失败，请重试。': [
    '主題經文儲存失敗，請重試。',
    'The theme passage could not be saved. Try again.',
    '주제 구절을 저장하지 못했습니다. 다시 시도하세요.',
  ],
  '将主题经文投影到大屏（Alt+T）': [
    '將主題經文投影到大螢幕（Alt+T）',
    'Show the theme passage on the screens (Alt+T)',
    '주제 구절을 화면에 송출(Alt+T)',
  ],
  '正在切换…': ['正在切換…', 'Switching…', '전환하는 중…'],
  '找不到主题经文，请重新设置。': [
    '找不到主題經文，請重新設定。',
    'The theme passage was not found. Pin it again.',
    '주제 구절을 찾을 수 없습니다. 다시 지정하세요.',
  ],
  '无法切换，请重试。': ['無法切換，請重試。', 'Unable to switch. Try again.', '전환할 수 없습니다. 다시 시도하세요.'],

  // Translations
  主译本: ['主譯本', 'Main translation', '기본 번역본'],
  同时显示的译本: ['同時顯示的譯本', 'Shown beside it', '함께 표시할 번역본'],
  多语排列: ['多語排列', 'Arrangement', '배열'],
  上下排列: ['上下排列', 'Stacked', '위아래로'],
  左右并排: ['左右並排', 'Side by side', '나란히'],
  应用到预览: ['套用到預覽', 'Apply to preview', '미리보기에 적용'],
  '应用后会记住此主译本的对照译本和排列方式。': [
    '套用後會記住此主譯本的對照譯本和排列方式。',
    'The choice is remembered for this main translation.',
    '적용하면 이 기본 번역본의 대조 번역본과 배열을 기억합니다.',
  ],
  '更改译本仅用于当前预览。': [
    '變更譯本僅用於目前預覽。',
    'The change applies to the current preview only.',
    '번역본 변경은 현재 미리보기에만 적용됩니다.',
  ],
  '正在读取译本…': ['正在讀取譯本…', 'Loading the translations…', '번역본을 불러오는 중…'],
  '无法读取译本「{0}」，请重试。': [
    '無法讀取譯本「{0}」，請重試。',
    'The translation “{0}” could not be loaded. Try again.',
    '‘{0}’ 번역본을 불러올 수 없습니다. 다시 시도하세요.',
  ],

  // Edited copy
  修改待上屏经文: ['修改待投影經文', 'Edit the passage in preview', '미리보기 구절 수정'],
  '仅修改本次预览，不改变经文库。确认后仍需点击上屏。': [
    '僅修改本次預覽，不會變更經文庫。確認後仍需點選投影。',
    'This changes the preview only, not the Bible text. The screens change when you press “Show passage”.',
    '이번 미리보기만 수정하며 성경 본문은 바뀌지 않습니다. 적용한 뒤 송출해야 화면에 나타납니다.',
  ],

  // Appearance
  经文排版: ['經文排版', 'Verses', '구절 배치'],
  逐节换行: ['逐節換行', 'One line each', '절마다 줄 바꿈'],
  连续排版: ['連續排版', 'Running text', '이어서 배치'],
  '连续排版保留节号，长句随屏宽自动折行。': [
    '連續排版會保留節號，長句隨螢幕寬度自動換行。',
    'Running text keeps the verse numbers and wraps at the edge of the screen.',
    '이어서 배치해도 절 번호는 남고, 긴 문장은 화면 너비에 맞춰 줄이 바뀝니다.',
  ],
  '选择多节经文可预览排版区别。': [
    '選擇多節經文可預覽排版差異。',
    'Choose several verses to see the difference.',
    '여러 절을 선택하면 차이를 볼 수 있습니다.',
  ],
  '保存后，新选的经文也会沿用此外观。': [
    '儲存後，新選的經文也會沿用此外觀。',
    'Passages that you choose later will look the same.',
    '저장하면 새로 선택하는 구절에도 같은 모양이 적용됩니다.',
  ],
  恢复原有外观: ['恢復原有外觀', 'Restore the default', '기본 모양으로 되돌리기'],
}
