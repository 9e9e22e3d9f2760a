// References, editions and their texts.
import type { MessageRows } from '../message-rows.ts'

/**
 * Gives edition names, the reference hint and loading errors in traditional Chinese, English and
 * Korean, keyed by the simplified text. Edition names are rows too, so they can differ by
 * language: KRV stays KRV in Chinese and English but becomes 개역한글 in Korean, while WEB is the same
 * throughout. The sample references are localised rather than copied, 约 3:16 turning into “John
 * 3:16” and ‘요 3:16’, since users type the book name of their own language. Some error keys have
 * no final 。 and must be requested without it.
 */
export const scriptureMessages: MessageRows = {
  和合本: ['和合本', 'Union Version', '화합본'],
  WEB: ['WEB', 'WEB', 'WEB'],
  KRV: ['KRV', 'KRV', '개역한글'],
  '试试「约 3:16」或「约 3 16 18」。': [
    '試試「約 3:16」或「約 3 16 18」。',
    'Try “John 3:16” or “John 3 16 18”.',
    '‘요 3:16’ 또는 ‘요 3 16 18’처럼 입력해 보세요.',
  ],
  '找不到这个经文范围，请检查章号和节号。': [
    '找不到這個經文範圍，請檢查章號和節號。',
    'There is no such passage. Check the chapter and verse numbers.',
    '해당 구절이 없습니다. 장과 절 번호를 확인하세요.',
  ],
  经文数据格式有误: ['經文資料格式有誤', 'The Bible text has a format error', '성경 본문의 형식이 잘못되었습니다'],
  经文数据不完整: ['經文資料不完整', 'The Bible text is incomplete', '성경 본문에 빠진 부분이 있습니다'],
  经文数据读取失败: ['經文資料讀取失敗', 'The Bible text could not be read', '성경 본문을 읽지 못했습니다'],
  '经文版本不可用，请重新选择。': [
    '經文版本無法使用，請重新選擇。',
    'This Bible edition is not available. Choose another one.',
    '이 역본은 사용할 수 없습니다. 다른 역본을 선택하세요.',
  ],
  '经文文件校验失败，请重新安装或恢复原始资料。': [
    '經文檔案驗證失敗，請重新安裝或還原原始資料。',
    'The Bible text file was changed or damaged. Reinstall the program or restore the original file.',
    '성경 본문 파일이 변경되었거나 손상되었습니다. 프로그램을 다시 설치하거나 원본 파일을 복원하세요.',
  ],
}
