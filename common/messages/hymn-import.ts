// What the import of hymns says.
import type { MessageRows } from '../message-rows.ts'

/**
 * Gives the wording for problems found while hymns are imported, from the choice of files through
 * the sheet and its rows to hymn numbers, lyrics and score pictures. Some rows are full sentences,
 * while others are fragments meant to follow a row number or a name. Keys are Simplified Chinese,
 * and values run Traditional Chinese, English, Korean.
 */
export const hymnImportMessages: MessageRows = {
  '请填写{0}。': ['請填寫{0}。', 'Fill in: {0}.', '입력하세요: {0}.'],
  歌名: ['歌名', 'Title', '제목'],
  来源及印次: ['來源及印次', 'source and printing', '출처와 판차'],
  歌词行: ['歌詞行', 'line of lyrics', '가사 줄'],
  本机导入: ['本機匯入', 'Imported here', '이 컴퓨터에서 가져옴'],
  '请选择 PNG、JPEG 或 WebP 图片。': [
    '請選擇 PNG、JPEG 或 WebP 圖片。',
    'Choose a PNG, JPEG or WebP picture.',
    'PNG, JPEG 또는 WebP 그림을 선택하세요.',
  ],
  '无法读取歌谱图片：{0}': [
    '無法讀取歌譜圖片：{0}',
    'This score picture cannot be read: {0}',
    '악보 그림을 읽을 수 없습니다: {0}',
  ],
  '请用 Excel 或 WPS 打开「{0}」，另存为 .xlsx 文件后再导入。': [
    '請用 Excel 或 WPS 開啟「{0}」，另存為 .xlsx 檔案後再匯入。',
    'Open “{0}” in Excel, save it as an .xlsx file, and import that.',
    'Excel에서 ‘{0}’ 파일을 열어 .xlsx로 저장한 뒤 가져오세요.',
  ],
  '请选择一个 Excel（.xlsx）文件，如有歌谱，请同时选中图片。': [
    '請選擇一個 Excel（.xlsx）檔案，如有歌譜，請同時選取圖片。',
    'Choose one Excel file (.xlsx), together with the pictures of its scores.',
    'Excel 파일(.xlsx) 하나를 선택하고, 악보가 있으면 그림도 함께 선택하세요.',
  ],
  '无法读取「诗歌资料」工作表，请使用下载的 Excel 模板。': [
    '無法讀取「詩歌資料」工作表，請使用下載的 Excel 範本。',
    'The sheet with the hymns cannot be read. Use the downloaded Excel template.',
    '찬양 자료 시트를 읽을 수 없습니다. 내려받은 Excel 서식을 사용하세요.',
  ],
  'Excel 表头不完整，请保留模板第一行。': [
    'Excel 標題列不完整，請保留範本第一列。',
    'Column titles are missing in the Excel file. Keep the first row of the template.',
    'Excel 머리글이 모자랍니다. 서식의 첫 행을 그대로 두세요.',
  ],
  'Excel 第 {0} 行{1}': ['Excel 第 {0} 列{1}', 'Excel row {0}: {1}', 'Excel {0}행: {1}'],
  '请填写文字或数字。': ['請填寫文字或數字。', 'enter text or numbers.', '글자나 숫자를 입력하세요.'],
  '的诗集名称有误，请参照「填写说明」。': [
    '的詩集名稱有誤，請參照「填寫說明」。',
    'unknown hymnal, see the template’s second sheet.',
    '찬양집 이름이 잘못되었습니다. 서식의 둘째 시트를 참고하세요.',
  ],
  '缺少首号、歌名或歌词。': [
    '缺少首號、歌名或歌詞。',
    'number, title or lyrics are missing.',
    '번호, 제목 또는 가사가 없습니다.',
  ],
  '缺少首号、歌名、来源或歌词。': [
    '缺少首號、歌名、來源或歌詞。',
    'number, title, source or lyrics are missing.',
    '번호, 제목, 출처 또는 가사가 없습니다.',
  ],
  '请在「诗歌资料」工作表中至少填写一首诗歌。': [
    '請在「詩歌資料」工作表中至少填寫一首詩歌。',
    'Enter at least one hymn in the first sheet of the template.',
    '서식의 첫째 시트에 찬양을 한 곡 이상 입력하세요.',
  ],
  '导入文件需要 version 为 1，且至少有一首诗歌。': [
    '匯入檔案需要 version 為 1，且至少有一首詩歌。',
    'The file needs “version” 1 and at least one hymn.',
    '파일의 version이 1이어야 하고 찬양이 한 곡 이상 있어야 합니다.',
  ],
  '有同名歌谱图片：{0}': [
    '有同名歌譜圖片：{0}',
    'Two score pictures have this name: {0}',
    '이름이 같은 악보 그림이 있습니다: {0}',
  ],
  '找不到可用的歌谱图片：{0}': [
    '找不到可用的歌譜圖片：{0}',
    'No such picture was chosen, or it cannot be used: {0}',
    '사용할 수 있는 악보 그림이 없습니다: {0}',
  ],
  '诗集编号有误，请参照模板。': [
    '詩集編號有誤，請參照範本。',
    'Unknown hymnal. See the template.',
    '찬양집이 잘못되었습니다. 서식을 참고하세요.',
  ],
  '请填写 1 至 9999 的首号。': [
    '請填寫 1 至 9999 的首號。',
    'Enter a number from 1 to 9999.',
    '1부터 9999까지의 번호를 입력하세요.',
  ],
  '首号有误，请填写正整数；新编附录可填写「短歌1」。': [
    '首號有誤，請填寫正整數；新編附錄可填寫「短歌1」。',
    'Wrong number. Enter a whole number; the template tells how to number songs of the appendix.',
    '번호가 잘못되었습니다. 양의 정수를 입력하세요. 부록의 번호는 서식의 설명을 참고하세요.',
  ],
  '导入文件中有重复首号：{0} {1}': [
    '匯入檔案中有重複首號：{0} {1}',
    'The file has this number twice: {0} {1}',
    '파일에 같은 번호가 두 번 있습니다: {0} {1}',
  ],
  '缺少歌词。': ['缺少歌詞。', 'has no lyrics.', '가사가 없습니다.'],
  '有空的歌词段落。': ['有空的歌詞段落。', 'has an empty section of lyrics.', '비어 있는 가사 단락이 있습니다.'],
  '的{0}需要按页填写文件名。': [
    '的{0}需要按頁填寫檔案名稱。',
    'needs a list of file names, one for each page: {0}.',
    '페이지마다 파일 이름이 필요합니다: {0}.',
  ],
  '此诗集已使用第 {0} 首，请在 Excel 中调整首号。': [
    '此詩集已使用第 {0} 首，請在 Excel 中調整首號。',
    'This hymnal already has a number {0}. Change the number in the Excel file.',
    '이 찬양집에 {0}번이 이미 있습니다. Excel에서 번호를 바꾸세요.',
  ],
}
