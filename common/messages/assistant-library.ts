// Texts of the contents that can be put into a list.
import type { MessageRows } from '../message-rows.ts'

/**
 * Holds the words for choosing, importing and pinning contents, many of them with a gap for a name
 * or a count. `t` looks the row up first and fills the gap afterwards, so callers pass the key
 * with `{0}` still in it and the value apart: `已加入 {0} 项。` with 3 becomes "Added: 3." in English.
 * A text with the value already in it would find no row. Values go in as they are, untranslated,
 * and a missing one leaves its `{0}` standing. Even `{0}：{1}` needs its row, because English and
 * Korean write another colon.
 */
export const assistantLibraryMessages: MessageRows = {
  文件为空或类型不支持: [
    '檔案為空或類型不支援',
    'The file is empty or of another type',
    '파일이 비어 있거나 지원하지 않는 형식입니다',
  ],
  '请选择同类型的素材。': ['請選擇同類型的素材。', 'Choose a file of the same kind.', '같은 종류의 파일을 선택하세요.'],
  '无法读取媒体格式。': [
    '無法讀取媒體格式。',
    'The format of this file can’t be played.',
    '이 파일의 형식을 읽을 수 없습니다.',
  ],
  '读取媒体超时，请检查文件。': [
    '讀取媒體逾時，請檢查檔案。',
    'Reading the file took too long. Please check it.',
    '파일을 읽는 데 너무 오래 걸립니다. 파일을 확인하세요.',
  ],
  '固定后可在「常用」随时调用。': [
    '固定後可在「常用」隨時調用。',
    'Pinned items are always at hand under “Pinned”.',
    '고정한 항목은 ‘자주 쓰는 항목’에서 언제든 쓸 수 있습니다.',
  ],
  '插入到「{0}」之后': ['插入到「{0}」之後', 'Goes in after “{0}”', '‘{0}’ 다음에 추가'],
  添加到流程末尾: ['新增到流程末尾', 'Goes to the end of the order', '순서 맨 끝에 추가'],
  导入幻灯片: ['匯入投影片', 'Import slides', '슬라이드 가져오기'],
  从文档库添加: ['從文件庫新增', 'Add a document', '문서에서 추가'],
  '新建临时幻灯片…': ['新增臨時投影片…', 'New quick slide…', '임시 슬라이드 만들기…'],
  '编辑后可立即上屏，或加入本场流程。': [
    '編輯後可立即上屏，或加入本場流程。',
    'Edit it, then show it at once or put it into this service.',
    '편집한 뒤 바로 송출하거나 이번 예배에 추가할 수 있습니다.',
  ],
  导入音视频: ['匯入影音', 'Import sound or video', '오디오·동영상 가져오기'],
  诗歌首号或名称: ['詩歌首號或名稱', 'Number or name of the song', '찬양 번호 또는 제목'],
  '搜索 {0}': ['搜尋 {0}', 'Search: {0}', '검색: {0}'],
  诗歌类型: ['詩歌類型', 'Material', '찬양 자료'],
  '请输入首号或名称缩小范围。': [
    '請輸入首號或名稱縮小範圍。',
    'There are more. Type a number or a name.',
    '더 있습니다. 번호나 제목을 입력하세요.',
  ],
  加入流程: ['加入流程', 'Add', '순서에 추가'],
  已固定: ['已固定', 'Pinned', '고정됨'],
  '{0}：{1}': ['{0}：{1}', '{0}: {1}', '{0}: {1}'],
  '正在导入：{0}': ['正在匯入：{0}', 'Importing: {0}', '가져오는 중: {0}'],
  '已固定 {0} 项。': ['已固定 {0} 項。', 'Pinned: {0}.', '{0}개를 고정했습니다.'],
  '已加入 {0} 项。': ['已加入 {0} 項。', 'Added: {0}.', '{0}개를 추가했습니다.'],
  '未导入：{0}': ['未匯入：{0}', 'Not imported: {0}', '가져오지 못함: {0}'],
  '找不到原文件，请重新导入。': [
    '找不到原檔案，請重新匯入。',
    'The file is gone. Please import it again.',
    '원본 파일을 찾을 수 없습니다. 다시 가져오세요.',
  ],
  活动开始倒计时: ['活動開始倒數計時', 'Countdown to the start', '시작 카운트다운'],
  提示文字: ['提示文字', 'Message', '안내 문구'],
  '活动即将开始，请稍候': ['活動即將開始，請稍候', 'We’re about to begin', '곧 시작합니다'],
  结束文字: ['結束文字', 'Message at the end', '종료 문구'],
  保存并加入待播: ['儲存並加入待播', 'Save and add', '저장하고 추가'],
  保存并固定: ['儲存並固定', 'Save and pin', '저장하고 고정'],
}
