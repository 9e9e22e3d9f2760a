// Texts of the slide booth.
import type { MessageRows } from '../message-rows.ts'

/**
 * Names the controls of the booth in short labels without placeholders, so each translation is
 * shown just as it stands here. Markup may surround a label with blanks or line breaks: the lookup
 * uses the trimmed text and puts the translation in its place, so "  视图  " becomes "  View  ". The
 * keys need no quotes because they contain neither punctuation nor blanks.
 */
export const boothMessages: MessageRows = {
  幻灯片播控工作区: ['投影片播控工作區', 'Slide booth', '슬라이드 송출 작업 공간'],
  恢复未保存草稿: ['恢復未儲存草稿', 'Restore unsaved draft', '저장하지 않은 초안 복구'],
  编辑此页: ['編輯此頁', 'Edit this page', '이 페이지 편집'],
  文档页面: ['文件頁面', 'Pages', '문서 페이지'],
  已开启双击上屏: ['已開啟雙擊上屏', 'Double-click sends', '두 번 클릭하면 송출'],
  跳转页面: ['跳轉頁面', 'Go to page', '페이지로 이동'],
  页码或标题: ['頁碼或標題', 'Number or title', '번호 또는 제목'],
  清除查找: ['清除尋找', 'Clear', '지우기'],
  定位上屏页: ['定位上屏頁', 'Find live page', '송출 중인 페이지 찾기'],
  视图: ['檢視', 'View', '보기'],
  缩略图大小: ['縮圖大小', 'Thumbnail size', '축소판 크기'],
  小图: ['小圖', 'Small', '작게'],
  大图: ['大圖', 'Large', '크게'],
  特大: ['特大', 'Extra large', '아주 크게'],
  双击缩略图上屏: ['雙擊縮圖上屏', 'Double-click a thumbnail to send it', '축소판을 두 번 클릭하면 송출'],
  文档分组: ['文件分組', 'Groups', '문서 그룹'],
  页面缩略图: ['頁面縮圖', 'Page thumbnails', '페이지 축소판'],
  预览上一页: ['預覽上一頁', 'Preview previous page', '이전 페이지 미리보기'],
  预览下一页: ['預覽下一頁', 'Preview next page', '다음 페이지 미리보기'],
  放映范围: ['放映範圍', 'Show', '상영 범위'],
  选择页面媒体: ['選擇頁面媒體', 'Choose media of the page', '페이지 미디어 선택'],
  预播媒体: ['預播媒體', 'Play here first', '미디어 미리 재생'],
  此页面请在投影窗口核对: [
    '此頁面請在投影視窗核對',
    'Check this page on the screens',
    '이 페이지는 송출 화면에서 확인하세요',
  ],
}
