// Texts of the slide editor's frame: the open document, its pages, the canvas and movement.
import type { MessageRows } from '../message-rows.ts'

/**
 * Provides the texts around an open presentation, from naming, drafts and saving to page order,
 * canvas and animation, with the Simplified Chinese wording as key and Traditional Chinese,
 * English and Korean following in that order. English entries are often shorter than their keys
 * and rely on where they appear, such as “Objects” for 元素动画. Limits and counts arrive through
 * slots: page 3 with a limit of 12 reads "The text of page 3 has more than 12 lines", so that
 * limit can change without touching the row. The click counter takes the current click first and
 * the total second; 2 and 5 give "Click 2 of 5".
 */
export const editorPageMessages: MessageRows = {
  // The open document
  演示文档: ['簡報文件', 'Presentation', '프레젠테이션'],
  文档名称: ['文件名稱', 'Document name', '문서 이름'],
  讲员: ['講員', 'Speaker', '강사'],
  '章节（选填）': ['章節（選填）', 'Chapter (optional)', '장 (선택 사항)'],
  新建临时幻灯片: ['新增臨時投影片', 'New temporary slide', '새 임시 슬라이드'],
  编辑幻灯片: ['編輯投影片', 'Edit slides', '슬라이드 편집'],
  撤销操作: ['復原操作', 'Undo', '실행 취소'],
  重做操作: ['重做操作', 'Redo', '다시 실행'],
  '保存到本机（Ctrl / ⌘ + S）': [
    '儲存到本機（Ctrl / ⌘ + S）',
    'Save on this computer (Ctrl / ⌘ + S)',
    '이 컴퓨터에 저장 (Ctrl / ⌘ + S)',
  ],
  '正在编辑…': ['正在編輯…', 'Editing…', '편집 중…'],
  草稿已自动保存: ['草稿已自動儲存', 'Draft saved', '초안 자동 저장됨'],
  '草稿保存失败，请手动保存': [
    '草稿儲存失敗，請手動儲存',
    'Draft not saved, please save yourself',
    '초안을 저장하지 못했습니다. 직접 저장하세요',
  ],
  未保存的幻灯片草稿: ['未儲存的投影片草稿', 'Unsaved slide draft', '저장하지 않은 슬라이드 초안'],
  恢复未保存的草稿: ['恢復未儲存的草稿', 'Restore unsaved draft', '저장하지 않은 초안 복원'],
  '发现未保存的草稿：': ['發現未儲存的草稿：', 'Unsaved draft found:', '저장하지 않은 초안을 찾았습니다:'],
  '无法读取草稿，请重试。': [
    '無法讀取草稿，請重試。',
    'The draft could not be read. Please try again.',
    '초안을 읽을 수 없습니다. 다시 시도하세요.',
  ],
  '已恢复草稿，核对后点击保存到本机。': [
    '已恢復草稿，核對後點選儲存到本機。',
    'Draft restored. Check it, then save it on this computer.',
    '초안을 복원했습니다. 확인한 뒤 이 컴퓨터에 저장하세요.',
  ],
  '语言切换时无法保存草稿，请先手动保存文档。': [
    '切換語言時無法儲存草稿，請先手動儲存文件。',
    'The draft could not be saved for the change of language. Please save the document first.',
    '언어를 바꾸면서 초안을 저장하지 못했습니다. 먼저 문서를 직접 저장하세요.',
  ],
  '请输入文档名称。': ['請輸入文件名稱。', 'Please enter a document name.', '문서 이름을 입력하세요.'],
  '第 {0} 页正文超过 {1} 行，请拆成两页。': [
    '第 {0} 頁內文超過 {1} 行，請拆成兩頁。',
    'The text of page {0} has more than {1} lines. Please make it two pages.',
    '{0}페이지 본문이 {1}줄을 넘습니다. 두 페이지로 나누세요.',
  ],
  '还有未生成的演示提纲，请先生成页面，或清空要点后再保存文档。': [
    '還有未產生的簡報大綱，請先產生頁面，或清空要點後再儲存文件。',
    'There is an outline without pages. Make its pages, or clear its points, before you save.',
    '아직 페이지로 만들지 않은 개요가 있습니다. 페이지를 만들거나 요점을 지운 뒤 저장하세요.',
  ],
  '无法保存幻灯片，请检查本机存储。': [
    '無法儲存投影片，請檢查本機儲存空間。',
    'The slides could not be saved. Please check the storage of this computer.',
    '슬라이드를 저장할 수 없습니다. 이 컴퓨터의 저장 공간을 확인하세요.',
  ],

  // Quick use
  直接投屏: ['直接投放', 'Show on screens', '바로 화면에 표시'],
  投屏当前页: ['投放目前頁面', 'Show this page on the screens', '현재 페이지를 화면에 표시'],
  将当前页设为下一项: ['將目前頁面設為下一項', 'Set this page as the next item', '현재 페이지를 다음 항목으로 설정'],
  插入所选项之后: ['插入所選項之後', 'Insert after selection', '선택 항목 뒤에 삽입'],
  选择投影屏幕: ['選擇投影螢幕', 'Choose screens', '화면 선택'],
  返回工作台: ['返回工作台', 'Back to workbench', '작업대로 돌아가기'],
  '当前页已上屏。': ['目前頁面已上螢幕。', 'The page is on the screens.', '현재 페이지가 화면에 표시되었습니다.'],
  '当前页已插入流程。': [
    '目前頁面已插入流程。',
    'The page has been inserted into the service.',
    '현재 페이지를 순서에 삽입했습니다.',
  ],
  '当前页已设为下一项。': [
    '目前頁面已設為下一項。',
    'The page is the next item.',
    '현재 페이지를 다음 항목으로 설정했습니다.',
  ],
  '请填写标题、正文或选择一张图片。': [
    '請填寫標題、內文或選擇一張圖片。',
    'Please enter a title or a text, or choose a picture.',
    '제목이나 본문을 입력하거나 그림을 선택하세요.',
  ],

  // Pages and groups
  页序: ['頁序', 'Page order', '페이지 순서'],
  新建分组: ['新增分組', 'New group', '새 그룹'],
  新建空白页: ['新增空白頁', 'New blank page', '새 빈 페이지'],
  新建幻灯片选项: ['新增投影片選項', 'Options for a new slide', '새 슬라이드 옵션'],
  当前页面操作: ['目前頁面操作', 'Actions for this page', '현재 페이지 작업'],
  撤销移除: ['復原移除', 'Undo removal', '제거 취소'],
  复制页: ['複製頁面', 'Copy page', '페이지 복사'],
  移除此页: ['移除此頁', 'Remove page', '페이지 제거'],
  '此分组暂无页面。': ['此分組暫無頁面。', 'This group has no pages.', '이 그룹에는 페이지가 없습니다.'],

  // Canvas
  当前页预览: ['目前頁面預覽', 'Preview of this page', '현재 페이지 미리보기'],
  返回组内页面: ['返回組內頁面', 'Back to group', '그룹 페이지로'],
  编辑画布: ['編輯畫布', 'Canvas', '캔버스 편집'],
  画布缩放: ['畫布縮放', 'Canvas zoom', '캔버스 확대'],
  适应窗口: ['符合視窗', 'Fit window', '창에 맞춤'],
  '单击选择 · 双击编辑文字': [
    '點一下選取 · 點兩下編輯文字',
    'Click to select · double-click to edit text',
    '클릭하여 선택 · 더블클릭하여 텍스트 편집',
  ],
  单击添加标题: ['點一下新增標題', 'Click to add a title', '클릭하여 제목 추가'],
  单击添加正文: ['點一下新增內文', 'Click to add text', '클릭하여 본문 추가'],
  '无法预览当前页，请检查图片。': [
    '無法預覽目前頁面，請檢查圖片。',
    'This page cannot be shown. Please check its pictures.',
    '현재 페이지를 표시할 수 없습니다. 그림을 확인하세요.',
  ],
  当前媒体: ['目前媒體', 'Media of this page', '현재 미디어'],
  移除此页音视频: ['移除此頁影音', 'Remove sound and video', '이 페이지의 오디오·비디오 제거'],

  // Movement
  元素动画: ['元素動畫', 'Objects', '개체 애니메이션'],
  页面切换: ['頁面切換', 'Page transition', '페이지 전환'],
  切换效果: ['切換效果', 'Transition', '전환 효과'],
  停止预览: ['停止預覽', 'Stop preview', '미리보기 중지'],
  点击前: ['點選前', 'Before the first click', '클릭 전'],
  '第 {0} / {1} 次点击': ['第 {0} / {1} 次點選', 'Click {0} of {1}', '{0} / {1}번째 클릭'],
  添加点击显示: ['新增點選顯示', 'Appear on click', '클릭하면 표시'],
  目标元素: ['目標元素', 'Object', '대상 개체'],
  '当前页还没有动画。': [
    '目前頁面還沒有動畫。',
    'This page has no animations yet.',
    '이 페이지에는 아직 애니메이션이 없습니다.',
  ],
  '在页面添加文字、图片或形状后，即可添加元素动画。': [
    '在頁面新增文字、圖片或圖形後，即可新增元素動畫。',
    'Add a text, a picture or a shape to the page first.',
    '먼저 페이지에 텍스트, 그림 또는 도형을 추가하세요.',
  ],
  删除动画: ['刪除動畫', 'Delete animation', '애니메이션 삭제'],
  开始: ['開始', 'Start', '시작'],
  '点击「{0}」时': ['點選「{0}」時', 'On click of “{0}”', '“{0}” 클릭 시'],
  '时长（秒）': ['時長（秒）', 'Duration (s)', '길이(초)'],
  '延迟（秒）': ['延遲（秒）', 'Delay (s)', '지연(초)'],
  添加动画: ['新增動畫', 'Add animation', '애니메이션 추가'],
  动画类别: ['動畫類別', 'Kind of animation', '애니메이션 종류'],
  进入: ['進入', 'Entrance', '나타내기'],
  强调: ['強調', 'Emphasis', '강조'],
  退出: ['離開', 'Exit', '끝내기'],
  应用到所有页面: ['套用到所有頁面', 'Apply to all pages', '모든 페이지에 적용'],
  已应用到所有页面: ['已套用到所有頁面', 'Applied to all pages', '모든 페이지에 적용했습니다'],
  动画设置: ['動畫設定', 'Animation settings', '애니메이션 설정'],
}
