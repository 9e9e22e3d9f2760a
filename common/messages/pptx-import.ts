// Texts of the PPTX reader: why a file can't be read, and what to check on a page.
import type { MessageRows } from '../message-rows.ts'

/**
 * Maps the simplified Chinese text of an import message to three translations, ordered traditional
 * Chinese, English, Korean. The key doubles as the simplified text, so rewording it means changing
 * the code that asks for it too. Rows before the first blank line mostly concern a file that can't
 * be read; later ones say what was left out, kept or needs comparing on a page. The limits of 80
 * MB and 500 pages are typed into the key and all three translations, so a new limit touches four
 * strings. {0} in 'PPTX 缺少 {0}' stands for the lacking part and must survive in every translation.
 */
export const pptxImportMessages: MessageRows = {
  元素: ['元素', 'Object', '개체'],
  'PPTX 文件超过 80 MB。': ['PPTX 檔案超過 80 MB。', 'The PPTX file is over 80 MB.', 'PPTX 파일이 80 MB를 넘습니다.'],
  'PPTX 解压后过大，请减少素材后重试。': [
    'PPTX 解壓縮後過大，請減少素材後再試一次。',
    'The PPTX is too large once unpacked. Remove some media and try again.',
    'PPTX의 압축을 풀면 너무 큽니다. 미디어를 줄인 뒤 다시 시도하세요.',
  ],
  'PPTX 缺少 {0}': ['PPTX 缺少 {0}', 'The PPTX lacks {0}', 'PPTX에 {0} 항목이 없습니다'],
  'PPTX XML 包含不支持的实体声明。': [
    'PPTX XML 包含不支援的實體宣告。',
    'The PPTX declares XML entities, which are not supported.',
    'PPTX XML에 지원하지 않는 엔터티 선언이 있습니다.',
  ],
  'PPTX XML 无法解析。': ['PPTX XML 無法解析。', 'The XML in the PPTX cannot be read.', 'PPTX XML을 읽을 수 없습니다.'],
  'PPTX 页面尺寸无效。': [
    'PPTX 頁面尺寸無效。',
    'The page size of the PPTX is not valid.',
    'PPTX의 페이지 크기가 올바르지 않습니다.',
  ],
  'PPTX 页数无效或超过 500 页。': [
    'PPTX 頁數無效或超過 500 頁。',
    'The PPTX has no valid pages, or more than 500.',
    'PPTX의 페이지 수가 올바르지 않거나 500페이지를 넘습니다.',
  ],
  'PPTX 内部路径无效。': [
    'PPTX 內部路徑無效。',
    'A path inside the PPTX is not valid.',
    'PPTX 내부 경로가 올바르지 않습니다.',
  ],
  '这个文件受密码保护，或者是旧版 PPT。请在 PowerPoint 中打开，取消密码并另存为 PPTX。': [
    '這個檔案受密碼保護，或者是舊版 PPT。請在 PowerPoint 中開啟，取消密碼並另存為 PPTX。',
    'This file is locked by a password, or it is an old PPT. Open it in PowerPoint, remove the password and save it as PPTX.',
    '이 파일은 암호로 보호되어 있거나 이전 형식의 PPT입니다. PowerPoint에서 열어 암호를 해제하고 PPTX로 저장하세요.',
  ],
  '这个文件已损坏，或者不是 PPTX 文件。': [
    '這個檔案已損壞，或者不是 PPTX 檔案。',
    'This file is damaged, or it is not a PPTX.',
    '이 파일은 손상되었거나 PPTX 파일이 아닙니다.',
  ],

  '背景使用复杂填充，请在转换预览中核对。': [
    '背景使用複雜填滿，請在轉換預覽中核對。',
    'The background has a complex fill. Check it in the preview of the conversion.',
    '배경에 복잡한 채우기가 쓰였습니다. 변환 미리보기에서 확인하세요.',
  ],
  '本页的定时换页暂未导入，可使用播控翻页。': [
    '本頁的定時換頁尚未匯入，請自行翻頁。',
    'The timed change of this page was not imported. Turn the page yourself.',
    '이 페이지의 시간 지정 전환은 가져오지 않았습니다. 직접 넘기세요.',
  ],
  '部分动画或页面切换未能保留。': [
    '部分動畫或頁面切換未能保留。',
    'Some animations or page transitions could not be kept.',
    '일부 애니메이션이나 페이지 전환을 유지하지 못했습니다.',
  ],
  '本页有元素位置无法解析，相关元素已跳过。': [
    '本頁有元素位置無法解析，相關元素已略過。',
    'The place of an object on this page could not be read, and the object was left out.',
    '이 페이지에 위치를 읽을 수 없는 개체가 있어 건너뛰었습니다.',
  ],
  '组合元素含斜切变换，位置可能需要微调。': [
    '群組元素含斜切變換，位置可能需要微調。',
    'Grouped objects are skewed. Their places may need adjusting.',
    '그룹 개체에 기울이기 변형이 있어 위치를 조정해야 할 수 있습니다.',
  ],
  '本页原文件含音视频字幕，字幕轨道暂未导入。': [
    '本頁原檔案含影音字幕，字幕軌尚未匯入。',
    'The media of this page has captions, which were not imported.',
    '이 페이지의 미디어에 자막이 있지만 자막 트랙은 가져오지 않았습니다.',
  ],
  '本页有外链媒体或暂不支持的音视频格式，仅保留封面。': [
    '本頁有外部連結媒體或尚不支援的影音格式，僅保留封面。',
    'This page has linked media or a format that cannot be played. Only its cover was kept.',
    '이 페이지에 연결된 미디어나 지원하지 않는 형식이 있어 표지만 남겼습니다.',
  ],

  '本页有组合对象的位置无法解析，相关对象已跳过。': [
    '本頁有群組物件的位置無法解析，相關物件已略過。',
    'The place of a group on this page could not be read, and the group was left out.',
    '이 페이지에 위치를 읽을 수 없는 그룹이 있어 건너뛰었습니다.',
  ],
  '本页含表格、图表、SmartArt 或其他暂不支持的对象，相关对象已跳过。': [
    '本頁含表格、圖表、SmartArt 或其他尚不支援的物件，相關物件已略過。',
    'This page has a table, chart, SmartArt or other object that is not supported. It was left out.',
    '이 페이지에 지원하지 않는 표, 차트, SmartArt 또는 다른 개체가 있어 건너뛰었습니다.',
  ],
  '此图表附有原始数据表，请核对原稿画面。': [
    '此圖表附有原始資料表，請核對原稿畫面。',
    'This chart comes with its data table. Compare it with the original page.',
    '이 차트에는 원본 데이터 표가 붙어 있습니다. 원본 화면과 비교하세요.',
  ],
  '本页含带有自定义标注的图表，请核对原稿画面。': [
    '本頁含帶有自訂標註的圖表，請核對原稿畫面。',
    'A chart on this page has custom labels. Compare it with the original page.',
    '이 페이지에 사용자 지정 레이블이 있는 차트가 있습니다. 원본 화면과 비교하세요.',
  ],
  '本页图表使用暂不支持的背景填充。': [
    '本頁圖表使用尚不支援的背景填滿。',
    'A chart on this page has a background fill that is not supported.',
    '이 페이지의 차트에 지원하지 않는 배경 채우기가 쓰였습니다.',
  ],
  '本页含暂不支持的图表类型或图表数据，无法拆分为可编辑对象。': [
    '本頁含尚不支援的圖表類型或圖表資料，無法拆分為可編輯物件。',
    'A chart on this page is of a kind, or has data, that cannot become an editable object.',
    '이 페이지의 차트 종류나 데이터는 지원하지 않아 편집 가능한 개체로 나눌 수 없습니다.',
  ],
  '本页 SmartArt 的绘图无法解析，请核对原稿画面。': [
    '本頁 SmartArt 的繪圖無法解析，請核對原稿畫面。',
    'The drawing of the SmartArt on this page could not be read. Check the original page.',
    '이 페이지의 SmartArt 그림을 읽을 수 없습니다. 원본 화면을 확인하세요.',
  ],
  '本页 SmartArt 缺少可用的绘图，请核对原稿画面。': [
    '本頁 SmartArt 缺少可用的繪圖，請核對原稿畫面。',
    'The SmartArt on this page has no drawing to use. Check the original page.',
    '이 페이지의 SmartArt에 쓸 수 있는 그림이 없습니다. 원본 화면을 확인하세요.',
  ],
  '本页有内嵌文档需要从原稿画面提取预览。': [
    '本頁有內嵌文件需要從原稿畫面擷取預覽。',
    'This page has an embedded document whose preview must come from the original page.',
    '이 페이지에 원본 화면에서 미리보기를 가져와야 하는 포함 문서가 있습니다.',
  ],
  '本页的旧式图片格式需要从原稿画面提取预览。': [
    '本頁的舊式圖片格式需要從原稿畫面擷取預覽。',
    'This page has a picture in an old format, whose preview must come from the original page.',
    '이 페이지에 원본 화면에서 미리보기를 가져와야 하는 이전 형식의 그림이 있습니다.',
  ],
  '本页有无法解析的图片裁剪形状，请核对原稿画面。': [
    '本頁有無法解析的圖片裁剪形狀，請核對原稿畫面。',
    'The outline of a picture on this page could not be read. Check the original page.',
    '이 페이지에 읽을 수 없는 그림 자르기 모양이 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页有使用柔化边缘的非矩形图片，请核对原稿画面。': [
    '本頁有使用柔化邊緣的非矩形圖片，請核對原稿畫面。',
    'A picture on this page has soft edges but is not rectangular. Check the original page.',
    '이 페이지에 가장자리가 부드러운 직사각형이 아닌 그림이 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页含暂不支持的自定义形状，相关形状已跳过。': [
    '本頁含尚不支援的自訂圖形，相關圖形已略過。',
    'This page has a custom shape that is not supported. It was left out.',
    '이 페이지에 지원하지 않는 사용자 지정 도형이 있어 건너뛰었습니다.',
  ],
  '本页部分形状的轮廓无法转换，已保留文字和位置。': [
    '本頁部分圖形的輪廓無法轉換，已保留文字和位置。',
    'The outlines of some shapes could not be converted. Their text and places were kept.',
    '일부 도형의 윤곽을 변환할 수 없어 텍스트와 위치만 유지했습니다.',
  ],
  '本页形状使用复杂的幻灯片背景填充，请核对原稿画面。': [
    '本頁圖形使用複雜的投影片背景填滿，請核對原稿畫面。',
    'A shape on this page is filled with the complex background of the slide. Check the original page.',
    '이 페이지의 도형이 복잡한 슬라이드 배경으로 채워져 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页部分文字使用独立旋转，请核对原稿画面。': [
    '本頁部分文字使用獨立旋轉，請核對原稿畫面。',
    'Some text on this page is rotated separately from its shape. Check the original page.',
    '이 페이지의 일부 텍스트가 도형과 따로 회전되어 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页有暂不支持的形状填充。': [
    '本頁有尚不支援的圖形填滿。',
    'A shape on this page has a fill that is not supported.',
    '이 페이지에 지원하지 않는 도형 채우기가 있습니다.',
  ],
  '本页的部分阴影或其他视觉效果未导入。': [
    '本頁的部分陰影或其他視覺效果未匯入。',
    'Some shadows or other visual effects of this page were not imported.',
    '이 페이지의 일부 그림자나 다른 시각 효과는 가져오지 않았습니다.',
  ],
  '本页包含三维立体效果，请核对原稿画面。': [
    '本頁包含 3D 立體效果，請核對原稿畫面。',
    'This page has three-dimensional effects. Check the original page.',
    '이 페이지에 3차원 효과가 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页包含复合线条，已保留基本轮廓。': [
    '本頁包含複合線條，已保留基本輪廓。',
    'This page has compound lines. Their basic outline was kept.',
    '이 페이지에 겹선이 있어 기본 윤곽만 유지했습니다.',
  ],

  '本页含暂不支持的图片项目符号，请核对原稿画面。': [
    '本頁含尚不支援的圖片項目符號，請核對原稿畫面。',
    'This page has pictures as bullets, which are not supported. Check the original page.',
    '이 페이지에 지원하지 않는 그림 글머리 기호가 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页包含依赖专用字体的项目符号，请核对原稿画面。': [
    '本頁包含依賴專用字型的項目符號，請核對原稿畫面。',
    'This page has bullets that need a special font. Check the original page.',
    '이 페이지에 전용 글꼴이 필요한 글머리 기호가 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页包含依赖专用字体的文字，请核对原稿画面。': [
    '本頁包含依賴專用字型的文字，請核對原稿畫面。',
    'This page has text that needs a special font. Check the original page.',
    '이 페이지에 전용 글꼴이 필요한 텍스트가 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页含暂不支持的文字方向，已保留文字内容。': [
    '本頁含尚不支援的文字方向，已保留文字內容。',
    'This page has text in a direction that is not supported. The words were kept.',
    '이 페이지에 지원하지 않는 텍스트 방향이 있어 내용만 유지했습니다.',
  ],

  '本页含无法转换的表格，相关表格已跳过。': [
    '本頁含無法轉換的表格，相關表格已略過。',
    'This page has a table that could not be converted. It was left out.',
    '이 페이지에 변환할 수 없는 표가 있어 건너뛰었습니다.',
  ],
  '本页表格使用本机尚未识别的主题样式。': [
    '本頁表格使用本機尚未辨識的佈景主題樣式。',
    'A table on this page has a theme style that is not known here.',
    '이 페이지의 표에 인식할 수 없는 테마 스타일이 쓰였습니다.',
  ],

  '本页有暂不支持的图片效果，请核对原稿画面。': [
    '本頁有尚不支援的圖片效果，請核對原稿畫面。',
    'This page has picture effects that are not supported. Check the original page.',
    '이 페이지에 지원하지 않는 그림 효과가 있습니다. 원본 화면을 확인하세요.',
  ],
  '本页含调整亮度的图片，已请求保留原稿画面供核对。': [
    '本頁含調整亮度的圖片，已要求保留原稿畫面供核對。',
    'A picture on this page has its brightness changed. The original page is kept to compare.',
    '이 페이지에 밝기를 조정한 그림이 있어 비교할 원본 화면을 남깁니다.',
  ],
  '本页有图片无法读取，相关图片已跳过。': [
    '本頁有圖片無法讀取，相關圖片已略過。',
    'A picture on this page could not be read and was left out.',
    '이 페이지에 읽을 수 없는 그림이 있어 건너뛰었습니다.',
  ],
  '本页有外链图片或暂不支持的图片格式，相关图片已跳过。': [
    '本頁有外部連結圖片或尚不支援的圖片格式，相關圖片已略過。',
    'This page has a linked picture or a format that is not supported. It was left out.',
    '이 페이지에 연결된 그림이나 지원하지 않는 형식이 있어 건너뛰었습니다.',
  ],
}
