// Texts of the import of slide files: progress, failures and what to check on a page.
import type { MessageRows } from '../message-rows.ts'

export const importMessages: MessageRows = {
  '此版本还不能导入这种文件。': [
    '此版本還不能匯入這種檔案。',
    'This version cannot import files of this kind yet.',
    '이 버전에서는 아직 이런 파일을 가져올 수 없습니다.',
  ],
}
