// Texts of the files that carry a whole service.
import type { MessageRows } from '../message-rows.ts'

/**
 * Words the export and import of a whole service, including the reasons why a bundle cannot be
 * written or accepted, as rows of Traditional Chinese, English and Korean under a Simplified
 * Chinese key. A key here is not always the full message: under 备播包不完整。 the translations also tell
 * the user to copy or export again, so changing that advice leaves the key alone. Several texts
 * quote buttons such as “Open service” and “Copy service”, whose labels are not defined in this
 * table and must stay in step with it. In the last row {0} is the name and {1} the import mark, so
 * Sunday and 2 give "Sunday (imported 2)".
 */
export const flowBundleMessages: MessageRows = {
  导出整场: ['匯出整場', 'Export service', '전체 예배 내보내기'],
  导入整场: ['匯入整場', 'Import service', '전체 예배 가져오기'],
  '正在导出整场…': ['正在匯出整場…', 'Exporting the service…', '전체 예배를 내보내는 중…'],
  '正在导入整场…': ['正在匯入整場…', 'Importing the service…', '전체 예배를 가져오는 중…'],
  '整场备播包已保存。': ['整場備播包已儲存。', 'The service bundle was saved.', '예배 묶음을 저장했습니다.'],
  '已导入「{0}」。点「打开流程」即可备播。': [
    '已匯入「{0}」。點「開啟流程」即可備播。',
    '“{0}” was imported. Choose “Open service” to get it ready.',
    '‘{0}’ 순서를 가져왔습니다. ‘순서 열기’를 누르면 준비할 수 있습니다.',
  ],

  未命名项目: ['未命名項目', 'Unnamed item', '이름 없는 항목'],
  附件: ['附件', 'Attachment', '첨부 파일'],
  '找不到流程引用的文档。': [
    '找不到流程引用的文件。',
    'The document that the service refers to is missing.',
    '예배 순서에서 사용하는 문서를 찾을 수 없습니다.',
  ],
  '文档页面已移除。': [
    '文件頁面已移除。',
    'The page was removed from its document.',
    '문서에서 페이지가 삭제되었습니다.',
  ],
  '找不到本机文件。': [
    '找不到本機檔案。',
    'A file is missing on this computer.',
    '이 컴퓨터에서 파일을 찾을 수 없습니다.',
  ],
  '此项目不能在当前版本离线备播。': [
    '此項目不能在目前版本離線備播。',
    'This version cannot take this item to another computer.',
    '이 버전에서는 이 항목을 다른 컴퓨터로 옮길 수 없습니다.',
  ],
  '请点「复制流程」，在副本中移除诗歌和经文后导出，然后重新打开原流程。诗歌和经文请到另一台电脑上添加。': [
    '請點「複製流程」，在副本中移除詩歌和經文後匯出，然後重新開啟原流程。詩歌和經文請到另一台電腦上加入。',
    'Choose “Copy service”, remove hymns and scripture from the copy and export it, then open the original service again. Add hymns and scripture on the other computer.',
    '‘순서 복사’로 만든 사본에서 찬양과 성경을 빼고 내보낸 다음, 원래 순서를 다시 여세요. 찬양과 성경은 다른 컴퓨터에서 추가하세요.',
  ],
  '请打开流程，点「更新本场流程」后再导出。': [
    '請開啟流程，點「更新本場流程」後再匯出。',
    'Open the service, choose “Update this service”, then export it.',
    '순서를 열고 ‘이번 예배 업데이트’를 누른 다음 내보내세요.',
  ],
  '本机素材已更改，请重新检查。': [
    '本機素材已變更，請重新檢查。',
    'Files on this computer have changed. Check the service again.',
    '이 컴퓨터의 자료가 바뀌었습니다. 다시 확인하세요.',
  ],
  '备播清单超过 8 MB。': [
    '備播清單超過 8 MB。',
    'The list of the service is larger than 8 MB.',
    '예배 목록이 8 MB를 초과합니다.',
  ],
  '无法写入备播包。': [
    '無法寫入備播包，請選擇其他位置。',
    'The service bundle could not be written. Choose another place.',
    '예배 묶음을 쓸 수 없습니다. 다른 위치를 선택하세요.',
  ],

  '请选择岚光投影的整场备播包。': [
    '請選擇岚光投影的整場備播包。',
    'Choose a Velarion service bundle.',
    'Velarion 예배 묶음을 선택하세요.',
  ],
  '备播包超过本机导入限制。': [
    '備播包超過本機匯入限制。',
    'The service bundle is too large to import.',
    '예배 묶음이 너무 커서 가져올 수 없습니다.',
  ],
  '备播包不完整。': [
    '備播包不完整，請重新複製或匯出。',
    'The service bundle is incomplete. Copy or export it again.',
    '예배 묶음이 완전하지 않습니다. 다시 복사하거나 내보내세요.',
  ],
  '备播包中有文件损坏。': [
    '備播包中有檔案損毀，請重新複製或匯出。',
    'A file in the service bundle is damaged. Copy or export it again.',
    '예배 묶음에 손상된 파일이 있습니다. 다시 복사하거나 내보내세요.',
  ],
  '整场备播包的清单无效。': [
    '整場備播包的清單無效。',
    'The list in the service bundle is invalid.',
    '예배 묶음의 목록이 잘못되었습니다.',
  ],
  '备播包文档资料不完整。': [
    '備播包文件資料不完整。',
    'A document in the service bundle is incomplete.',
    '예배 묶음의 문서 자료가 완전하지 않습니다.',
  ],
  '备播包媒体资料无效。': [
    '備播包媒體資料無效。',
    'The media in the service bundle are invalid.',
    '예배 묶음의 미디어 자료가 잘못되었습니다.',
  ],
  '备播包包含此版本不能使用的流程项。': [
    '備播包包含此版本不能使用的流程項。',
    'The service bundle has items that this version cannot use.',
    '예배 묶음에 이 버전에서 사용할 수 없는 항목이 있습니다.',
  ],
  '备播包的文档分组无效。': [
    '備播包的文件群組無效。',
    'The document groups in the service bundle are invalid.',
    '예배 묶음의 문서 그룹이 잘못되었습니다.',
  ],
  '备播包的插入位置无效。': [
    '備播包的插入位置無效。',
    'A position in the service bundle is invalid.',
    '예배 묶음의 삽입 위치가 잘못되었습니다.',
  ],
  '备播包缺少流程中的文档页。': [
    '備播包缺少流程中的文件頁。',
    'The service bundle lacks a page of the service.',
    '예배 묶음에 순서의 문서 페이지가 없습니다.',
  ],
  '备播包缺少流程中的音视频。': [
    '備播包缺少流程中的影音檔案。',
    'The service bundle lacks an audio or video file of the service.',
    '예배 묶음에 순서의 오디오나 동영상이 없습니다.',
  ],
  '备播包缺少临时页图片。': [
    '備播包缺少臨時頁圖片。',
    'The service bundle lacks the picture of a quick page.',
    '예배 묶음에 임시 페이지의 그림이 없습니다.',
  ],
  '备播包的倒计时或附带素材不完整。': [
    '備播包的倒數計時或附帶素材不完整。',
    'A countdown in the service bundle or one of its files is incomplete.',
    '예배 묶음의 카운트다운이나 첨부 자료가 완전하지 않습니다.',
  ],
  '备播包资料层级过深。': [
    '備播包資料層級過深。',
    'The data in the service bundle are nested too deeply.',
    '예배 묶음의 자료가 너무 깊게 중첩되어 있습니다.',
  ],
  '备播包的文件引用无效。': [
    '備播包的檔案引用無效。',
    'A reference to a file in the service bundle is invalid.',
    '예배 묶음의 파일 참조가 잘못되었습니다.',
  ],
  '备播包包含无效字段。': [
    '備播包包含無效欄位。',
    'The service bundle has an invalid field.',
    '예배 묶음에 잘못된 필드가 있습니다.',
  ],
  '备播包文件大小或指纹无效。': [
    '備播包檔案大小或指紋無效。',
    'The size or fingerprint of a file in the service bundle is invalid.',
    '예배 묶음의 파일 크기나 지문이 잘못되었습니다.',
  ],
  '备播包超出大小限制或缺少附带文件。': [
    '備播包超出大小限制或缺少附帶檔案。',
    'The service bundle is too large or lacks some of its files.',
    '예배 묶음이 너무 크거나 첨부 파일이 빠져 있습니다.',
  ],
  '{0}（导入 {1}）': ['{0}（匯入 {1}）', '{0} (imported {1})', '{0} (가져옴 {1})'],
}
