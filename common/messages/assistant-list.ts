// Texts of the assistant's lists, and of the documents that they come from.
import type { MessageRows } from '../message-rows.ts'

/**
 * Supplies the messages about building, updating, copying and deleting a service, some of which
 * take several values. The number in a placeholder is the value's position in the array given to
 * `t`, so each translation has to keep the numbers of its key, wherever its grammar puts them. For
 * `已将「{0}」的 {1} 页和 {2} 个插入项加入本场流程。` the values A, 3 and 2 give "Added “A” (pages: 3, other items:
 * 2)." in English. Counts stand after a colon there, which reads right for one as for many.
 * Filling is a single pass, so a title that itself contains `{1}` stays as typed.
 */
export const assistantListMessages: MessageRows = {
  本场流程: ['本場流程', 'This service', '이번 예배'],
  '文档已切换，请重新操作。': [
    '文件已切換，請重新操作。',
    'Another list has been opened. Try again.',
    '다른 목록이 열렸습니다. 다시 시도하세요.',
  ],
  '读取流程失败：{0}': ['讀取流程失敗：{0}', 'The list could not be read: {0}', '목록을 읽지 못했습니다: {0}'],
  '找不到这份流程。': ['找不到這份流程。', 'This service no longer exists.', '이 순서를 찾을 수 없습니다.'],
  '清单正在读取，请稍候。': [
    '清單正在讀取，請稍候。',
    'The list is being read. Please wait.',
    '목록을 읽는 중입니다. 잠시만 기다리세요.',
  ],
  '清单已同步其他窗口的更改，请重试。': [
    '清單已同步其他視窗的變更，請重試。',
    'Another window has changed the list. It is up to date now; try again.',
    '다른 창에서 바꾼 목록을 불러왔습니다. 다시 시도하세요.',
  ],
  '「{0}」已播过。要将它加入下一项再播一次吗？': [
    '「{0}」已播過。要將它加入下一項再播一次嗎？',
    '“{0}” has been played. Play it once more, as the next item?',
    '‘{0}’ 항목은 이미 재생했습니다. 다음 항목으로 한 번 더 재생할까요?',
  ],
  '继续「{0}」 · {1} 项': ['繼續「{0}」 · {1} 項', 'Go on with “{0}” · {1}', '‘{0}’ 계속 · {1}개'],
  再播一次: ['再播一次', 'Play again', '다시 재생'],
  '已将「{0}」设为下一项。': ['已將「{0}」設為下一項。', '“{0}” is next.', '다음 항목: ‘{0}’'],
  '该曲目已在本场流程中。': [
    '該曲目已在本場流程中。',
    'The song is already in this service.',
    '이 곡은 이미 이번 예배에 있습니다.',
  ],
  '请先在本场流程中选中插入位置。': [
    '請先在本場流程中選取插入位置。',
    'First choose the item in this service after which it should go.',
    '먼저 이번 예배에서 넣을 위치를 선택하세요.',
  ],
  '已设为本场第一项。': ['已設為本場第一項。', 'It is the first item now.', '첫 번째 항목으로 넣었습니다.'],
  '已加入本场流程。': ['已加入本場流程。', 'Added to this service.', '이번 예배에 추가했습니다.'],
  '已插入「{0}」之后。': ['已插入「{0}」之後。', 'Added after “{0}”.', '‘{0}’ 다음에 넣었습니다.'],
  更新播放顺序: ['更新播放順序', 'Update the order', '재생 순서 업데이트'],
  '有插入内容的原页面已移除，请重新选择位置。': [
    '有插入內容的原頁面已移除，請重新選擇位置。',
    'A page with items added after it is gone. Choose a new place for these items.',
    '추가 항목이 있던 페이지가 없어졌습니다. 위치를 다시 선택하세요.',
  ],
  '请先打开要加入流程的文档。': [
    '請先開啟要加入流程的文件。',
    'First open the document that you want to add.',
    '먼저 순서에 넣을 문서를 여세요.',
  ],
  切换播放文档并上屏: ['切換播放文件並投影', 'Play this instead', '이 문서로 바꿔 송출'],
  '请先切换播放文档。': ['請先切換播放文件。', 'Something else is being played.', '먼저 재생할 문서를 바꾸세요.'],
  '这份文档有待更新的页面，请先更新待播页。': [
    '這份文件有待更新的頁面，請先更新待播頁。',
    'Some pages of this document are outdated. First update them.',
    '이 문서에 업데이트할 페이지가 있습니다. 먼저 업데이트하세요.',
  ],
  '这份文档的页面已经在本场流程中。': [
    '這份文件的頁面已經在本場流程中。',
    'The pages of this document are already in this service.',
    '이 문서의 페이지는 이미 이번 예배에 있습니다.',
  ],
  '已将「{0}」的 {1} 页和 {2} 个插入项加入本场流程。': [
    '已將「{0}」的 {1} 頁和 {2} 個插入項加入本場流程。',
    'Added “{0}” (pages: {1}, other items: {2}).',
    '‘{0}’의 {1}페이지와 추가 항목 {2}개를 이번 예배에 넣었습니다.',
  ],
  '已将「{0}」的 {1} 页加入本场流程。': [
    '已將「{0}」的 {1} 頁加入本場流程。',
    'Added “{0}” (pages: {1}).',
    '‘{0}’의 {1}페이지를 이번 예배에 넣었습니다.',
  ],
  '本场流程已更改，请重新检查。': [
    '本場流程已變更，請重新檢查。',
    'This service has changed. Check again.',
    '이번 예배가 바뀌었습니다. 다시 확인하세요.',
  ],
  '文档又有更新，请重新检查。': [
    '文件又有更新，請重新檢查。',
    'The document has changed again. Check once more.',
    '문서가 또 바뀌었습니다. 다시 확인하세요.',
  ],
  更新本场流程: ['更新本場流程', 'Update this service', '이번 예배 업데이트'],
  '可更新 {0} 个待播页，保留流程顺序和插播内容。': [
    '可更新 {0} 個待播頁，保留流程順序和插播內容。',
    'Pages that can be updated: {0}. The order and all other items stay.',
    '{0}페이지를 업데이트할 수 있습니다. 순서와 다른 항목은 그대로 둡니다.',
  ],
  '没有可安全更新的待播页。': [
    '沒有可安全更新的待播頁。',
    'There are no pages that can be updated safely.',
    '안전하게 업데이트할 페이지가 없습니다.',
  ],
  '原第 {0} 页「{1}」→ 第 {2} 页「{3}」': [
    '原第 {0} 頁「{1}」→ 第 {2} 頁「{3}」',
    'Page {0} “{1}” → page {2} “{3}”',
    '{0}페이지 ‘{1}’ → {2}페이지 ‘{3}’',
  ],
  '以下页面已删除或无法匹配，请在流程中手动替换：{0}': [
    '以下頁面已刪除或無法比對，請在流程中手動替換：{0}',
    'These pages were deleted or cannot be matched. Replace them in the service by hand: {0}',
    '다음 페이지는 없어졌거나 찾을 수 없습니다. 직접 바꾸세요: {0}',
  ],
  返回流程管理: ['返回流程管理', 'Back to services', '순서 관리로 돌아가기'],
  '已更新本场流程中的 {0} 页。': [
    '已更新本場流程中的 {0} 頁。',
    'Pages of this service updated: {0}.',
    '이번 예배의 {0}페이지를 업데이트했습니다.',
  ],
  确认更新: ['確認更新', 'Update', '업데이트'],
  '已有同名流程，请换一个名称。': [
    '已有同名流程，請換一個名稱。',
    'There is a service with this name already. Choose another name.',
    '같은 이름의 순서가 있습니다. 다른 이름을 쓰세요.',
  ],
  '文档 · {0}': ['文件 · {0}', 'Document · {0}', '문서 · {0}'],
  '已复制流程，播放进度从头开始。': [
    '已複製流程，播放進度從頭開始。',
    'The service has been copied and starts from its beginning.',
    '순서를 복사했습니다. 처음부터 재생합니다.',
  ],
  '已打开「{0}」。': ['已開啟「{0}」。', 'Opened “{0}”.', '‘{0}’ 순서를 열었습니다.'],
  '流程名称已更新。': ['流程名稱已更新。', 'The name has been changed.', '이름을 바꿨습니다.'],
  '流程已更改，请重新打开流程管理。': [
    '流程已變更，請重新開啟流程管理。',
    'The services have changed. Open them again.',
    '순서가 바뀌었습니다. 순서 관리를 다시 여세요.',
  ],
  '已删除「{0}」。当前流程为「{1}」。': [
    '已刪除「{0}」。目前流程為「{1}」。',
    'Deleted “{0}”. “{1}” is open now.',
    '‘{0}’ 순서를 삭제했습니다. 지금 열린 순서: ‘{1}’',
  ],
  '已删除「{0}」。': ['已刪除「{0}」。', 'Deleted “{0}”.', '‘{0}’ 순서를 삭제했습니다.'],
  '已固定到常用。': ['已固定到常用。', 'Pinned.', '고정했습니다.'],
  '此素材已固定。': ['此素材已固定。', 'This is pinned already.', '이미 고정한 항목입니다.'],
  '已从常用移除。': ['已從常用移除。', 'No longer pinned.', '고정을 해제했습니다.'],
}
