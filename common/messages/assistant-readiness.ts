// Texts of the opening check and of the document picker.
import type { MessageRows } from '../message-rows.ts'

/**
 * Covers the check before a service: its outcome, the problems found and the actions that solve
 * them. Values are positional, so `本机可播放 · {0}/{1} 项` wants the playable count first and the total
 * second: 3 and 5 give "3 of 5 items can be played here". A count of 0 is filled in as "0",
 * because `t` leaves a placeholder standing only for `undefined`. A failed check has two rows, one
 * that carries a reason in `{0}` and one that stands alone; they are separate keys, and neither is
 * found in place of the other.
 */
export const assistantReadinessMessages: MessageRows = {
  待复查: ['待複查', 'not checked yet', '다시 점검 필요'],
  '有 {0} 项待处理': ['有 {0} 項待處理', '{0} to look at', '처리할 항목 {0}개'],
  开场检查已通过: ['開場檢查已通過', 'all ready', '시작 점검 통과'],
  目标屏幕: ['目標螢幕', 'Screens', '대상 화면'],
  重新检查: ['重新檢查', 'Check again', '다시 점검'],
  '正在检查…': ['正在檢查…', 'Checking…', '점검 중…'],
  '正在检查投影屏幕和本机素材…': [
    '正在檢查投影螢幕和本機素材…',
    'Checking the screens and the files on this computer…',
    '화면과 이 컴퓨터의 자료를 점검하는 중…',
  ],
  '检查已完成 · {0}': ['檢查已完成 · {0}', 'Checked at {0}', '점검 완료 · {0}'],
  '检查失败 · {0}': ['檢查失敗 · {0}', 'The check failed: {0}', '점검 실패 · {0}'],
  '检查失败，请重试。': [
    '檢查失敗，請重試。',
    'The check failed. Please try again.',
    '점검하지 못했습니다. 다시 시도하세요.',
  ],
  测试画面: ['測試畫面', 'Test picture', '테스트 화면'],
  结束测试: ['結束測試', 'End test', '테스트 끝내기'],
  核对当前大屏: ['核對目前大螢幕', 'Verify screens', '현재 화면 확인'],
  本场已备齐: ['本場已備齊', 'Everything is ready', '이번 예배 준비 완료'],
  本场尚未备齐: ['本場尚未備齊', 'Not everything is ready', '아직 준비되지 않았습니다'],
  '本场还没有待播项目。': [
    '本場還沒有待播項目。',
    'This service has no items yet.',
    '이번 예배에 아직 항목이 없습니다.',
  ],
  '本机可播放 · {0}/{1} 项': [
    '本機可播放 · {0}/{1} 項',
    '{0} of {1} items can be played here',
    '재생 가능 · {0}/{1}개',
  ],
  '查看问题 · {0} 项': ['查看問題 · {0} 項', 'Problems · {0}', '문제 보기 · {0}개'],
  '重复 {0} 次': ['重複 {0} 次', '{0} times', '{0}회 반복'],
  查看更新: ['查看更新', 'Review', '업데이트 보기'],
  下载歌谱: ['下載歌譜', 'Download', '악보 받기'],
  替换素材: ['替換素材', 'Replace', '자료 교체'],
  定位流程项: ['定位流程項', 'Locate', '항목 찾기'],
  '正在下载歌谱…': ['正在下載歌譜…', 'Downloading the score…', '악보를 받는 중…'],
  '歌谱已下载到本机。': ['歌譜已下載到本機。', 'The score is on this computer now.', '악보를 이 컴퓨터에 받았습니다.'],
  '歌谱缓存写入失败，请重试。': [
    '歌譜快取寫入失敗，請重試。',
    'The score could not be stored. Please try again.',
    '악보를 저장하지 못했습니다. 다시 시도하세요.',
  ],
  '素材已替换。': ['素材已替換。', 'The file has been replaced.', '자료를 교체했습니다.'],
  '试播本机音视频 · {0} 项': [
    '試播本機影音 · {0} 項',
    'Try sounds and videos · {0}',
    '오디오·동영상 시험 재생 · {0}개',
  ],
  试播: ['試播', 'Play', '시험 재생'],
  静音试播: ['靜音試播', 'Play muted', '음소거 재생'],
}
