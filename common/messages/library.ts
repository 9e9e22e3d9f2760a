// Texts of the library: refusals of the host, failures in the pages and the migration of older data.
import type { MessageRows } from '../message-rows.ts'

/**
 * Words the failures of storing and reading data on this computer, and the progress and
 * interruptions of moving older data to SQLite. The texts differ mainly in what the user can do
 * next, such as reopening an item, freeing space, checking permissions or restoring a backup. Keys
 * are Simplified Chinese sentences with Traditional Chinese, English and Korean as values, and no
 * row takes a slot.
 */
export const libraryMessages: MessageRows = {
  '资料批次过大。': ['資料批次過大。', 'Too many changes at once.', '한 번에 저장할 항목이 너무 많습니다.'],
  '资料已在另一个窗口更新，请重新打开后再试。': [
    '資料已在另一個視窗更新，請重新開啟後再試。',
    'This item was changed in another window. Reopen it and try again.',
    '다른 창에서 자료가 변경되었습니다. 다시 연 다음 시도하세요.',
  ],
  '资料已存在。': ['資料已存在。', 'This item already exists.', '이미 있는 자료입니다.'],
  '资料不能为空。': ['資料不能為空。', 'The item cannot be empty.', '자료는 비워 둘 수 없습니다.'],
  '附件尚未完整保存，请重新导入。': [
    '附件尚未完整儲存，請重新匯入。',
    'The attachment was not fully saved. Import it again.',
    '첨부 파일이 완전히 저장되지 않았습니다. 다시 가져오세요.',
  ],
  '备播素材校验失败。': [
    '備播素材驗證失敗。',
    'The prepared media did not pass verification.',
    '준비된 미디어의 검증에 실패했습니다.',
  ],
  '资料库版本高于当前软件，请使用较新版本打开。': [
    '資料庫版本高於目前軟體，請使用較新版本開啟。',
    'This library was made by a newer version. Open it with that version or a later one.',
    '이 자료실은 더 최신 버전에서 만들어졌습니다. 최신 버전으로 여세요.',
  ],
  '本机存储空间不足，请清理后重试。': [
    '本機儲存空間不足，請清理後重試。',
    'This computer has run out of storage space. Free some up and try again.',
    '컴퓨터의 저장 공간이 부족합니다. 공간을 확보한 후 다시 시도하세요.',
  ],
  '没有访问权限，请检查文件夹的权限。': [
    '沒有存取權限，請檢查資料夾的權限。',
    'Access was denied. Check the permissions of the folder.',
    '접근이 거부되었습니다. 폴더의 권한을 확인하세요.',
  ],
  '本机资料库有损坏，请从备份恢复。': [
    '本機資料庫有損壞，請從備份還原。',
    'The library on this computer is damaged. Restore it from a backup.',
    '이 컴퓨터의 자료실이 손상되었습니다. 백업에서 복원하세요.',
  ],
  '资料超过单次保存大小限制。': [
    '資料超過單次儲存大小限制。',
    'This is too large to save at once.',
    '한 번에 저장할 수 있는 크기를 초과했습니다.',
  ],
  '找不到附件，请从备份恢复。': [
    '找不到附件，請從備份還原。',
    'The attachment is missing. Restore it from a backup.',
    '첨부 파일을 찾을 수 없습니다. 백업에서 복원하세요.',
  ],
  '无法访问本机资料库。': [
    '無法存取本機資料庫。',
    'The library on this computer cannot be reached.',
    '이 컴퓨터의 자료실에 접근할 수 없습니다.',
  ],
  '无法保存附件。': ['無法儲存附件。', 'The attachment could not be saved.', '첨부 파일을 저장할 수 없습니다.'],
  '附件读取失败，请检查本机资料库或从备份恢复。': [
    '附件讀取失敗，請檢查本機資料庫或從備份還原。',
    'The attachment could not be read. Check the library on this computer or restore a backup.',
    '첨부 파일을 읽지 못했습니다. 이 컴퓨터의 자료실을 확인하거나 백업에서 복원하세요.',
  ],
  '设置保存失败。': [
    '設定儲存失敗，請重試。',
    'The setting could not be saved. Try again.',
    '설정을 저장하지 못했습니다. 다시 시도하세요.',
  ],
  '请关闭其他旧版窗口后重新打开，继续迁移资料。': [
    '請關閉其他舊版視窗後重新開啟，繼續遷移資料。',
    'Close any windows of the older version, then reopen to continue moving your data.',
    '이전 버전의 다른 창을 모두 닫고 다시 열면 자료 이전이 계속됩니다.',
  ],
  '无法读取旧资料，迁移已停止。': [
    '無法讀取舊資料，遷移已停止。',
    'The older data could not be read, so moving it has stopped.',
    '이전 자료를 읽을 수 없어 이전을 중지했습니다.',
  ],
  '正在把本机资料迁移到 SQLite，请保持窗口打开。原资料会保留。': [
    '正在將本機資料遷移至 SQLite，請保持視窗開啟。原資料會保留。',
    'Moving the data on this computer to SQLite. Keep this window open. The original data is kept.',
    '이 컴퓨터의 자료를 SQLite로 옮기는 중입니다. 창을 닫지 마세요. 원본 자료는 그대로 유지됩니다.',
  ],
}
