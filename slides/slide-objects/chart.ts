// Charts: the program's own ones, and imported ones with their background and border.
import { drawSlideChart } from '../slide-data-objects.ts'
import { drawPptxChart } from '../slide-pptx-chart.ts'
import type { SlideObject } from '../types.ts'
import { drawBitmap } from './bitmap.ts'
import { type DrawingContext, drawApart } from './context.ts'
import { complexFill, paintFill, setStroke } from './fill.ts'
import { linePattern } from './lines.ts'

function paintPicture(ctx: DrawingContext, { width, height, chartImageTile }: SlideObject, bitmap: ImageBitmap): void {
  if (!chartImageTile) {
    drawBitmap(ctx, bitmap, { x: 0, y: 0, width, height })
    return
  }
  // The two numbers scale the tile across and down; the rest of the matrix keeps its defaults, so
  // [0.5, 0.5] repeats the picture at half size.
  const [a, d] = chartImageTile
  const tiles = ctx.createPattern(bitmap, 'repeat')!
  tiles.setTransform({ a, d })
  ctx.fillStyle = tiles
  ctx.fillRect(0, 0, width, height)
}

export function drawChart(ctx: DrawingContext, element: SlideObject, bitmap: ImageBitmap | undefined): void {
  const { pptxChart, width, height, strokeWidth = 0 } = element
  // The program's own charts end here; background and border below belong to imported ones.
  if (!pptxChart) {
    drawSlideChart(ctx, element)
    return
  }
  const fill = complexFill(element)
  if (fill) {
    // Without a decoded bitmap this paints nothing, and the chart is still drawn.
    const paint = () => bitmap && paintPicture(ctx, element, bitmap)
    // Drawn before the chart so that it lies behind it, and apart so that its context state
    // doesn't reach the chart.
    drawApart(ctx, () => paintFill(ctx, fill, { x: 0, y: 0, width, height }, paint))
  }
  drawPptxChart(ctx, pptxChart, width, height)
  // Comes last, so the border lies over the chart's edge; a false result means there is no border
  // to draw.
  if (!setStroke(ctx, element, strokeWidth)) return
  ctx.setLineDash(linePattern(element, strokeWidth))
  ctx.strokeRect(0, 0, width, height)
}
