// Texts of the slide editor's objects and page texts, and of the tools around the canvas.
import type { MessageRows } from '../message-rows.ts'

export const editorObjectMessages: MessageRows = {
  // Command bar and inspector
  幻灯片常用功能: ['投影片常用功能', 'Common slide tools', '자주 쓰는 슬라이드 기능'],
  形状: ['圖形', 'Shape', '도형'],
  插入: ['插入', 'Insert', '삽입'],
  图表: ['圖表', 'Chart', '차트'],
  背景: ['背景', 'Background', '배경'],
  文字格式: ['文字格式', 'Text format', '텍스트 서식'],
  '打开右侧字体、字号、颜色与对齐设置': [
    '開啟右側字型、字級、顏色與對齊設定',
    'Open the settings for font, size, colour and alignment',
    '오른쪽에서 글꼴, 크기, 색상, 맞춤 설정 열기',
  ],
  动画: ['動畫', 'Animation', '애니메이션'],
  属性面板: ['屬性面板', 'Inspector', '속성 패널'],
  关闭动画面板: ['關閉動畫面板', 'Close animation panel', '애니메이션 패널 닫기'],
  收起讲员稿: ['收合講員稿', 'Close speaker notes', '강사 노트 접기'],
  本页讲员稿: ['本頁講員稿', 'Speaker notes of this page', '이 페이지의 강사 노트'],
  '本页上屏时，讲员稿只显示在舞台提示屏。': [
    '本頁上螢幕時，講員稿只顯示在舞台提示螢幕。',
    'While the page is on the screens, its notes show on the stage display only.',
    '이 페이지가 화면에 표시될 때 강사 노트는 무대 화면에만 나타납니다.',
  ],
  页面工具: ['頁面工具', 'Page tools', '페이지 도구'],
  编辑文字: ['編輯文字', 'Edit text', '텍스트 편집'],
  页面外观: ['頁面外觀', 'Page look', '페이지 모양'],
  文字框: ['文字方塊', 'Text box', '텍스트 상자'],

  // Page text and its format
  格式对象: ['格式對象', 'Format applies to', '서식 대상'],
  选中元素: ['選取的元素', 'Selected object', '선택한 개체'],
  恢复本页样式: ['恢復本頁樣式', 'Reset page style', '페이지 스타일 초기화'],
  '将本页标题和正文恢复为模板默认样式，保留文字内容': [
    '將本頁標題和內文恢復為範本預設樣式，保留文字內容',
    'Give title and text of this page the look of the template, keeping the words',
    '이 페이지의 제목과 본문을 템플릿 기본 스타일로 되돌리고 글은 유지',
  ],
  页面标题与正文: ['頁面標題與內文', 'Title and text of the page', '페이지 제목과 본문'],
  输入本页标题: ['輸入本頁標題', 'Title of this page', '이 페이지의 제목 입력'],
  正文选中文字格式: ['內文選取文字格式', 'Format of the selected text', '선택한 본문 텍스트 서식'],
  加粗选中文字: ['將選取文字設為粗體', 'Bold', '선택한 텍스트 굵게'],
  斜体选中文字: ['將選取文字設為斜體', 'Italic', '선택한 텍스트 기울임꼴'],
  下划线选中文字: ['為選取文字加底線', 'Underline', '선택한 텍스트 밑줄'],
  清除选中文字格式: ['清除選取文字格式', 'Clear format', '선택한 텍스트 서식 지우기'],
  撤销文字修改: ['復原文字修改', 'Undo typing', '텍스트 수정 취소'],
  '撤销文字修改（Ctrl / ⌘ + Z）': [
    '復原文字修改（Ctrl / ⌘ + Z）',
    'Undo typing (Ctrl / ⌘ + Z)',
    '텍스트 수정 취소 (Ctrl / ⌘ + Z)',
  ],
  重做文字修改: ['重做文字修改', 'Redo typing', '텍스트 수정 다시 실행'],
  '重做文字修改（Ctrl / ⌘ + Shift + Z）': [
    '重做文字修改（Ctrl / ⌘ + Shift + Z）',
    'Redo typing (Ctrl / ⌘ + Shift + Z)',
    '텍스트 수정 다시 실행 (Ctrl / ⌘ + Shift + Z)',
  ],

  // Objects on the canvas

  // Fields and layers

  // Dialogs, page shape and imported pages
  页面比例: ['頁面比例', 'Page ratio', '페이지 비율'],
  下载原文件: ['下載原始檔', 'Download original file', '원본 파일 다운로드'],
  页面显示方式: ['頁面顯示方式', 'How the page shows', '페이지 표시 방식'],
  原稿参考: ['原稿參考', 'Original', '원본 참고'],
  直接编辑原内容: ['直接編輯原內容', 'Edit content', '원본 내용 직접 편집'],
  '导入文档已保留原有版式，可在预览中选择文字或图片进行编辑。': [
    '匯入文件已保留原有版面，可在預覽中選取文字或圖片進行編輯。',
    'The imported document keeps its layout. Select texts or pictures in the preview to edit them.',
    '가져온 문서의 원래 레이아웃을 유지했습니다. 미리보기에서 텍스트나 그림을 선택해 편집하세요.',
  ],
}
