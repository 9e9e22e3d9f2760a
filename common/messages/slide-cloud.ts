// Texts of the cloud copies of documents.
import type { MessageRows } from '../message-rows.ts'

/**
 * Covers checks, transfers, card states and questions about cloud copies, each simplified Chinese
 * key leading to traditional Chinese, English and Korean. Translations may say more than their
 * key: the row on an invalid name or page count states 80 characters and 1 to 500 pages in English
 * and Korean alone, while 512 MB stands in all four texts. English counts are written as
 * “Documents: {0}”, which reads correctly for 1 as for 5 without plural forms. The advice naming
 * “我的云端” and “另存一份云端文档” quotes two labels from this table in every language, so renaming either
 * means editing that row too.
 */
export const slideCloudMessages: MessageRows = {
  // Host: what a document must keep to
  '文档内容过于复杂。': ['文件內容過於複雜。', 'The document is too complex.', '문서 내용이 너무 복잡합니다.'],
  '文档附件引用无效。': [
    '文件的附件參照無效。',
    'The document refers to its attachments in an invalid way.',
    '문서의 첨부 파일 참조가 잘못되었습니다.',
  ],
  '文档包含无效字段。': [
    '文件包含無效欄位。',
    'The document contains invalid fields.',
    '문서에 잘못된 항목이 있습니다.',
  ],
  '云端文档编号或版本无效。': [
    '雲端文件編號或版本無效。',
    'The number or version of the cloud document is invalid.',
    '클라우드 문서의 번호나 버전이 잘못되었습니다.',
  ],
  '云端文档名称或页数无效。': [
    '雲端文件名稱或頁數無效。',
    'A cloud document needs a name of up to 80 characters and 1 to 500 pages.',
    '클라우드 문서에는 80자 이하의 이름과 1~500페이지가 필요합니다.',
  ],
  '云端文档包含本机运行状态。': [
    '雲端文件包含本機執行狀態。',
    'The cloud document contains data of another computer.',
    '클라우드 문서에 다른 컴퓨터의 실행 상태가 들어 있습니다.',
  ],
  '云端页面资料不完整。': [
    '雲端頁面資料不完整。',
    'Pages of the cloud document are incomplete.',
    '클라우드 문서의 페이지 정보가 불완전합니다.',
  ],
  '文档比例无效。': [
    '文件比例無效。',
    'The page format of the document is invalid.',
    '문서의 화면 비율이 잘못되었습니다.',
  ],
  '文档附件清单无效。': [
    '文件附件清單無效。',
    'The list of the document’s attachments is invalid.',
    '문서의 첨부 파일 목록이 잘못되었습니다.',
  ],
  '文档附件大小或指纹无效。': [
    '文件附件大小或指紋無效。',
    'An attachment of the document is missing or has an invalid size.',
    '문서의 첨부 파일이 없거나 크기가 잘못되었습니다.',
  ],
  '文档超过 512 MB 或缺少附件。': [
    '文件超過 512 MB 或缺少附件。',
    'The document is larger than 512 MB or lacks attachments.',
    '문서가 512 MB를 넘거나 첨부 파일이 없습니다.',
  ],
  '文档清单过大。': [
    '文件清單過大。',
    'The document has too much text or too many objects.',
    '문서의 내용 목록이 너무 큽니다.',
  ],

  // Host: transfers
  '已有文档传输正在处理，请稍候。': [
    '已有文件正在傳輸，請稍候。',
    'Another document is being transferred. Please wait.',
    '다른 문서를 전송하는 중입니다. 잠시 기다리세요.',
  ],
  '请先将幻灯片保存到本机。PDF 原文件请先转换为可编辑文档。': [
    '請先將投影片儲存到本機。PDF 原檔請先轉換為可編輯文件。',
    'Save the slides on this computer first. Convert an original PDF into an editable document.',
    '먼저 슬라이드를 이 컴퓨터에 저장하세요. PDF 원본은 편집할 수 있는 문서로 변환하세요.',
  ],
  '这份本机文档已删除。': [
    '這份本機文件已刪除。',
    'This document has been deleted from this computer.',
    '이 문서는 이 컴퓨터에서 삭제되었습니다.',
  ],
  '文档已修改，请重新确认后上传。': [
    '文件已修改，請重新確認後上傳。',
    'The document has changed. Confirm the upload again.',
    '문서가 수정되었습니다. 다시 확인한 후 업로드하세요.',
  ],
  '正在检查文档附件…': ['正在檢查文件附件…', 'Checking the attachments…', '첨부 파일을 확인하는 중…'],
  '本机附件不完整，请重新导入素材。': [
    '本機附件不完整，請重新匯入素材。',
    'An attachment on this computer is incomplete. Import it again.',
    '이 컴퓨터의 첨부 파일이 불완전합니다. 자료를 다시 가져오세요.',
  ],
  '本机素材已变化，请重试。': [
    '本機素材已變更，請重試。',
    'An attachment has changed in the meantime. Try again.',
    '이 컴퓨터의 자료가 바뀌었습니다. 다시 시도하세요.',
  ],
  '正在上传附件 {0} / {1}…': [
    '正在上傳附件 {0} / {1}…',
    'Uploading attachments: {0} / {1}…',
    '첨부 파일 업로드 중 {0} / {1}…',
  ],
  '正在保存云端版本…': ['正在儲存雲端版本…', 'Saving the cloud version…', '클라우드 버전을 저장하는 중…'],
  '正在下载附件 {0} / {1}…': [
    '正在下載附件 {0} / {1}…',
    'Downloading attachments: {0} / {1}…',
    '첨부 파일 다운로드 중 {0} / {1}…',
  ],
  '云端文档资料不匹配。': [
    '雲端文件資料不符。',
    'The cloud sent a different document. Try again.',
    '클라우드에서 다른 문서를 받았습니다. 다시 시도하세요.',
  ],
  '云端附件清单不完整。': [
    '雲端附件清單不完整。',
    'The list of attachments in the cloud is incomplete.',
    '클라우드의 첨부 파일 목록이 불완전합니다.',
  ],
  '附件分块清单不完整。': [
    '附件分塊清單不完整。',
    'The list of file parts is incomplete.',
    '첨부 파일 조각 목록이 불완전합니다.',
  ],
  '下载的附件已损坏，请重试。': [
    '下載的附件已損壞，請重試。',
    'An attachment arrived damaged. Try again.',
    '다운로드한 첨부 파일이 손상되었습니다. 다시 시도하세요.',
  ],
  '下载的附件校验失败。': [
    '下載的附件已損壞，請重新下載。',
    'A downloaded attachment is damaged. Download the document again.',
    '다운로드한 첨부 파일이 손상되었습니다. 문서를 다시 다운로드하세요.',
  ],
  '云端文档已有更新的版本。': [
    '雲端文件已有更新的版本。',
    'There is a newer version of this document in the cloud.',
    '클라우드에 이 문서의 더 새로운 버전이 있습니다.',
  ],

  // Cards
  上传到云端: ['上傳到雲端', 'Upload to the cloud', '클라우드에 업로드'],
  更新云端: ['更新雲端', 'Update the cloud copy', '클라우드 업데이트'],
  另存一份云端文档: ['另存一份雲端文件', 'Save as another cloud copy', '다른 클라우드 문서로 저장'],
  本机与云端一致: ['本機與雲端一致', 'Same as in the cloud', '클라우드와 같음'],
  本机有新修改: ['本機有新修改', 'Changed here', '이 컴퓨터에서 수정됨'],
  云端有新版本: ['雲端有新版本', 'Newer in the cloud', '클라우드에 새 버전 있음'],
  两端均有修改: ['兩端均有修改', 'Changed here and in the cloud', '양쪽에서 수정됨'],
  云端副本不可用: ['雲端副本無法使用', 'No longer in the cloud', '클라우드 사본 없음'],

  // Dialog
  我的云端: ['我的雲端', 'My cloud', '내 클라우드'],
  刷新云端列表: ['重新整理雲端清單', 'Refresh the list', '클라우드 목록 새로 고침'],
  '正在读取云端文档…': ['正在讀取雲端文件…', 'Loading your cloud documents…', '클라우드 문서를 불러오는 중…'],
  云端还没有文档: ['雲端還沒有文件', 'No documents in the cloud yet', '클라우드에 아직 문서가 없음'],
  '可在本机文档的「更多」中上传。': [
    '可在本機文件的「更多」中上傳。',
    'Upload one with “More” on a document of this computer.',
    '이 컴퓨터에 있는 문서의 ‘더 보기’에서 업로드할 수 있습니다.',
  ],
  登录后查看云端文档: [
    '登入後檢視雲端文件',
    'Sign in to see your cloud documents',
    '로그인하면 클라우드 문서를 볼 수 있음',
  ],
  登录账号: ['登入帳號', 'Sign in', '로그인'],
  无法读取云端文档: ['無法讀取雲端文件', 'Your cloud documents cannot be loaded', '클라우드 문서를 불러올 수 없음'],
  '{0} 份文档': ['{0} 份文件', 'Documents: {0}', '문서 {0}개'],
  '共享空间已用 {0} / {1}': ['共享空間已用 {0} / {1}', 'Shared space used: {0} of {1}', '공유 공간 사용: {0} / {1}'],
  '{0} 页 · {1} · 版本 {2}': [
    '{0} 頁 · {1} · 版本 {2}',
    'Pages: {0} · {1} · version {2}',
    '{0}페이지 · {1} · 버전 {2}',
  ],
  下载为本机副本: ['下載為本機副本', 'Download another copy', '사본으로 다운로드'],
  删除云端副本: ['刪除雲端副本', 'Delete the cloud copy', '클라우드 사본 삭제'],
  本机有副本: ['本機有副本', 'Also on this computer', '이 컴퓨터에 사본 있음'],
  本机副本说明: ['本機副本說明', 'About the copy on this computer', '이 컴퓨터의 사본 설명'],
  '这台电脑已保存这份文档，可离线打开。本机和云端的版本可能不同。再次下载会另存一份，保留已有文档。': [
    '這台電腦已儲存這份文件，可離線開啟。本機和雲端的版本可能不同。再次下載會另存一份，保留已有文件。',
    'This document is saved on this computer and opens without a network. Its version may differ from the one in the cloud. Downloading again makes another document and keeps this one.',
    '이 컴퓨터에 저장된 문서이며 오프라인에서도 열 수 있습니다. 클라우드의 버전과 다를 수 있습니다. 다시 다운로드하면 기존 문서를 그대로 두고 따로 저장합니다.',
  ],

  // Questions and results
  上传已保存的文档: ['上傳已儲存的文件', 'Upload the saved document', '저장된 문서 업로드'],
  '“{0}” · {1} 页 · 附件 {2}。将上传到账号 {3}，包含文档及图片、音视频等附件。本机文档保留。': [
    '「{0}」· {1} 頁 · 附件 {2}。將上傳到帳號 {3}，包含文件及圖片、影音等附件。本機文件保留。',
    '“{0}” · pages: {1} · attachments: {2}. The document goes to the account {3} with its pictures, audio and videos. It also stays on this computer.',
    '‘{0}’ · {1}페이지 · 첨부 파일 {2}. 문서와 그림, 오디오, 동영상 등의 첨부 파일을 {3} 계정에 업로드합니다. 이 컴퓨터의 문서는 그대로 유지됩니다.',
  ],
  确认上传: ['確認上傳', 'Upload', '업로드'],
  另存到云端: ['另存到雲端', 'Save to the cloud', '클라우드에 따로 저장'],
  '正在上传，本机文档已保存…': [
    '正在上傳，本機文件已儲存…',
    'Uploading. The document is safe on this computer…',
    '업로드 중입니다. 이 컴퓨터의 문서는 저장되어 있습니다…',
  ],
  '文档已保存到云端，可在同账号的另一台电脑下载。': [
    '文件已儲存到雲端，可在同帳號的另一台電腦下載。',
    'The document is in the cloud. Download it on another computer with the same account.',
    '문서를 클라우드에 저장했습니다. 같은 계정으로 다른 컴퓨터에서 다운로드할 수 있습니다.',
  ],
  '请打开“我的云端”下载副本，或选择“另存一份云端文档”。': [
    '請開啟「我的雲端」下載副本，或選擇「另存一份雲端文件」。',
    'Open “My cloud” to download that copy, or choose “Save as another cloud copy”.',
    '‘내 클라우드’를 열어 사본을 다운로드하거나 ‘다른 클라우드 문서로 저장’을 선택하세요.',
  ],
  '本机文档已保留，可重试。': [
    '本機文件已保留，可重試。',
    'The document is still on this computer. You can try again.',
    '이 컴퓨터의 문서는 그대로 있습니다. 다시 시도할 수 있습니다.',
  ],
  '正在下载文档…': ['正在下載文件…', 'Downloading the document…', '문서를 다운로드하는 중…'],
  '“{0}”已下载到本机。': [
    '「{0}」已下載到本機。',
    '“{0}” is now on this computer.',
    '‘{0}’ 문서를 이 컴퓨터에 다운로드했습니다.',
  ],
  '将删除云端的“{0}”。各电脑已经下载的本机文档会保留。': [
    '將刪除雲端的「{0}」。各電腦已經下載的本機文件會保留。',
    'This deletes “{0}” from the cloud. Copies already downloaded to computers stay there.',
    '클라우드에서 ‘{0}’ 문서를 삭제합니다. 각 컴퓨터에 다운로드한 문서는 그대로 유지됩니다.',
  ],
}
