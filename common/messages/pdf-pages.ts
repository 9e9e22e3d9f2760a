// Texts about PDF pages that were taken apart: why one was not, and what to check on the others.
import type { MessageRows } from '../message-rows.ts'

/**
 * Explains to the user what happened when a PDF page was split into text and pictures, and what
 * remains fixed in the background. Rows go from Simplified Chinese to Traditional Chinese, English
 * and Korean.
 */
export const pdfPageMessages: MessageRows = {
  'PDF 图片 {0}': ['PDF 圖片 {0}', 'PDF picture {0}', 'PDF 그림 {0}'],
  'PDF 文字按可识别文本段提取，字体、换行与层次请对照原稿核对；底层矢量图形暂作为整体保留。': [
    'PDF 文字按可辨識的文字段落擷取，字型、換行與層次請對照原稿核對；底層向量圖形暫時整體保留。',
    'The text was taken from the PDF piece by piece. Check fonts, line breaks and overlaps against the original. The drawings behind it stay one picture.',
    'PDF의 텍스트를 인식된 조각별로 가져왔습니다. 글꼴, 줄 바꿈, 겹침 순서를 원본과 비교해 확인하세요. 뒤에 있는 벡터 그래픽은 하나의 그림으로 유지됩니다.',
  ],
  '透明组合或蒙版中的图像与阴影保留为底层图形，暂不能单独替换。': [
    '透明組合或遮罩中的影像與陰影保留為底層圖形，暫時無法單獨替換。',
    'Pictures and shadows inside transparent groups or masks stay in the background and cannot be replaced one by one yet.',
    '투명 그룹이나 마스크 안의 이미지와 그림자는 배경 그래픽으로 유지되며 아직 따로 바꿀 수 없습니다.',
  ],
  '本页是扫描图与 OCR 隐藏文字层，图中文字不能作为独立文字修改；可替换整张扫描图。': [
    '本頁是掃描圖與 OCR 隱藏文字層，圖中文字無法作為獨立文字修改；可替換整張掃描圖。',
    'This page is a scan with a hidden layer of recognized text. The words in the picture cannot be edited, but the whole scan can be replaced.',
    '이 페이지는 스캔 이미지와 숨겨진 OCR 텍스트 층입니다. 그림 속 글자는 따로 수정할 수 없지만 스캔 이미지 전체는 바꿀 수 있습니다.',
  ],
  '本页没有可直接修改的文字；文字可能是扫描图或已转为轮廓。': [
    '本頁沒有可直接修改的文字；文字可能是掃描圖或已轉為外框。',
    'This page has no text that can be edited. It may be scanned, or turned into outlines.',
    '이 페이지에는 바로 수정할 수 있는 텍스트가 없습니다. 텍스트가 스캔 이미지이거나 윤곽선으로 변환되었을 수 있습니다.',
  ],
  '单页图片过多，无法安全转换为独立图片，请先简化文档。': [
    '單頁圖片過多，無法安全轉換為獨立圖片，請先簡化文件。',
    'The page has too many pictures to turn each into an object. Simplify the document first.',
    '한 페이지에 그림이 너무 많아 개별 그림으로 안전하게 변환할 수 없습니다. 먼저 문서를 단순화하세요.',
  ],
  '无法保存提取的图形。': [
    '無法儲存擷取的圖形。',
    'The extracted graphics could not be saved.',
    '추출한 그래픽을 저장할 수 없습니다.',
  ],
}
