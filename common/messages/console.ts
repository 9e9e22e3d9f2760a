// Texts of the console's frame: modes and rail, search box, menus, workbench, queue and recent list.
import type { MessageRows } from '../message-rows.ts'

/**
 * Supplies the console's wording as a lookup table: the Simplified Chinese text is the key, and
 * its row holds Traditional Chinese, English and Korean in that fixed order. Position alone tells
 * the languages apart, so swapped entries would show the wrong language. Rewording a key changes
 * what callers must look up. Numbered slots may change order between languages, but each number
 * must keep its meaning: {0} is the current version and {1} the new one. Filling the filter row
 * with 歌名和歌词 and 所有诗集 in English gives "Filter: Titles and lyrics, All hymnals", the same as the
 * fixed row after it. Hints quote button labels, so “Add” must change in both rows.
 */
export const consoleMessages: MessageRows = {
  // Modes and navigation
  投影内容类型: ['投影內容類型', 'Content types', '송출 콘텐츠 종류'],
  经文: ['經文', 'Scripture', '성경'],
  诗歌: ['詩歌', 'Hymns', '찬양'],
  幻灯片: ['投影片', 'Slides', '슬라이드'],
  媒体: ['媒體', 'Media', '미디어'],
  倒计时: ['倒數計時', 'Countdown', '카운트다운'],
  定时提醒: ['定時提醒', 'Reminders', '예약 알림'],
  通知: ['通知', 'Notices', '공지'],
  展开侧边栏: ['展開側邊欄', 'Show sidebar', '사이드바 펼치기'],
  收起侧边栏: ['收起側邊欄', 'Hide sidebar', '사이드바 접기'],
  经文目录: ['經文目錄', 'Books', '성경 목록'],
  诗歌目录: ['詩歌目錄', 'Hymns', '찬양 목록'],
  文档库: ['文件庫', 'Documents', '문서 보관함'],
  倒计时任务: ['倒數計時任務', 'Countdowns', '카운트다운 작업'],
  本机: ['本機', 'Local', '이 컴퓨터'],
  播放控制: ['播放控制', 'Playback', '재생 제어'],
  选择诗歌: ['選擇詩歌', 'Choose a hymn', '찬양 선택'],
  选择经文: ['選擇經文', 'Choose a passage', '구절 선택'],

  // Search box
  查找: ['搜尋', 'Search', '찾기'],
  清空查找: ['清空搜尋', 'Clear search', '검색어 지우기'],
  '如 约 3 16 18，或经文关键词': [
    '如 約 3 16 18，或經文關鍵字',
    'e.g. John 3 16 18, or a word',
    '예: 요 3 16 18 또는 본문 검색어',
  ],
  按经文位置或正文查找: ['依經文位置或內文搜尋', 'Search by reference or text', '장절 또는 본문으로 찾기'],
  查找诗歌: ['搜尋詩歌', 'Search hymns', '찬양 찾기'],
  输入首号或歌名: ['輸入編號或歌名', 'Number or title', '번호 또는 제목 입력'],
  '输入首号、歌名或歌词': ['輸入編號、歌名或歌詞', 'Number, title or lyrics', '번호, 제목 또는 가사 입력'],
  筛选: ['篩選', 'Filter', '필터'],
  '筛选，{0}，{1}': ['篩選，{0}，{1}', 'Filter: {0}, {1}', '필터: {0}, {1}'],
  '筛选，歌名和歌词，所有诗集': [
    '篩選，歌名和歌詞，所有詩集',
    'Filter: Titles and lyrics, All hymnals',
    '필터: 제목과 가사, 모든 찬양집',
  ],
  查找范围: ['搜尋範圍', 'Search in', '찾을 범위'],
  歌名和歌词: ['歌名和歌詞', 'Titles and lyrics', '제목과 가사'],
  仅歌名: ['僅歌名', 'Titles only', '제목만'],
  诗集: ['詩集', 'Hymnal', '찬양집'],
  所有诗集: ['所有詩集', 'All hymnals', '모든 찬양집'],
  仅当前诗集: ['僅目前詩集', 'Current hymnal only', '현재 찬양집만'],

  // Settings menu
  设置: ['設定', 'Settings', '설정'],
  投屏设置: ['投影設定', 'Output settings', '송출 설정'],
  外观: ['外觀', 'Appearance', '화면 모드'],
  浅色: ['淺色', 'Light', '밝게'],
  深色: ['深色', 'Dark', '어둡게'],
  '外观设置保存失败，请重试。': [
    '外觀設定儲存失敗，請重試。',
    'The appearance could not be saved. Try again.',
    '화면 모드를 저장하지 못했습니다. 다시 시도하세요.',
  ],
  界面缩放: ['介面縮放', 'Zoom', '화면 배율'],
  缩小界面: ['縮小介面', 'Zoom out', '축소'],
  放大界面: ['放大介面', 'Zoom in', '확대'],
  '恢复到 100%': ['恢復到 100%', 'Reset to 100%', '100%로 되돌리기'],
  '当前界面缩放 {0}，恢复到 100%': [
    '目前介面縮放 {0}，恢復到 100%',
    'Zoom is {0}. Reset to 100%',
    '현재 화면 배율 {0}, 100%로 되돌리기',
  ],

  // Updates
  检查更新: ['檢查更新', 'Check for updates', '업데이트 확인'],
  下载安装包: ['下載安裝檔', 'Download installer', '설치 파일 다운로드'],
  '正在检查更新…': ['正在檢查更新…', 'Checking for updates…', '업데이트를 확인하는 중…'],
  '发现新版本 {1}。当前版本为 {0}。': [
    '發現新版本 {1}。目前版本為 {0}。',
    'Version {1} is available. You have version {0}.',
    '새 버전이 있습니다: {1}. 현재 버전: {0}.',
  ],
  '当前已是最新版本（{0}）。': [
    '目前已是最新版本（{0}）。',
    'You have the latest version ({0}).',
    '최신 버전을 사용 중입니다({0}).',
  ],
  '当前系统和处理器架构暂无可下载的版本。': [
    '目前系統和處理器架構尚無可下載的版本。',
    'There is no download for this system and processor yet.',
    '이 시스템과 프로세서용 다운로드가 아직 없습니다.',
  ],
  '此版本尚未配置更新服务。': [
    '此版本尚未設定更新服務。',
    'No update service is set up for this version.',
    '이 버전에는 업데이트 서비스가 설정되어 있지 않습니다.',
  ],
  '无法检查更新，请稍后重试。': [
    '無法檢查更新，請稍後重試。',
    'Unable to check for updates. Try again later.',
    '업데이트를 확인할 수 없습니다. 잠시 후 다시 시도하세요.',
  ],
  '无法打开下载链接，请重试。': [
    '無法開啟下載連結，請重試。',
    'The download link could not be opened. Try again.',
    '다운로드 링크를 열 수 없습니다. 다시 시도하세요.',
  ],

  // Shortcuts
  快捷键: ['快捷鍵', 'Shortcuts', '단축키'],
  '上一项／下一项': ['上一項／下一項', 'Previous / next item', '이전 / 다음 항목'],
  上屏预览内容: ['投影預覽內容', 'Show the preview', '미리보기 송출'],
  '显示／关闭通知': ['顯示／關閉通知', 'Show / hide notice', '공지 표시 / 숨기기'],
  上屏主题经文: ['投影主題經文', 'Show theme passage', '주제 구절 송출'],
  '选择第 1–9 屏': ['選擇第 1–9 頁', 'Choose screen 1–9', '1–9번째 화면 선택'],
  '上一页／下一页': ['上一頁／下一頁', 'Previous / next page', '이전 / 다음 페이지'],
  快速查经: ['快速查經', 'Look up Scripture', '성경 빨리 찾기'],
  '黑屏／恢复画面': ['黑畫面／恢復畫面', 'Black out / restore', '검은 화면 / 되돌리기'],
  连续选节: ['連續選節', 'Select several verses', '여러 절 이어서 선택'],
  滚动经文: ['捲動經文', 'Scroll Scripture', '성경 스크롤'],
  滚动诗歌: ['捲動詩歌', 'Scroll hymns', '찬양 스크롤'],

  // Workbench
  操作台视图: ['操作台檢視', 'Console view', '콘솔 보기'],
  内容: ['內容', 'Content', '콘텐츠'],
  投屏预览: ['投影預覽', 'Preview', '송출 미리보기'],
  工作台: ['工作台', 'Workbench', '작업대'],
  现场工作台: ['現場工作台', 'Live workbench', '현장 작업대'],
  展开现场工作台: ['展開現場工作台', 'Open live workbench', '현장 작업대 열기'],
  收起现场工作台: ['收起現場工作台', 'Close live workbench', '현장 작업대 닫기'],
  收起: ['收起', 'Close', '접기'],
  左右拖动调整宽度: ['左右拖曳調整寬度', 'Drag left or right to change the width', '좌우로 끌어 너비 조절'],
  恢复默认大小: ['恢復預設大小', 'Reset width', '기본 너비로 되돌리기'],

  // Recent list
  最近投影: ['最近投影', 'Recently shown', '최근 송출'],
  '暂无投影或清单记录。': ['尚無投影或清單記錄。', 'Nothing has been shown yet.', '아직 송출한 기록이 없습니다.'],
  '{0} 条': ['{0} 條', '{0}', '{0}개'],
  '第 {0} 页': ['第 {0} 頁', 'Page {0}', '{0}페이지'],
  恢复: ['恢復', 'Reopen', '다시 열기'],
  已清空同屏经文: ['已清空同畫面經文', 'Cleared passages', '비운 구절 모음'],
  '无法保存最近投影记录，请检查浏览器的本地存储。': [
    '無法儲存最近投影記錄，請檢查瀏覽器的本機儲存空間。',
    'The list of what was shown could not be saved. Check the local storage.',
    '최근 송출 기록을 저장할 수 없습니다. 로컬 저장소를 확인하세요.',
  ],
  '这份幻灯片已不在本机。': [
    '這份投影片已不在本機。',
    'These slides are no longer on this computer.',
    '이 슬라이드는 더 이상 이 컴퓨터에 없습니다.',
  ],
  '这首诗歌已不在本机诗库中。': [
    '這首詩歌已不在本機詩庫中。',
    'This hymn is no longer in the library on this computer.',
    '이 찬양은 더 이상 이 컴퓨터의 보관함에 없습니다.',
  ],

  // Same-screen passages
  多段经文同屏: ['多段經文同時顯示', 'Passages together', '함께 볼 구절'],
  '{0} 段': ['{0} 段', '{0}', '{0}개 구절'],
  加入同屏: ['加入同畫面', 'Add', '추가'],
  已加入: ['已加入', 'Added', '추가됨'],
  上移: ['上移', 'Move up', '위로 이동'],
  下移: ['下移', 'Move down', '아래로 이동'],
  移除: ['移除', 'Remove', '제거'],
  预览: ['預覽', 'Preview', '미리보기'],
  清空: ['清空', 'Clear', '비우기'],
  待上屏: ['待投影', 'Not on screen', '송출 대기'],
  已上屏: ['已投影', 'On screen', '송출됨'],
  '选择经文后，点击「加入同屏」。': [
    '選擇經文後，點選「加入同畫面」。',
    'Choose a passage, then press “Add”.',
    '구절을 선택한 뒤 ‘추가’를 누르세요.',
  ],
  待上屏的同屏经文: ['待投影的同畫面經文', 'Passages to show together', '송출 대기 중인 구절 모음'],
  同一屏显示的经文: ['同一畫面顯示的經文', 'Passages shown together', '함께 송출 중인 구절'],
  取消同屏预览: ['取消同畫面預覽', 'Cancel the passages in preview', '구절 모음 미리보기 취소'],
  预览同屏经文: ['預覽同畫面經文', 'Preview the passages', '구절 모음 미리보기'],
  预览大屏经文: ['預覽大螢幕經文', 'Preview the passages on screen', '송출 중인 구절 미리보기'],
  '同屏经文无法保存，刷新后可能会丢失更改。': [
    '同畫面經文無法儲存，重新載入後可能會遺失變更。',
    'The passages could not be saved. Changes may be lost when the console reloads.',
    '구절 모음을 저장할 수 없습니다. 새로 고치면 변경 내용이 사라질 수 있습니다.',
  ],

  // Readiness of material
  '指定的歌词或谱式已不可用。': [
    '指定的歌詞或譜式已無法使用。',
    'These lyrics or this score are no longer available.',
    '지정한 가사나 악보를 더 이상 사용할 수 없습니다.',
  ],
  '歌谱需要联网下载。': [
    '歌譜需要連線下載。',
    'Connect to the internet to download the score.',
    '악보를 내려받으려면 인터넷에 연결하세요.',
  ],
  '找不到本机素材。': [
    '找不到本機素材。',
    'The file is not on this computer.',
    '이 컴퓨터에서 자료를 찾을 수 없습니다.',
  ],
  '临时页的图片无法读取。': [
    '臨時頁的圖片無法讀取。',
    'The picture of the quick page cannot be read.',
    '임시 페이지의 그림을 읽을 수 없습니다.',
  ],
  '没有匹配内容。': ['沒有相符的內容。', 'Nothing matches.', '일치하는 내용이 없습니다.'],

  // Unsaved changes of a task editor
  未保存的修改: ['未儲存的修改', 'Unsaved changes', '저장하지 않은 변경 사항'],
  '有尚未保存的修改，是否放弃？': [
    '有尚未儲存的修改，是否放棄？',
    'There are unsaved changes. Discard them?',
    '저장하지 않은 변경 사항이 있습니다. 버릴까요?',
  ],
  继续编辑: ['繼續編輯', 'Keep editing', '계속 편집'],
  放弃修改: ['放棄修改', 'Discard changes', '변경 사항 버리기'],
  '请等待当前操作完成后再切换语言。': [
    '請等待目前操作完成後再切換語言。',
    'Wait for the current operation to finish, then change the language.',
    '현재 작업이 끝난 뒤 언어를 바꾸세요.',
  ],
  '请先保存当前任务的修改，再切换语言。': [
    '請先儲存目前任務的修改，再切換語言。',
    'Save your changes before you change the language.',
    '변경 사항을 저장한 뒤 언어를 바꾸세요.',
  ],
}
