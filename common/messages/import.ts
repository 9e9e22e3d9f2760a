// Texts of the import of slide files: progress, failures and what to check on a page.
import type { MessageRows } from '../message-rows.ts'

/**
 * Provides the wording that accompanies a slide import: the accepted files, progress, reasons for
 * failure, and notes on single pages that need checking. The texts trace a fallback for old PPT
 * files, which are converted to PPTX, then tried by way of a PDF, and finally handed back to the
 * user with instructions for converting them by hand. Keys are Simplified Chinese; values are
 * Traditional Chinese, English and Korean.
 */
export const importMessages: MessageRows = {
  '请选择不超过 80 MB 的 PPT、PPTX 或 PDF。': [
    '請選擇不超過 80 MB 的 PPT、PPTX 或 PDF。',
    'Choose a PPT, PPTX or PDF of up to 80 MB.',
    '80 MB 이하의 PPT, PPTX 또는 PDF를 선택하세요.',
  ],
  '正在读取 PPTX 文本框、图片与形状…': [
    '正在讀取 PPTX 文字方塊、圖片與圖形…',
    'Reading text boxes, pictures and shapes of the PPTX…',
    'PPTX의 텍스트 상자, 그림, 도형을 읽는 중…',
  ],
  '正在尝试保留复杂页面的原稿画面…': [
    '正在嘗試保留複雜頁面的原稿畫面…',
    'Trying to keep the original look of complex pages…',
    '복잡한 페이지의 원본 화면을 남기는 중…',
  ],
  '正在生成原稿画面 {0} / {1}…': [
    '正在產生原稿畫面 {0} / {1}…',
    'Drawing the original pages {0} / {1}…',
    '원본 화면 만드는 중 {0} / {1}…',
  ],
  '这份 PPT 有密码保护，请先解除密码。': [
    '這份 PPT 有密碼保護，請先解除密碼。',
    'This PPT is protected by a password. Remove the password first.',
    '암호로 보호된 PPT입니다. 먼저 암호를 해제하세요.',
  ],
  '正在将旧版 PPT 转为 PPTX…': [
    '正在將舊版 PPT 轉為 PPTX…',
    'Converting the old PPT to PPTX…',
    '이전 형식의 PPT를 PPTX로 변환하는 중…',
  ],
  '正在尝试通过 PDF 导入旧版 PPT…': [
    '正在嘗試透過 PDF 匯入舊版 PPT…',
    'Trying to import the old PPT by way of a PDF…',
    '이전 형식의 PPT를 PDF로 바꿔 가져오는 중…',
  ],

  '文档超过 500 页，请拆分后导入。': [
    '文件超過 500 頁，請拆分後匯入。',
    'The document has more than 500 pages. Split it and import the parts.',
    '문서가 500페이지를 넘습니다. 나누어 가져오세요.',
  ],
  '无法保存原稿页面。': [
    '無法儲存原稿頁面。',
    'The picture of an original page could not be saved.',
    '원본 페이지를 저장할 수 없습니다.',
  ],
  '无法自动导入旧版 PPT。请用 WPS 演示打开原文件，选择「文件 → 另存为」保存为 .pptx，或选择「输出为 PDF」，再导入岚光。':
    [
      '無法自動匯入舊版 PPT。請用 WPS 簡報開啟原檔案，選擇「檔案 → 另存新檔」儲存為 .pptx，或選擇「輸出為 PDF」，再匯入岚光。',
      'The old PPT could not be imported. Open it in WPS Presentation, choose File → Save as and save it as .pptx, or choose Export to PDF, then import that file here.',
      '이전 형식의 PPT를 자동으로 가져올 수 없습니다. WPS 프레젠테이션에서 원본을 열어 ‘파일 → 다른 이름으로 저장’에서 .pptx로 저장하거나 ‘PDF로 내보내기’를 선택한 다음 그 파일을 가져오세요.',
    ],

  '旧版 PPT 已通过 PDF 导入。可编辑识别出的文字和图片，复杂图形保留为底图。': [
    '舊版 PPT 已透過 PDF 匯入。可編輯辨識出的文字和圖片，複雜圖形保留為底圖。',
    'The old PPT was imported by way of a PDF. You can edit the text and pictures that were recognized; complex graphics stay in the background.',
    '이전 형식의 PPT를 PDF로 바꿔 가져왔습니다. 인식된 텍스트와 그림은 편집할 수 있고 복잡한 그래픽은 배경으로 남습니다.',
  ],
  '此页无法拆分为可编辑对象，已保留原稿画面。': [
    '此頁無法拆分為可編輯物件，已保留原稿畫面。',
    'This page could not be split into editable objects, so it shows a picture of the original.',
    '이 페이지는 편집할 수 있는 개체로 나눌 수 없어 원본 화면을 남겼습니다.',
  ],
  '此页重新分配了表格行高，原稿画面可供核对。': [
    '此頁重新分配了表格列高，原稿畫面可供核對。',
    'The row heights of a table on this page were changed. Compare it with the original.',
    '이 페이지에서 표의 행 높이를 조정했습니다. 원본 화면과 비교해 보세요.',
  ],
  '此页部分文字超出文本框，请核对原稿。': [
    '此頁部分文字超出文字方塊，請核對原稿。',
    'Some text on this page is larger than its box. Compare it with the original.',
    '이 페이지의 일부 텍스트가 상자를 벗어납니다. 원본과 비교하세요.',
  ],
  '此页文字可能与相邻对象重叠，请核对原稿。': [
    '此頁文字可能與相鄰物件重疊，請核對原稿。',
    'Text on this page may overlap the objects next to it. Compare it with the original.',
    '이 페이지의 텍스트가 옆 개체와 겹칠 수 있습니다. 원본과 비교하세요.',
  ],
  '本页的内嵌文档已保留为预览图片。': [
    '本頁的內嵌文件已保留為預覽圖片。',
    'The embedded document on this page is kept as a picture.',
    '이 페이지에 포함된 문서는 미리보기 그림으로 남겼습니다.',
  ],
  '本页的旧式图片已从原稿画面恢复。': [
    '本頁的舊式圖片已從原稿畫面還原。',
    'A picture in an old format was taken from the original page.',
    '이 페이지의 이전 형식 그림을 원본 화면에서 복원했습니다.',
  ],
  '此页保留可编辑画面以播放动画、音视频或使用文字链接。': [
    '此頁保留可編輯畫面，以播放動畫、影音或使用文字連結。',
    'This page shows its editable content, so that animations, media and links in texts work.',
    '애니메이션, 오디오·동영상, 텍스트 링크를 쓸 수 있도록 이 페이지는 편집 가능한 화면으로 표시합니다.',
  ],
  '原稿画面缺少部分文字，此页显示可编辑内容。': [
    '原稿畫面缺少部分文字，此頁顯示可編輯內容。',
    'The picture of the original lacks some of the words, so this page shows its editable content.',
    '원본 화면에 일부 글이 빠져 있어 이 페이지는 편집 가능한 내용으로 표시합니다.',
  ],
  '此页默认显示原稿画面，可切换到可编辑内容。': [
    '此頁預設顯示原稿畫面，可切換到可編輯內容。',
    'This page shows the picture of its original. You can switch to the editable content.',
    '이 페이지는 원본 화면을 표시합니다. 편집 가능한 내용으로 전환할 수 있습니다.',
  ],
}
