// Texts of the slide editor's objects and page texts, and of the tools around the canvas.
import type { MessageRows } from '../message-rows.ts'

/**
 * Gives the slide editor its words for objects, page text and canvas tools, looked up by
 * Simplified Chinese key and answered in Traditional Chinese, English or Korean by position. The
 * four corner names are fragments for the resize label: 左上 put into its slot yields "Resize at the
 * top left corner", which is why the English is in lower case. Keys with spaces or punctuation
 * need quotes, and even the long canvas description must be matched character for character. Two
 * different keys, 文字框 and 文本框, share the same translations, so a new wording for text boxes has to
 * be made in both rows.
 */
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
  '画布。点击选择元素，拖动四角调整大小，Shift 保持比例。右键打开图层菜单。方向键移动，Ctrl 或 Command 加 D 复制，Delete 删除。':
    [
      '畫布。點擊選取元素，拖曳四角調整大小，Shift 保持比例。按右鍵開啟圖層選單。方向鍵移動，Ctrl 或 Command 加 D 複製，Delete 刪除。',
      'Canvas. Click to select an object, drag a corner to resize it, with Shift in proportion. Right-click for the layer menu. Arrow keys move, Ctrl or Command with D duplicates, Delete removes.',
      '캔버스. 클릭하여 개체를 선택하고 모서리를 끌어 크기를 조절합니다. Shift를 누르면 비율이 유지됩니다. 마우스 오른쪽 버튼으로 레이어 메뉴를 엽니다. 방향키로 이동, Ctrl 또는 Command와 D로 복제, Delete로 삭제합니다.',
    ],
  '调整{0}角尺寸': ['調整{0}角尺寸', 'Resize at the {0} corner', '{0} 모서리에서 크기 조절'],
  左上: ['左上', 'top left', '왼쪽 위'],
  右上: ['右上', 'top right', '오른쪽 위'],
  左下: ['左下', 'bottom left', '왼쪽 아래'],
  右下: ['右下', 'bottom right', '오른쪽 아래'],
  '拖动调整大小，按住 Shift 保持比例': [
    '拖曳調整大小，按住 Shift 保持比例',
    'Drag to resize, hold Shift to keep the proportions',
    '끌어서 크기 조절, Shift를 누르면 비율 유지',
  ],
  直接编辑画布文字: ['直接編輯畫布文字', 'Edit the text on the canvas', '캔버스에서 텍스트 편집'],
  画布: ['畫布', 'Canvas', '캔버스'],
  文本框: ['文字方塊', 'Text box', '텍스트 상자'],
  空白文字: ['空白文字', 'Blank text', '빈 텍스트'],
  复制选中文字: ['複製選取文字', 'Copy selected text', '선택한 텍스트 복사'],
  '已复制选中文字。': ['已複製選取文字。', 'The selected text is copied.', '선택한 텍스트를 복사했습니다.'],
  '无法复制文字，请重试。': [
    '無法複製文字，請重試。',
    "The text couldn't be copied. Please try again.",
    '텍스트를 복사할 수 없습니다. 다시 시도하세요.',
  ],
  选择下层对象: ['選取下層物件', 'Select object below', '아래 개체 선택'],
  复制对象: ['複製物件', 'Copy object', '개체 복사'],
  粘贴对象: ['貼上物件', 'Paste object', '개체 붙여넣기'],
  创建副本: ['建立副本', 'Duplicate', '복제'],
  上移一层: ['上移一層', 'Bring forward', '앞으로 가져오기'],
  下移一层: ['下移一層', 'Send backward', '뒤로 보내기'],
  置于顶层: ['移到最上層', 'Bring to front', '맨 앞으로 가져오기'],
  置于底层: ['移到最下層', 'Send to back', '맨 뒤로 보내기'],
  设置为背景: ['設為背景', 'Set as background', '배경으로 설정'],
  锁定对象: ['鎖定物件', 'Lock object', '개체 잠금'],
  解锁对象: ['解鎖物件', 'Unlock object', '개체 잠금 해제'],
  删除图层: ['刪除圖層', 'Delete layer', '레이어 삭제'],
  '已复制对象，可切换页面或文档后粘贴。': [
    '已複製物件，可切換頁面或文件後貼上。',
    'Object copied. It can be pasted on any page of any document.',
    '개체를 복사했습니다. 다른 페이지나 문서에도 붙여넣을 수 있습니다.',
  ],
  '已粘贴对象并选中，可撤销。': [
    '已貼上物件並選取，可復原。',
    'The object is pasted and selected. You can undo this.',
    '개체를 붙여넣고 선택했습니다. 취소할 수 있습니다.',
  ],
  '已创建对象副本并选中，可撤销。': [
    '已建立物件副本並選取，可復原。',
    'The object is duplicated and its copy selected. You can undo this.',
    '개체를 복제하고 선택했습니다. 취소할 수 있습니다.',
  ],
  '已更新选中对象的文字格式。': [
    '已更新選取物件的文字格式。',
    'The text format of the selected object is changed.',
    '선택한 개체의 텍스트 서식을 변경했습니다.',
  ],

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
