// Texts of the contents that can be put into a list.
import type { MessageRows } from '../message-rows.ts'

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
}
