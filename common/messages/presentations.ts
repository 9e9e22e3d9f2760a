// Texts of the document library and of document packages.
import type { MessageRows } from '../message-rows.ts'

/**
 * Supplies the library's labels, questions and failure texts, keyed by the simplified Chinese
 * wording, with traditional Chinese, English and Korean in fixed positions. Swapping two strings
 * in a row would still be valid strings but show the wrong language. Punctuation belongs to the
 * key: '跳转…' gives “Go to…” while 跳转 gives “Go”, so dropping the ellipsis picks a different row.
 * Keys with punctuation or spaces need quotes, whereas plain Chinese words are valid property
 * names without them. No row here takes a placeholder.
 */
export const presentationMessages: MessageRows = {
  快速使用: ['快速使用', 'Quick use', '빠른 사용'],
  '幻灯片文档库将在后续版本提供。': [
    '投影片文件庫將在後續版本提供。',
    'The slide library comes in a later version.',
    '슬라이드 보관함은 이후 버전에서 제공됩니다.',
  ],
  导入说明: ['匯入說明', 'About importing', '가져오기 안내'],
  '导入幻灯片…': ['匯入投影片…', 'Import slides…', '슬라이드 가져오기…'],
  '支持 PPTX、PPT、PDF 和岚光文档包，可一次选择多份。': [
    '支援 PPTX、PPT、PDF 和嵐光文件包，可一次選擇多份。',
    'PPTX, PPT, PDF and document packages, several at once.',
    'PPTX, PPT, PDF 및 문서 패키지를 한 번에 여러 개 선택할 수 있습니다.',
  ],
  新建幻灯片: ['新增投影片', 'New slides', '새 슬라이드'],
  已保存的文档: ['已儲存的文件', 'Saved documents', '저장된 문서'],
  查找文档: ['尋找文件', 'Find a document', '문서 찾기'],
  清除搜索: ['清除搜尋', 'Clear search', '검색 지우기'],
  还没有演示文档: ['還沒有簡報文件', 'No documents yet', '아직 문서가 없습니다'],
  重新加载文档: ['重新載入文件', 'Load documents again', '문서 다시 불러오기'],
  导出文档: ['匯出文件', 'Export document', '문서 내보내기'],
  复制文档: ['複製文件', 'Duplicate document', '문서 복제'],
  编辑文档: ['編輯文件', 'Edit document', '문서 편집'],
  查看页面: ['檢視頁面', 'View pages', '페이지 보기'],
  '跳转…': ['跳轉…', 'Go to…', '이동…'],
  跳转到分组: ['跳轉到分組', 'Go to group', '그룹으로 이동'],
  上一页: ['上一頁', 'Previous page', '이전 페이지'],
  跳到指定页: ['跳到指定頁', 'Go to a page', '페이지로 이동'],
  页码: ['頁碼', 'Page number', '페이지 번호'],
  跳转: ['跳轉', 'Go', '이동'],
  '删除本机文档？': ['刪除本機文件？', 'Delete this document?', '이 문서를 삭제할까요?'],
  '此操作只移除本机文档，不会删除已上传的云端副本。': [
    '此操作只移除本機文件，不會刪除已上傳的雲端副本。',
    'This only removes the document from this computer. A copy in the cloud stays.',
    '이 컴퓨터의 문서만 삭제됩니다. 클라우드에 올린 사본은 그대로 남습니다.',
  ],
  删除: ['刪除', 'Delete', '삭제'],
  '选择文件…': ['選擇檔案…', 'Choose files…', '파일 선택…'],
  '无法导出文档，请重试。': [
    '無法匯出文件，請重試。',
    'The document could not be exported. Please try again.',
    '문서를 내보낼 수 없습니다. 다시 시도해 주세요.',
  ],
}
