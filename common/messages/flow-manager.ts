// Texts of the room of the saved flows.
import type { MessageRows } from '../message-rows.ts'

/**
 * Maps the Simplified Chinese wording of the saved-flow screens to three translations: Traditional
 * Chinese, English and Korean, in that order. The key doubles as the Simplified text, so rewording
 * it also changes the name under which the row is found. The rows are plain data without logic,
 * and numbered slots such as {0} stand where a value belongs.
 */
export const flowManagerMessages: MessageRows = {
  返回播控: ['返回播放助手', 'Back to the assistant', '송출 도우미로'],
  已保存的流程: ['已儲存的流程', 'Saved services', '저장된 예배 순서'],
  搜索流程: ['搜尋流程', 'Search services', '순서 검색'],
  '没有匹配的流程。': ['沒有符合的流程。', 'No services match.', '일치하는 순서가 없습니다.'],
  流程详情: ['流程詳細資料', 'Service details', '순서 세부 정보'],
  当前流程: ['目前流程', 'Current', '현재'],
  打开流程: ['開啟流程', 'Open service', '순서 열기'],

  新建流程: ['新增流程', 'New service', '새 순서'],
  复制流程: ['複製流程', 'Copy service', '순서 복사'],
  从上次复制: ['從上次複製', 'Copy the last service', '지난 예배에서 복사'],
  重命名流程: ['重新命名流程', 'Rename service', '순서 이름 바꾸기'],
  上次流程: ['上次流程', 'Last service', '지난 예배'],
  '{0} 副本': ['{0} 副本', '{0} copy', '{0} 사본'],
  流程名称: ['流程名稱', 'Service name', '순서 이름'],
  '请输入流程名称。': ['請輸入流程名稱。', 'Enter a name for the service.', '순서 이름을 입력하세요.'],
  包含本场临时插入的项目: [
    '包含本場臨時插入的項目',
    'Include items added during the service',
    '예배 중에 추가한 항목 포함',
  ],
  选择已有文档: ['選擇現有文件', 'Document', '문서 선택'],
  请选择文档: ['請選擇文件', 'Choose a document', '문서를 선택하세요'],
  新建并打开: ['新增並開啟', 'Create and open', '만들어 열기'],
  复制并打开: ['複製並開啟', 'Copy and open', '복사하여 열기'],

  追加当前文档: ['附加目前文件', 'Add the open document', '현재 문서 추가'],
  '已追加当前文档的 {0} 页。': [
    '已附加目前文件的 {0} 頁。',
    'Pages added from the open document: {0}.',
    '현재 문서의 {0}페이지를 추가했습니다.',
  ],
  删除流程: ['刪除流程', 'Delete service', '순서 삭제'],
  '删除「{0}」？': ['刪除「{0}」？', 'Delete “{0}”?', '‘{0}’ 순서를 삭제할까요?'],
  '删除后无法恢复。文档和素材仍保留在资料库中。': [
    '刪除後無法復原。文件和素材仍保留在本機。',
    'This cannot be undone. Documents and media stay in the library.',
    '삭제하면 되돌릴 수 없습니다. 문서와 자료는 자료실에 남아 있습니다.',
  ],

  '{0} 个项目': ['{0} 個項目', 'Items: {0}', '항목 {0}개'],
  '这份流程还没有待播项目。': [
    '這份流程還沒有待播項目。',
    'There is nothing to play in this service yet.',
    '이 순서에는 아직 항목이 없습니다.',
  ],
  搜索项目名称或序号: ['搜尋項目名稱或序號', 'Search by name or number', '이름 또는 번호 검색'],
  筛选项目类型: ['篩選項目類型', 'Filter by type', '유형별로 보기'],
  全部类型: ['全部類型', 'All types', '모든 유형'],
  '没有匹配项。': ['沒有符合的項目。', 'Nothing matches.', '일치하는 항목이 없습니다.'],
  在播控中查看: ['在播放助手中檢視', 'View in the assistant', '송출 도우미에서 보기'],
  打开流程并查看: ['開啟流程並檢視', 'Open service and view', '순서를 열고 보기'],
  '项目已更改，请重新打开流程。': [
    '項目已變更，請重新開啟流程。',
    'The items have changed. Open the service again.',
    '항목이 변경되었습니다. 순서를 다시 여세요.',
  ],
}
