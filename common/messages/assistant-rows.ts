// Texts of the assistant's rows, of its dialogs and of the passage lookup.
import type { MessageRows } from '../message-rows.ts'

/**
 * Labels the rows of the list, their menus and dialogs, and the search for passages. A lookup
 * takes the whole text and not its parts, so `播放` does nothing for `播放位置`, which has a row of its
 * own. In a `uiHTML` template the placeholders are numbered across the whole template, attributes
 * included: `预览 {0}` is found only if its value is the template's first, while as the second it
 * would be asked for as `预览 {1}` and stay Chinese. With `t` the numbers start afresh at each call.
 */
export const assistantRowMessages: MessageRows = {
  '第 {0} 项': ['第 {0} 項', 'Item {0}', '{0}번째 항목'],
  '预览 {0}': ['預覽 {0}', 'Preview {0}', '{0} 미리보기'],
  背景音频: ['背景音訊', 'Background audio', '배경 오디오'],
  '后台播放 · 大屏保持原画面': [
    '背景播放 · 大螢幕保持原畫面',
    'In the background · the screens stay as they are',
    '배경에서 재생 · 화면은 그대로',
  ],
  '投屏播放 · 切换大屏画面': [
    '投影播放 · 切換大螢幕畫面',
    'On the screens · replaces what they show',
    '화면에서 재생 · 화면 내용이 바뀜',
  ],
  需重新选择位置: ['需重新選擇位置', 'Needs a new place', '위치를 다시 선택하세요'],
  播放: ['播放', 'Play', '재생'],
  在此页后添加: ['在此頁後新增', 'Add after this page', '이 페이지 다음에 추가'],
  在此项后添加: ['在此項後新增', 'Add after this item', '이 항목 다음에 추가'],
  移到播放末尾: ['移到播放末尾', 'Move to the end', '맨 끝으로 이동'],
  重命名清单项目: ['重新命名清單項目', 'Rename the item', '항목 이름 바꾸기'],
  项目名称: ['項目名稱', 'Name of the item', '항목 이름'],
  '请输入项目名称。': ['請輸入項目名稱。', 'Enter a name.', '항목 이름을 입력하세요.'],
  '已从清单移除，原素材仍保留。': [
    '已從清單移除，原素材仍保留。',
    'Removed from the list. The content itself stays.',
    '목록에서 제거했습니다. 원본 자료는 그대로 있습니다.',
  ],
  播放位置: ['播放位置', 'Position', '재생 위치'],
  上移整份文档: ['上移整份文件', 'Move the whole document up', '문서 전체를 위로 이동'],
  下移整份文档: ['下移整份文件', 'Move the whole document down', '문서 전체를 아래로 이동'],
  播放音频: ['播放音訊', 'Play audio', '오디오 재생'],
  开始倒计时: ['開始倒數計時', 'Start', '카운트다운 시작'],
  '清空常用？': ['清空常用？', 'Clear the pinned items?', '고정 항목을 비울까요?'],
  '将移除所有已固定的素材。素材库和本场流程会保留。': [
    '將移除所有已固定的素材。素材庫和本場流程會保留。',
    'All pinned items are removed. The libraries and this service stay as they are.',
    '고정한 항목을 모두 제거합니다. 자료실과 이번 예배는 그대로 둡니다.',
  ],
  确认清空: ['確認清空', 'Clear', '비우기'],
  '已清空常用。': ['已清空常用。', 'The pinned items have been cleared.', '고정 항목을 비웠습니다.'],
  '可按章节、关键词查找，也可按卷章节点选。': [
    '可按章節、關鍵字搜尋，也可按卷章節點選。',
    'Find a passage by reference or words, or choose book, chapter and verse.',
    '장절이나 단어로 찾거나 책, 장, 절을 선택하세요.',
  ],
  '正在查找…': ['正在搜尋…', 'Searching…', '찾는 중…'],
  '读取清单失败，请重试。': [
    '讀取清單失敗，請重試。',
    'The list could not be read. Try again.',
    '목록을 읽지 못했습니다. 다시 시도하세요.',
  ],
  本场最近投影的经文: ['本場最近投影的經文', 'Passages shown in this service', '이번 예배에서 송출한 구절'],
  '显示 {0} 条经文。': ['顯示 {0} 條經文。', 'Passages: {0}.', '구절 {0}개를 표시합니다.'],
  选择书卷: ['選擇書卷', 'Choose a book', '책 선택'],
  选择章号: ['選擇章號', 'Choose a chapter', '장 선택'],
}
