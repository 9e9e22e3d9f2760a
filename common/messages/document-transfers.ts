// Texts of the import and export of documents, and of document packages.
import type { MessageRows } from '../message-rows.ts'

/**
 * Holds the wording for moving documents in and out: guidance, progress, results and the reasons
 * for a refusal, each keyed by its Simplified Chinese text with Traditional Chinese, English and
 * Korean in that order. Size limits are written into keys and translations alike and nothing here
 * enforces them, so a changed limit means editing several rows and the callers' keys. Some reasons
 * read as the tail of another row: “Its content is too large.” makes sense after “The package
 * could not be opened: {0}”. The counted progress row takes name, position and total, so a.pptx, 2
 * and 5 give "Importing a.pptx (2/5)".
 */
export const documentTransferMessages: MessageRows = {
  '导入后在哪里查看？': [
    '匯入後在哪裡檢視？',
    'Where do I find what I imported?',
    '가져온 문서는 어디에서 볼 수 있나요?',
  ],
  '导入的文档出现在「已保存的文档」中。打开它就能查看页面并上屏。': [
    '匯入的文件出現在「已儲存的文件」中。開啟它就能檢視頁面並投影。',
    'It appears under “Saved documents”. Open it to see its pages and show them on the screens.',
    '‘저장된 문서’에 나타납니다. 문서를 열면 페이지를 보고 송출할 수 있습니다.',
  ],
  可以导入的文件: ['可以匯入的檔案', 'What can be imported', '가져올 수 있는 파일'],
  '文字、图片、表格和动画可以编辑': [
    '文字、圖片、表格和動畫可以編輯',
    'Text, pictures, tables and animations can be edited',
    '글자, 그림, 표, 애니메이션을 편집할 수 있음',
  ],
  '由本机的 PowerPoint 或 LibreOffice 转换': [
    '由本機的 PowerPoint 或 LibreOffice 轉換',
    'Converted by PowerPoint or LibreOffice on this computer',
    '이 컴퓨터의 PowerPoint 또는 LibreOffice로 변환',
  ],
  '提取文字与图片，并保留原稿画面': [
    '擷取文字與圖片，並保留原稿畫面',
    'Text and pictures are extracted, the original look is kept',
    '글자와 그림을 추출하고 원본 모습을 유지',
  ],
  '从另一台电脑导出的文档包，素材齐全': [
    '從另一台電腦匯出的文件包，素材齊全',
    'A package from another computer, with everything in it',
    '다른 컴퓨터에서 내보낸, 자료가 모두 담긴 문서 패키지',
  ],
  '80 MB／份': ['80 MB／份', '80 MB each', '파일당 80 MB'],
  '512 MB／份': ['512 MB／份', '512 MB each', '파일당 512 MB'],
  '没有 PowerPoint 时': ['沒有 PowerPoint 時', 'Without PowerPoint', 'PowerPoint가 없을 때'],
  '只安装了 WPS 时导入旧版 PPT': [
    '只安裝了 WPS 時匯入舊版 PPT',
    'Import an old PPT when only WPS is installed',
    'WPS만 설치되어 있을 때 이전 PPT 가져오기',
  ],
  '用 WPS 演示打开这份 PPT。': [
    '用 WPS 簡報開啟這份 PPT。',
    'Open the PPT in WPS Presentation.',
    'WPS 프레젠테이션에서 PPT를 엽니다.',
  ],
  '选择「文件」→「另存为」，文件类型选 PPTX。': [
    '選擇「檔案」→「另存新檔」，檔案類型選 PPTX。',
    'Choose File → Save as, and PPTX as the file type.',
    '파일 → 다른 이름으로 저장을 선택하고 파일 형식을 PPTX로 합니다.',
  ],
  '回到这里，导入另存的 PPTX。': [
    '回到這裡，匯入另存的 PPTX。',
    'Come back and import the PPTX.',
    '여기로 돌아와 PPTX를 가져옵니다.',
  ],
  '把幻灯片另存为 PDF': ['把投影片另存為 PDF', 'Save slides as PDF', '슬라이드를 PDF로 저장하기'],
  '在制作幻灯片的软件中打开文档。': [
    '在製作投影片的軟體中開啟文件。',
    'Open the document in the program that it was made with.',
    '슬라이드를 만든 프로그램에서 문서를 엽니다.',
  ],
  '选择「文件」→「导出」或「另存为」，文件类型选 PDF。': [
    '選擇「檔案」→「匯出」或「另存新檔」，檔案類型選 PDF。',
    'Choose File → Export or Save as, and PDF as the file type.',
    '파일 → 내보내기 또는 다른 이름으로 저장을 선택하고 파일 형식을 PDF로 합니다.',
  ],
  '导入这份 PDF。动画和视频不会保留。': [
    '匯入這份 PDF。動畫和影片不會保留。',
    'Import the PDF. Animations and videos are not kept.',
    'PDF를 가져옵니다. 애니메이션과 동영상은 유지되지 않습니다.',
  ],

  '正在导入幻灯片…': ['正在匯入投影片…', 'Importing slides…', '슬라이드를 가져오는 중…'],
  '正在导入 {0}…': ['正在匯入 {0}…', 'Importing {0}…', '{0} 가져오는 중…'],
  '正在导入 {0}（{1}/{2}）': ['正在匯入 {0}（{1}/{2}）', 'Importing {0} ({1}/{2})', '{0} 가져오는 중({1}/{2})'],
  '文件已导入，已跳过重复导入。': [
    '檔案已匯入，已略過重複匯入。',
    'This file is in the library already and was skipped.',
    '이미 가져온 파일이라 건너뛰었습니다.',
  ],
  '请选择 PPT、PPTX 或 PDF 文件。': [
    '請選擇 PPT、PPTX 或 PDF 檔案。',
    'Choose a PPT, PPTX or PDF file.',
    'PPT, PPTX 또는 PDF 파일을 선택하세요.',
  ],
  '请选择不超过 80 MB 的文件。': [
    '請選擇不超過 80 MB 的檔案。',
    'Choose a file of up to 80 MB.',
    '80 MB 이하의 파일을 선택하세요.',
  ],
  '请选择不超过 512 MB 的 .hxslides 文档包。': [
    '請選擇不超過 512 MB 的 .hxslides 文件包。',
    'Choose a .hxslides package of up to 512 MB.',
    '512 MB 이하의 .hxslides 문서 패키지를 선택하세요.',
  ],
  '{0}（新版导入）': ['{0}（新版匯入）', '{0} (new import)', '{0} (새로 가져옴)'],
  '{0}（新版导入）{1}': ['{0}（新版匯入）{1}', '{0} (new import) {1}', '{0} (새로 가져옴) {1}'],
  '无法读取这个文件，它可能已被移动、更改或锁定，请重新选择。': [
    '無法讀取這個檔案，它可能已被移動、變更或鎖定，請重新選擇。',
    'The file cannot be read. It may have been moved, changed or locked: choose it again.',
    '파일을 읽을 수 없습니다. 이동, 변경 또는 잠긴 파일일 수 있으니 다시 선택하세요.',
  ],
  '无法导入演示文件。': ['無法匯入簡報檔案。', 'The file could not be imported.', '파일을 가져올 수 없습니다.'],
  '已导入 {0} 份文档。': ['已匯入 {0} 份文件。', 'Documents imported: {0}.', '문서 {0}개를 가져왔습니다.'],
  '导入失败。': ['匯入失敗。', 'Nothing was imported.', '가져오지 못했습니다.'],
  '可在「已保存的文档」中打开、编辑或预览。': [
    '可在「已儲存的文件」中開啟、編輯或預覽。',
    'You can open them under “Saved documents”.',
    '‘저장된 문서’에서 열거나 편집하거나 미리 볼 수 있습니다.',
  ],
  '正在执行，请稍候。': ['正在執行，請稍候。', 'Busy, please wait.', '실행 중입니다. 잠시 기다리세요.'],
  '找不到这版幻灯片，请重新选择文档。': [
    '找不到這版投影片，請重新選擇文件。',
    'This version of the slides is missing. Choose the document again.',
    '이 버전의 슬라이드를 찾을 수 없습니다. 문서를 다시 선택하세요.',
  ],
  '正在读取已保存的文档…': ['正在讀取已儲存的文件…', 'Reading the saved document…', '저장된 문서를 읽는 중…'],
  '找不到已保存的文档，请先保存后再导出。': [
    '找不到已儲存的文件，請先儲存後再匯出。',
    'The document is not saved. Save it first.',
    '저장된 문서를 찾을 수 없습니다. 먼저 저장한 다음 내보내세요.',
  ],
  '文档包已生成。复制到另一台电脑后，用「导入幻灯片…」打开。': [
    '文件包已產生。複製到另一台電腦後，用「匯入投影片…」開啟。',
    'The package is ready. Copy it to another computer and open it there with “Import…”.',
    '문서 패키지를 만들었습니다. 다른 컴퓨터에 복사한 다음 ‘슬라이드 가져오기…’로 여세요.',
  ],
  '文件在下载文件夹中。': [
    '檔案在下載資料夾中。',
    'The file is in the download folder.',
    '파일은 다운로드 폴더에 있습니다.',
  ],
  '文件未能保存到下载文件夹。': [
    '檔案未能儲存到下載資料夾。',
    'The file could not be saved in the download folder.',
    '파일을 다운로드 폴더에 저장하지 못했습니다.',
  ],
  '无法导出文档，请重试。': [
    '無法匯出文件，請重試。',
    'The document could not be exported. Try again.',
    '문서를 내보낼 수 없습니다. 다시 시도하세요.',
  ],

  '文档包内单个素材不能超过 100 MB。': [
    '文件包內單一素材不能超過 100 MB。',
    'No file in a package can be larger than 100 MB.',
    '문서 패키지의 자료는 각각 100 MB를 넘을 수 없습니다.',
  ],
  '文档包素材过多或超过 512 MB，请拆分后导出。': [
    '文件包素材過多或超過 512 MB，請拆分後匯出。',
    'The document has too many files, or more than 512 MB. Split it and export the parts.',
    '자료가 너무 많거나 512 MB를 넘습니다. 문서를 나누어 내보내세요.',
  ],
  '文档内容过于复杂，请拆分为多份后导出。': [
    '文件內容過於複雜，請拆分為多份後匯出。',
    'The document is too complex. Split it and export the parts.',
    '문서가 너무 복잡합니다. 여러 개로 나누어 내보내세요.',
  ],
  '文档包含不支持的字段。': [
    '文件包含不支援的欄位。',
    'The document has fields that a package cannot hold.',
    '문서에 지원하지 않는 필드가 있습니다.',
  ],
  '文档文字资料过大，请拆分后导出。': [
    '文件文字資料過大，請拆分後匯出。',
    'The document has too much text. Split it and export the parts.',
    '문서의 글자 자료가 너무 큽니다. 나누어 내보내세요.',
  ],
  '文档包超过 512 MB，请拆分后导出。': [
    '文件包超過 512 MB，請拆分後匯出。',
    'The package is larger than 512 MB. Split the document and export the parts.',
    '문서 패키지가 512 MB를 넘습니다. 나누어 내보내세요.',
  ],
  '正在打包素材 {0}…': ['正在打包素材 {0}…', 'Packing file {0}…', '자료 {0} 담는 중…'],
  '正在生成文档包…': ['正在產生文件包…', 'Writing the package…', '문서 패키지를 만드는 중…'],
  '请选择不超过 512 MB 的岚光投影文档包。': [
    '請選擇不超過 512 MB 的岚光投影文件包。',
    'Choose a Velarion package of up to 512 MB.',
    '512 MB 이하의 Velarion 문서 패키지를 선택하세요.',
  ],
  '正在读取文档包…': ['正在讀取文件包…', 'Reading the package…', '문서 패키지를 읽는 중…'],
  '正在核对素材 {0}…': ['正在核對素材 {0}…', 'Checking file {0}…', '자료 {0} 확인 중…'],
  '无法打开文档包：{0}': [
    '無法開啟文件包：{0}',
    'The package could not be opened: {0}',
    '문서 패키지를 열 수 없습니다: {0}',
  ],
  '文件损坏，请重新导出。': [
    '檔案損壞，請重新匯出。',
    'The file is damaged. Export it again.',
    '파일이 손상되었습니다. 다시 내보내세요.',
  ],
  '文档包内部文件无效。': [
    '文件包內部檔案無效。',
    'There are files in it that do not belong there.',
    '패키지 안의 파일이 올바르지 않습니다.',
  ],
  '文档包解压后过大。': ['文件包解壓後過大。', 'Its content is too large.', '압축을 풀면 너무 큽니다.'],
  '不是岚光投影文档包，请选择 .hxslides 文件。': [
    '不是岚光投影文件包，請選擇 .hxslides 檔案。',
    'This is not a Velarion package. Choose a .hxslides file.',
    'Velarion 문서 패키지가 아닙니다. .hxslides 파일을 선택하세요.',
  ],
  '不是岚光投影文档包。': [
    '不是岚光投影文件包。',
    'This is not a Velarion package.',
    'Velarion 문서 패키지가 아닙니다.',
  ],
  '文档包的页面资料损坏，请重新导出。': [
    '文件包的頁面資料損壞，請重新匯出。',
    'The pages in the package are damaged. Export it again.',
    '문서 패키지의 페이지 자료가 손상되었습니다. 다시 내보내세요.',
  ],
  '此文档包版本暂不支持，请升级软件后再导入。': [
    '此文件包版本暫不支援，請升級軟體後再匯入。',
    'This package was made by a newer version. Update the program and import it again.',
    '지원하지 않는 문서 패키지 버전입니다. 프로그램을 업데이트한 다음 가져오세요.',
  ],
  '文档包缺少素材，请重新导出。': [
    '文件包缺少素材，請重新匯出。',
    'Files are missing in the package. Export it again.',
    '문서 패키지에 자료가 빠져 있습니다. 다시 내보내세요.',
  ],
  '文档包素材说明无效。': [
    '文件包素材說明無效。',
    'The file list in the package is invalid.',
    '문서 패키지의 자료 설명이 올바르지 않습니다.',
  ],
  '文档包素材校验失败，请重新复制或导出。': [
    '文件包素材驗證失敗，請重新複製或匯出。',
    'A file in the package was damaged on the way. Copy or export the package again.',
    '문서 패키지의 자료를 확인하지 못했습니다. 다시 복사하거나 내보내세요.',
  ],
  '文档包内容过于复杂。': ['文件包內容過於複雜。', 'The package is too complex.', '문서 패키지가 너무 복잡합니다.'],
  '文档包包含不支持的字段。': [
    '文件包包含不支援的欄位。',
    'The package has fields that are not supported.',
    '문서 패키지에 지원하지 않는 필드가 있습니다.',
  ],
}
