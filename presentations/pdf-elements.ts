// Takes a rendered PDF page apart: its texts and pictures become objects, everything else stays one picture behind them.
import type { PageViewport, PDFPageProxy, RenderTask } from 'pdfjs-dist'
import { t } from '../common/i18n.ts'
import { loadPdfRenderer } from '../common/ui-actions.ts'
import type { Box, SlideObject } from '../slides/types.ts'
import { cutOut, drawBackground, listOperations, type RenderedPage } from './pdf-elements/cut-outs.ts'
import { type OperationBoxes, sortOperations } from './pdf-elements/layers.ts'
import { isInvisible, readShownTexts } from './pdf-elements/shown-texts.ts'
import { readTexts } from './pdf-elements/texts.ts'

export interface ExtractedPage {
  elements: SlideObject[]
  /** A picture of the whole page, without what became objects. */
  sourceGraphics: Blob
  sourceMode: 'elements'
  /** Stored as they are, and translated when they are shown. */
  conversionWarnings: string[]
}

/** Each picture takes a rendering of its own. */
const pictureLimit = 200

/**
 * The rendering has filled a picture of the given width and height, with `recordOperations`. It stands in the middle of
 * the page, with the colour of the margin around it. Fails where the page is better kept as a picture.
 */
export async function extractPdfPage(
  page: PDFPageProxy,
  viewport: PageViewport,
  rendering: RenderTask,
  width: number,
  height: number,
  pageSize: Pick<Box, 'width' | 'height'>,
  margin = 'white',
): Promise<ExtractedPage> {
  const [{ OPS, Util }] = await Promise.all([loadPdfRenderer(), rendering.promise])
  const boxes: OperationBoxes | null = page.recordedBBoxes
  if (!boxes) throw new Error('The rendering has not recorded its operations.')
  const x = (pageSize.width - width) / 2
  const y = (pageSize.height - height) / 2
  const rendered: RenderedPage = { page, viewport, x, y, width, height }
  const [operations, content] = await Promise.all([listOperations(rendered), page.getTextContent()])

  const shown = readShownTexts(operations, boxes, OPS, page.commonObjs)
  const isScan = shown.length > 0 && shown.every(isInvisible)
  const texts = readTexts(isScan ? { ...content, items: [] } : content, shown, rendered, Util)
  const layers = sortOperations(operations, boxes, OPS, texts.layers)
  if (layers.pictures.length > pictureLimit) throw new Error(t('单页图片过多，无法安全转换为独立图片，请先简化文档。'))

  const conversionWarnings = [
    'PDF 文字按可识别文本段提取，字体、换行与层次请对照原稿核对；底层矢量图形暂作为整体保留。',
  ]
  if (layers.keepsPictures) {
    conversionWarnings.push('透明组合或蒙版中的图像与阴影保留为底层图形，暂不能单独替换。')
  }
  const sourceGraphics = await drawBackground(rendered, pageSize, margin, layers.isBackground)
  const pictures: SlideObject[] = []
  for (const picture of layers.pictures) {
    const cut = await cutOut(rendered, boxes, picture, index => layers.isCutOut(index, picture))
    if (!cut) continue
    const name = t('PDF 图片 {0}', [pictures.length + 1])
    pictures.push({ id: crypto.randomUUID(), name, kind: 'image', rotation: 0, ...cut })
  }

  if (isScan) {
    conversionWarnings.push('本页是扫描图与 OCR 隐藏文字层，图中文字不能作为独立文字修改；可替换整张扫描图。')
  }
  if (texts.objects.length === 0) {
    conversionWarnings.push('本页没有可直接修改的文字；文字可能是扫描图或已转为轮廓。')
  }
  return { elements: [...pictures, ...texts.objects], sourceGraphics, sourceMode: 'elements', conversionWarnings }
}
