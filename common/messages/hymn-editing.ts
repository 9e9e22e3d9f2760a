// Texts of the editors of words and score pages, and of the dialogs for personal hymns and hymnals.
import type { MessageRows } from '../message-rows.ts'

/**
 * Holds the wording for creating hymnals and hymns, editing lyrics and replacing score pages,
 * including the progress, success and refusal texts of those tasks. Keys are the Simplified
 * Chinese sentences, and values give Traditional Chinese, English and Korean in fixed order. The
 * texts follow an edit through its stages: a restored original is first announced as taking effect
 * on saving, and a separate row confirms it afterwards.
 */
export const hymnEditingMessages: MessageRows = {
  新建诗集: ['新增詩集', 'New hymnal', '새 찬양집'],
  '诗集保存在本机，可在诗集下拉菜单中打开。': [
    '詩集儲存在本機，可在詩集下拉選單中開啟。',
    'The hymnal is kept on this computer. Open it from the list of hymnals.',
    '찬양집은 이 컴퓨터에 저장되며 찬양집 목록에서 열 수 있습니다.',
  ],
  诗集名称: ['詩集名稱', 'Name of the hymnal', '찬양집 이름'],
  创建诗集: ['建立詩集', 'Create hymnal', '찬양집 만들기'],
  谱式: ['譜式', 'Notation', '악보 종류'],
  歌谱图片: ['歌譜圖片', 'Picture of the score', '악보 그림'],
  '（可选）': ['（選填）', '(optional)', '(선택)'],
  '每行一句，段落之间留一个空行': [
    '每行一句，段落之間留一個空行',
    'One line of the song on each line, an empty line between sections',
    '한 줄에 한 소절씩, 단락 사이에는 빈 줄을 두세요',
  ],
  '删除自建诗歌？': ['刪除自建詩歌？', 'Delete this hymn?', '이 찬양을 삭제할까요?'],

  '正在保存…': ['正在儲存…', 'Saving…', '저장하는 중…'],

  // Own hymnals
  '请输入诗集名称。': ['請輸入詩集名稱。', 'Enter the name of the hymnal.', '찬양집 이름을 입력하세요.'],
  '已有同名诗集，请使用其他名称。': [
    '已有同名詩集，請使用其他名稱。',
    'A hymnal with this name already exists. Use another name.',
    '같은 이름의 찬양집이 있습니다. 다른 이름을 쓰세요.',
  ],
  '已创建诗集「{0}」。': ['已建立詩集「{0}」。', 'Hymnal “{0}” created.', '‘{0}’ 찬양집을 만들었습니다.'],
  更多诗歌资料操作: ['更多詩歌資料操作', 'More hymn library actions', '찬양 자료 작업 더 보기'],
  下载导入模板: ['下載匯入範本', 'Download the template', '가져오기 서식 다운로드'],
  '「{0}」已保存到下载文件夹。': [
    '「{0}」已儲存到下載資料夾。',
    '“{0}” was saved in the download folder.',
    '‘{0}’ 파일을 다운로드 폴더에 저장했습니다.',
  ],
  '正在导入诗歌资料…': ['正在匯入詩歌資料…', 'Importing hymns…', '찬양 자료를 가져오는 중…'],
  '导入失败。{0}': ['匯入失敗。{0}', 'Nothing was imported. {0}', '가져오지 못했습니다. {0}'],
  '已导入 {0} 首诗歌。': ['已匯入 {0} 首詩歌。', 'Hymns imported: {0}.', '찬양 {0}곡을 가져왔습니다.'],

  // Own hymns
  修改歌名: ['修改歌名', 'Rename hymn', '제목 바꾸기'],
  '保存到「{0}」': ['儲存到「{0}」', 'Will be saved in “{0}”', '‘{0}’에 저장'],
  '请填写歌词，或选择一张歌谱图片。': [
    '請填寫歌詞，或選擇一張歌譜圖片。',
    'Enter the lyrics, or choose one picture of the score.',
    '가사를 입력하거나 악보 그림 한 장을 고르세요.',
  ],
  '请选择一张歌谱图片。': ['請選擇一張歌譜圖片。', 'Choose one picture of the score.', '악보 그림 한 장을 고르세요.'],
  '此诗集已有同名曲目，可以继续保存。': [
    '此詩集已有同名曲目，可以繼續儲存。',
    'This hymnal already has a hymn with this title. You can still save.',
    '이 찬양집에 같은 제목의 곡이 있습니다. 그래도 저장할 수 있습니다.',
  ],
  '歌名已更新。': ['歌名已更新。', 'Title changed.', '제목을 바꿨습니다.'],
  '已添加到「{0}」。': ['已新增到「{0}」。', 'Added to “{0}”.', '‘{0}’에 추가했습니다.'],
  '已删除《{0}》。': ['已刪除《{0}》。', '“{0}” deleted.', '‘{0}’ 곡을 삭제했습니다.'],

  // Words
  编辑歌词: ['編輯歌詞', 'Edit lyrics', '가사 편집'],
  '每行写一句，段落之间留一个空行。': [
    '每行寫一句，段落之間留一個空行。',
    'One line of the song on each line, an empty line between sections.',
    '한 줄에 한 소절씩, 단락 사이에는 빈 줄을 두세요.',
  ],
  恢复诗库原文: ['恢復詩庫原文', 'Restore the original', '원래 가사 복원'],
  '保存后将使用诗库原文。': [
    '儲存後將使用詩庫原文。',
    'Once saved, the original lyrics are used.',
    '저장하면 원래 가사를 씁니다.',
  ],
  '歌词已在另一个窗口修改。请重新打开编辑。': [
    '歌詞已在另一個視窗修改。請重新開啟編輯。',
    'The lyrics were changed in another window. Open the editor again.',
    '다른 창에서 가사를 수정했습니다. 편집기를 다시 여세요.',
  ],
  '无法读取最新歌词，请刷新后再编辑。': [
    '無法讀取最新歌詞，請重新整理後再編輯。',
    'The latest lyrics cannot be read. Reload the page before you edit.',
    '최신 가사를 읽을 수 없습니다. 새로 고친 뒤 편집하세요.',
  ],
  '请输入歌词后再保存。': ['請輸入歌詞後再儲存。', 'Enter the lyrics first.', '가사를 입력한 뒤 저장하세요.'],
  '正在保存歌词…': ['正在儲存歌詞…', 'Saving the lyrics…', '가사를 저장하는 중…'],
  '已保存本机歌词。': ['已儲存本機歌詞。', 'Lyrics saved on this computer.', '가사를 이 컴퓨터에 저장했습니다.'],
  '已恢复诗库原文。': ['已恢復詩庫原文。', 'Original lyrics restored.', '원래 가사를 복원했습니다.'],

  // Score pages
  替换歌谱: ['替換歌譜', 'Replace score', '악보 교체'],
  选择新谱图: ['選擇新譜圖', 'Choose a new picture', '새 악보 그림 선택'],
  替换整首谱页: ['替換整首譜頁', 'Replace all pages', '모든 페이지 교체'],
  恢复原谱: ['恢復原譜', 'Restore the original', '원래 악보 복원'],
  放大谱页: ['放大譜頁', 'Enlarge the pages', '악보 확대'],
  查看原谱: ['檢視原譜', 'Show the original', '원래 악보 보기'],
  换这一页: ['換這一頁', 'Replace', '이 페이지 교체'],
  ' · 请检查大屏清晰度': [
    ' · 請檢查大螢幕清晰度',
    ' · check that it is clear on a big screen',
    ' · 큰 화면에서 선명한지 확인하세요',
  ],
  '正在读取谱页…': ['正在讀取譜頁…', 'Loading the page…', '악보를 불러오는 중…'],
  '正在检查图片…': ['正在檢查圖片…', 'Checking the pictures…', '그림을 확인하는 중…'],
  '请核对谱图，然后保存。': ['請核對譜圖，然後儲存。', 'Check the picture, then save.', '그림을 확인한 뒤 저장하세요.'],
  '请核对谱页和顺序，然后保存。': [
    '請核對譜頁和順序，然後儲存。',
    'Check the pages and their order, then save.',
    '페이지와 순서를 확인한 뒤 저장하세요.',
  ],
  '保存后将恢复原谱。': [
    '儲存後將恢復原譜。',
    'Once saved, the original pages are used.',
    '저장하면 원래 악보를 씁니다.',
  ],
  '已恢复到原谱。': ['已恢復到原譜。', 'The original pages are back.', '원래 악보로 돌아왔습니다.'],
  '正在保存谱页…': ['正在儲存譜頁…', 'Saving the pages…', '악보를 저장하는 중…'],
  '已保存本机谱页。': ['已儲存本機譜頁。', 'Pages saved on this computer.', '악보를 이 컴퓨터에 저장했습니다.'],
  '已恢复原谱。': ['已恢復原譜。', 'Original pages restored.', '원래 악보를 복원했습니다.'],
}
