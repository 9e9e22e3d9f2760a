// What a page tells the operator of its import. The texts are stored as they are, and translated when they are shown.

/**
 * What it costs the page: nothing; a picture of its original beside it, to compare; or that this picture is shown in
 * its place.
 */
type Weight = 'told' | 'compared' | 'replaced'

export interface ImportWarning {
  text: string
  weight: Weight
}

const told = (text: string): ImportWarning => ({ text, weight: 'told' })
const compared = (text: string): ImportWarning => ({ text, weight: 'compared' })
const replaced = (text: string): ImportWarning => ({ text, weight: 'replaced' })

export const warnings = {
  timedAdvance: told('本页的定时换页暂未导入，可使用播控翻页。'),
  movement: told('部分动画或页面切换未能保留。'),
  media: told('本页有外链媒体或暂不支持的音视频格式，仅保留封面。'),
  subtitles: told('本页原文件含音视频字幕，字幕轨道暂未导入。'),
  brightness: compared('本页含调整亮度的图片，已请求保留原稿画面供核对。'),
  textEffects: told('本页的部分阴影或其他视觉效果未导入。'),
  effects: compared('本页的部分阴影或其他视觉效果未导入。'),
  compoundLine: compared('本页包含复合线条，已保留基本轮廓。'),
  chartFill: compared('本页图表使用暂不支持的背景填充。'),
  skew: told('组合元素含斜切变换，位置可能需要微调。'),
  background: replaced('背景使用复杂填充，请在转换预览中核对。'),
  chart: replaced('本页含暂不支持的图表类型或图表数据，无法拆分为可编辑对象。'),
  chartTable: replaced('此图表附有原始数据表，请核对原稿画面。'),
  chartLabels: replaced('本页含带有自定义标注的图表，请核对原稿画面。'),
  smartArtMissing: replaced('本页 SmartArt 缺少可用的绘图，请核对原稿画面。'),
  smartArt: replaced('本页 SmartArt 的绘图无法解析，请核对原稿画面。'),
  object: replaced('本页含表格、图表、SmartArt 或其他暂不支持的对象，相关对象已跳过。'),
  group: replaced('本页有组合对象的位置无法解析，相关对象已跳过。'),
  place: replaced('本页有元素位置无法解析，相关元素已跳过。'),
  pictureEffects: replaced('本页有暂不支持的图片效果，请核对原稿画面。'),
  pictureOutline: replaced('本页有无法解析的图片裁剪形状，请核对原稿画面。'),
  softEdge: replaced('本页有使用柔化边缘的非矩形图片，请核对原稿画面。'),
  pictureUnreadable: replaced('本页有图片无法读取，相关图片已跳过。'),
  pictureMissing: replaced('本页有外链图片或暂不支持的图片格式，相关图片已跳过。'),
  fontText: replaced('本页包含依赖专用字体的文字，请核对原稿画面。'),
  bulletFont: replaced('本页包含依赖专用字体的项目符号，请核对原稿画面。'),
  bulletPicture: replaced('本页含暂不支持的图片项目符号，请核对原稿画面。'),
  turnedText: replaced('本页部分文字使用独立旋转，请核对原稿画面。'),
  textDirection: replaced('本页含暂不支持的文字方向，已保留文字内容。'),
  backgroundFill: replaced('本页形状使用复杂的幻灯片背景填充，请核对原稿画面。'),
  fill: replaced('本页有暂不支持的形状填充。'),
  shape: replaced('本页含暂不支持的自定义形状，相关形状已跳过。'),
  outline: replaced('本页部分形状的轮廓无法转换，已保留文字和位置。'),
  depth: replaced('本页包含三维立体效果，请核对原稿画面。'),
  tableStyle: replaced('本页表格使用本机尚未识别的主题样式。'),
  table: replaced('本页含无法转换的表格，相关表格已跳过。'),
}

/** A picture that only the original page can show: the import cuts it from there, or drops the object. */
export interface ReferenceCrop {
  pending: ImportWarning
  /** Takes its place once the picture is there. */
  done: string
}

export const crops = {
  image: { pending: replaced('本页的旧式图片格式需要从原稿画面提取预览。'), done: '本页的旧式图片已从原稿画面恢复。' },
  document: { pending: replaced('本页有内嵌文档需要从原稿画面提取预览。'), done: '本页的内嵌文档已保留为预览图片。' },
} satisfies Record<string, ReferenceCrop>
