// Draws an imported chart: background, title, the plot of its kind, and the legend.
import type { ImportedChart } from '../chart-types.ts'
import { drawAxisChart } from './axis-chart.ts'
import { drawCircular } from './circular.ts'
import { chartFont, isCircular, layOutChart, legendEntries, setChartFont, titleFont } from './frame.ts'
import { drawLegend } from './legend.ts'
import { drawRadar } from './radar.ts'
import { validPptxChart, xyChart } from './record.ts'
import { drawXy } from './xy.ts'

const defaultBackground = '#ffffff'
const defaultTitleColor = '#20253b'

/** The context's origin is the corner of the chart's box. A record that can't be drawn leaves the box as it is. */
export function drawPptxChart(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart | undefined,
  width: number,
  height: number,
): void {
  if (!validPptxChart(chart)) return
  const f = chartFont(width, height)
  const entries = legendEntries(chart)
  setChartFont(ctx, f)
  const box = layOutChart(ctx, chart, entries, width, height)
  if (chart.background !== 'none') {
    ctx.fillStyle = defaultBackground
    if (chart.background) ctx.fillStyle = chart.background
    ctx.fillRect(0, 0, width, height)
  }
  if (!(box.right > box.left && box.bottom > box.top)) return

  if (chart.title) {
    const size = titleFont(chart, height, f)
    setChartFont(ctx, size, 600)
    ctx.fillStyle = chart.titleColor || defaultTitleColor
    ctx.textAlign = 'center'
    ctx.textBaseline = 'middle'
    ctx.fillText(chart.title, width / 2, size, width - 2 * f)
    setChartFont(ctx, f)
  }
  if (isCircular(chart)) drawCircular(ctx, chart, box, f, entries)
  else if (xyChart(chart.type)) drawXy(ctx, chart, box, f)
  else if (chart.type === 'radar') drawRadar(ctx, chart, box, f)
  else if (!drawAxisChart(ctx, chart, box, f)) return
  drawLegend(ctx, chart, entries, box, f)
}
