// Texts of the assistant's lists, and of the documents that they come from.
import type { MessageRows } from '../message-rows.ts'

export const assistantListMessages: MessageRows = {
  本场流程: ['本場流程', 'This service', '이번 예배'],
  '文档已切换，请重新操作。': [
    '文件已切換，請重新操作。',
    'Another list has been opened. Please try again.',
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
    'Another window has changed the list. It is up to date now; please try again.',
    '다른 창에서 바꾼 목록을 불러왔습니다. 다시 시도하세요.',
  ],
}
