// Draws single layers of a PDF page: the background, and each picture cut out by itself.
import type { PageViewport, PDFPageProxy } from 'pdfjs-dist'
import { t } from '../../common/i18n.ts'
import { createCanvas, releaseCanvas, saveCanvas } from '../../common/ui-actions.ts'
import type { Box } from '../../slides/types.ts'
import type { OperationBoxes, OperationList } from './layers.ts'

/** A page as it was rendered, and where this picture lies on the slide. */
export interface RenderedPage extends Box {
  page: PDFPageProxy
  viewport: PageViewport
}

type Filter = (index: number) => boolean

const backgroundQuality = 0.96
/** Recorded boxes leave out soft edges. */
const searchMargin = 8

const savePicture = (canvas: HTMLCanvasElement, type: string, quality?: number) =>
  saveCanvas(canvas, t('无法保存提取的图形。'), type, quality)

/** The renderer shows its list to filters alone. A blank page has no operations. */
export async function listOperations({ page, viewport }: RenderedPage): Promise<OperationList> {
  let operations: OperationList = { fnArray: [], argsArray: [] }
  const { canvas } = createCanvas(1, 1)
  const note = (_: number, list: OperationList) => {
    operations = list
    return false
  }
  await page.render({ canvas, viewport, operationsFilter: note }).promise
  return operations
}

/** Draws the operations that the filter lets through, on the given part of the rendered page. */
async function drawLayer({ page, viewport }: RenderedPage, area: Box, background: string, operationsFilter: Filter) {
  const layer = createCanvas(area.width, area.height)
  const transform = [1, 0, 0, 1, -area.x, -area.y]
  // The renderer's worker knows no transparency; what brings its own context is drawn here.
  const target =
    background === 'transparent' ? { canvas: null, canvasContext: layer.context } : { canvas: layer.canvas }
  await page.render({ ...target, viewport, background, transform, operationsFilter }).promise
  return layer
}

/** A picture of the whole slide. */
export async function drawBackground(
  rendered: RenderedPage,
  slide: Pick<Box, 'width' | 'height'>,
  margin: string,
  filter: Filter,
): Promise<Blob> {
  const { canvas: layer } = await drawLayer(rendered, { ...rendered, x: 0, y: 0 }, 'white', filter)
  const { canvas, context } = createCanvas(slide.width, slide.height)
  context.fillStyle = margin
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(layer, rendered.x, rendered.y)
  releaseCanvas(layer)
  return savePicture(canvas, 'image/webp', backgroundQuality)
}

function searchArea(boxes: OperationBoxes, index: number, { width, height }: RenderedPage): Box {
  if (boxes.isEmpty(index)) return { x: 0, y: 0, width, height }
  const x = Math.max(0, Math.floor(boxes.minX(index) * width) - searchMargin)
  const y = Math.max(0, Math.floor(boxes.minY(index) * height) - searchMargin)
  return {
    x,
    y,
    width: Math.min(width, Math.ceil(boxes.maxX(index) * width) + searchMargin) - x,
    height: Math.min(height, Math.ceil(boxes.maxY(index) * height) + searchMargin) - y,
  }
}

/** The smallest box around all pixels that aren't fully transparent. */
function visibleBox({ data, width, height }: ImageData): Box | undefined {
  let [left, top, right, bottom] = [width, height, -1, -1]
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[(y * width + x) * 4 + 3] === 0) continue
      if (x < left) left = x
      if (x > right) right = x
      if (y < top) top = y
      bottom = y
    }
  }
  return right < 0 ? undefined : { x: left, y: top, width: right - left + 1, height: bottom - top + 1 }
}

/** One picture of the page and its place on the slide; nothing when it can't be seen. */
export async function cutOut(
  rendered: RenderedPage,
  boxes: OperationBoxes,
  picture: number,
  filter: Filter,
): Promise<(Box & { blob: Blob }) | undefined> {
  const area = searchArea(boxes, picture, rendered)
  if (area.width <= 0 || area.height <= 0) return undefined
  const layer = await drawLayer(rendered, area, 'transparent', filter)
  const box = visibleBox(layer.context.getImageData(0, 0, area.width, area.height))
  if (!box) {
    releaseCanvas(layer.canvas)
    return undefined
  }
  const { canvas, context } = createCanvas(box.width, box.height)
  context.drawImage(layer.canvas, -box.x, -box.y)
  releaseCanvas(layer.canvas)
  const blob = await savePicture(canvas, 'image/png')
  return { ...box, x: rendered.x + area.x + box.x, y: rendered.y + area.y + box.y, blob }
}
