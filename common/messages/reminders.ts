// Texts of the timed reminders and their editor.
import type { MessageRows } from '../message-rows.ts'

/**
 * Holds reminder wording under simplified Chinese keys, each with traditional Chinese, English and
 * Korean in that order. The status rows come with and without a countdown, and the numbering
 * shifts between them: {1} ends the short form, but in the long one it is the seconds left and {2}
 * comes last. With 2, 15 and a last value X, the long form reads “On the screens · No. 2 · 15 s
 * left · X”. The empty-list hint quotes the label of 新建提醒 in all languages, so rename both
 * together. Users are told that the interval counts from a reminder's end: 30 s shown and 5 min
 * apart means starts 5 min 30 s apart.
 */
export const reminderMessages: MessageRows = {
  // On the screens
  温馨提醒: ['溫馨提醒', 'Reminder', '안내'],

  // Around the workspaces
  停止当前提醒: ['停止目前提醒', 'Stop this reminder', '현재 알림 중지'],
  管理定时提醒: ['管理定時提醒', 'Manage timed reminders', '예약 알림 관리'],
  '正在显示：{0}': ['正在顯示：{0}', 'Showing now: {0}', '표시 중: {0}'],
  '下次提醒：{0} · {1}': ['下次提醒：{0} · {1}', 'Next reminder: {0} · {1}', '다음 알림: {0} · {1}'],
  '大屏提醒中 · 第 {0} 次 · {1}': [
    '大螢幕提醒中 · 第 {0} 次 · {1}',
    'On the screens · No. {0} · {1}',
    '화면에 표시 중 · {0}회차 · {1}',
  ],
  '大屏提醒中 · 第 {0} 次 · 剩余 {1} 秒 · {2}': [
    '大螢幕提醒中 · 第 {0} 次 · 剩餘 {1} 秒 · {2}',
    'On the screens · No. {0} · {1} s left · {2}',
    '화면에 표시 중 · {0}회차 · {1}초 남음 · {2}',
  ],
  '投影窗口未打开 · 第 {0} 次 · {1}': [
    '投影視窗未開啟 · 第 {0} 次 · {1}',
    'Output closed · No. {0} · {1}',
    '송출 창 닫힘 · {0}회차 · {1}',
  ],
  '投影窗口未打开 · 第 {0} 次 · 剩余 {1} 秒 · {2}': [
    '投影視窗未開啟 · 第 {0} 次 · 剩餘 {1} 秒 · {2}',
    'Output closed · No. {0} · {1} s left · {2}',
    '송출 창 닫힘 · {0}회차 · {1}초 남음 · {2}',
  ],

  // The list
  定时自动提醒: ['定時自動提醒', 'Timed reminders', '예약 자동 알림'],
  新建提醒: ['新增提醒', 'New reminder', '새 알림'],
  '保存常用提醒，按本机时间自动上屏。执行完毕后自动关闭，可随时再次开启。': [
    '儲存常用提醒，依本機時間自動投影。執行完畢後自動關閉，可隨時再次開啟。',
    'Reminders appear on the screens at the time you set. They turn off after the last time; you can turn them on again.',
    '저장한 알림이 이 컴퓨터의 시각에 맞춰 화면에 표시됩니다. 모두 표시되면 자동으로 꺼지며 언제든 다시 켤 수 있습니다.',
  ],
  停止当前提醒任务: ['停止目前提醒任務', 'Stop this reminder', '현재 알림 중지'],
  '还没有保存提醒，点击「新建提醒」添加。': [
    '還沒有提醒，點選「新增提醒」即可建立。',
    'No reminders yet. Add one with “New reminder”.',
    '저장된 알림이 없습니다. ‘새 알림’으로 추가하세요.',
  ],
  已保存的提醒: ['已儲存的提醒', 'Saved reminders', '저장된 알림'],
  正在提醒: ['正在提醒', 'Showing', '표시 중'],
  关闭提醒: ['關閉提醒', 'Turn off', '알림 끄기'],
  开启提醒: ['開啟提醒', 'Turn on', '알림 켜기'],
  '下次提醒 {0}': ['下次提醒 {0}', 'Next: {0}', '다음 알림 {0}'],
  '{0}/{1} 次 · 每次 {2} 秒 · 间隔 {3} 分钟': [
    '{0}/{1} 次 · 每次 {2} 秒 · 間隔 {3} 分鐘',
    'Shown {0} of {1} · {2} s each · {3} min apart',
    '{0}/{1}회 · 매회 {2}초 · 간격 {3}분',
  ],
  '删除提醒？': ['刪除提醒？', 'Delete this reminder?', '알림을 삭제할까요?'],
  '该提醒已被移除，请重新选择。': [
    '該提醒已被移除，請重新選擇。',
    'This reminder has been removed. Choose another one.',
    '이 알림은 삭제되었습니다. 다시 선택하세요.',
  ],
  '提醒设置保存失败，请重试。': [
    '提醒設定儲存失敗，請重試。',
    'The reminder could not be saved. Try again.',
    '알림을 저장하지 못했습니다. 다시 시도하세요.',
  ],

  // Of every task
  复制: ['複製', 'Copy', '복사'],
  取消编辑: ['取消編輯', 'Cancel', '편집 취소'],
  保存到本机: ['儲存到本機', 'Save', '저장'],

  // The editor
  编辑提醒: ['編輯提醒', 'Edit reminder', '알림 편집'],
  复制提醒: ['複製提醒', 'Copy reminder', '알림 복사'],
  提醒设置: ['提醒設定', 'Reminder settings', '알림 설정'],
  提醒画面预览: ['提醒畫面預覽', 'Preview of the reminder', '알림 화면 미리보기'],
  提醒内容预览: ['提醒內容預覽', 'The reminder’s text', '알림 내용 미리보기'],
  '提醒结束后恢复原画面，视频和倒计时继续运行。': [
    '提醒結束後恢復原畫面，影片和倒數計時繼續執行。',
    'When it ends, the earlier picture comes back. Videos and countdowns keep running.',
    '알림이 끝나면 원래 화면으로 돌아갑니다. 동영상과 카운트다운은 계속 진행됩니다.',
  ],
  提醒名称: ['提醒名稱', 'Name', '알림 이름'],
  '例如：21 点公交提醒': ['例如：21 點公車提醒', 'For example: 9 pm bus', '예: 21시 버스 알림'],
  提醒文字: ['提醒文字', 'Text', '알림 문구'],
  '乘坐 21 点公交车的弟兄姊妹，可以提前离开。': [
    '搭乘 21 點公車的弟兄姊妹，可以提前離開。',
    'If you are taking the 9 pm bus, you are welcome to leave now.',
    '21시 버스를 타시는 분은 먼저 나가셔도 됩니다.',
  ],
  文字大小: ['文字大小', 'Text size', '글자 크기'],
  缩小温馨提醒: ['縮小溫馨提醒', 'Smaller heading', '안내 제목 작게'],
  放大温馨提醒: ['放大溫馨提醒', 'Larger heading', '안내 제목 크게'],
  温馨提醒字号比例: ['溫馨提醒字級比例', 'Size of the heading', '안내 제목 크기'],
  提醒正文: ['提醒內文', 'Text', '알림 본문'],
  缩小提醒正文: ['縮小提醒內文', 'Smaller text', '알림 본문 작게'],
  放大提醒正文: ['放大提醒內文', 'Larger text', '알림 본문 크게'],
  提醒正文字号比例: ['提醒內文字級比例', 'Size of the text', '알림 본문 크기'],
  '标题与正文分别调节，预览与大屏同步；长文字自动缩小以完整显示。': [
    '標題與內文分別調整，預覽與大螢幕同步；長文字自動縮小以完整顯示。',
    'The preview shows what the screens show. Long text is made smaller to fit.',
    '미리보기와 화면이 같게 표시됩니다. 긴 문구는 모두 보이도록 자동으로 작아집니다.',
  ],
  首次提醒时刻: ['首次提醒時刻', 'First time', '첫 알림 시각'],
  提醒次数: ['提醒次數', 'Times shown', '알림 횟수'],
  '每次显示（秒）': ['每次顯示（秒）', 'Seconds shown', '표시 시간(초)'],
  '结束后间隔（分钟）': ['結束後間隔（分鐘）', 'Minutes apart', '종료 후 간격(분)'],
  '首次 {0}，预计 {1} 全部结束。': [
    '首次 {0}，預計 {1} 全部結束。',
    'First: {0}. The last one ends around {1}.',
    '첫 알림은 {0}, 마지막 알림은 {1}쯤 끝납니다.',
  ],
  '间隔从上次提醒结束后计算。时刻已过时，将在明天提醒。': [
    '間隔從上次提醒結束後計算。時刻已過時，將在明天提醒。',
    'The interval starts when a reminder ends. If the time has passed, it starts tomorrow.',
    '간격은 이전 알림이 끝난 뒤부터 계산됩니다. 시각이 지났으면 내일 알립니다.',
  ],
  背景底色: ['背景底色', 'Background', '배경색'],
  常用提醒底色: ['常用提醒底色', 'Common backgrounds', '자주 쓰는 배경색'],
  深青: ['深青', 'Dark teal', '짙은 청록'],
  深紫: ['深紫', 'Dark purple', '짙은 보라'],
  藏蓝: ['藏藍', 'Navy', '남색'],
  米白: ['米白', 'Cream', '크림색'],
  纯白: ['純白', 'White', '흰색'],
  保存后开启提醒: ['儲存後開啟提醒', 'Turn on after saving', '저장 후 알림 켜기'],
  '请保持软件运行并打开大屏，全部提醒结束后自动关闭。': [
    '請保持軟體執行並開啟大螢幕，全部提醒結束後自動關閉。',
    'Keep the program running and the screens open. The reminder turns off after the last time.',
    '프로그램을 켜 두고 화면을 열어 두세요. 모든 알림이 끝나면 자동으로 꺼집니다.',
  ],
  '请填写提醒名称和内容。': ['請填寫提醒名稱和內容。', 'Enter a name and a text.', '알림 이름과 내용을 입력하세요.'],
  '提醒已被更新，请重新打开编辑。': [
    '提醒已被更新，請重新開啟編輯。',
    'The reminder has changed in the meantime. Open it again.',
    '알림이 변경되었습니다. 편집을 다시 여세요.',
  ],
  '已保存提醒。': ['已儲存提醒。', 'Reminder saved.', '알림을 저장했습니다.'],
}
