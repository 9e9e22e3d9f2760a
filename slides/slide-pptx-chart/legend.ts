// The legend of an imported chart: a column beside the plot, or a row above or below it.
import type { ImportedChart } from '../chart-types.ts'
import { type ChartBox, defaultTextColor, type LegendEntry, legendSide } from './frame.ts'

/**
 * Draws a swatch and a name for each entry, stacked downwards from the plot's top when the legend
 * is at a side, otherwise in one centred row. The context must already have the chart's font,
 * since the row's slots are measured with it.
 */
export function drawLegend(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  entries: readonly LegendEntry[],
  box: ChartBox,
  f: number,
): void {
  const side = legendSide(chart)
  if (!side) return
  ctx.textAlign = 'left'
  ctx.textBaseline = 'middle'

  function drawEntry({ name, color, kind }: LegendEntry, x: number, y: number, room: number): void {
    ctx.fillStyle = color
    if (kind === 'line' || chart.type === 'line') {
      ctx.strokeStyle = color
      ctx.lineWidth = Math.max(1, f / 9)
      ctx.beginPath()
      ctx.moveTo(x, y)
      ctx.lineTo(x + 0.7 * f, y)
      ctx.stroke()
    } else {
      ctx.fillRect(x, y - f / 4, f / 2, f / 2)
    }
    ctx.fillStyle = defaultTextColor
    ctx.fillText(name, x + f, y, room - f)
  }

  if (side === 'l' || side === 'r') {
    const x = side === 'l' ? f / 2 : box.width - box.legendWidth
    for (const [index, entry] of entries.entries())
      drawEntry(entry, x, box.top + (index + 1) * 1.3 * f, box.legendWidth)
    return
  }
  // A slot is the name's width plus 2 `f`, capped at an equal share. With 4 entries, a width of
  // 420 and `f` 20 the cap is 95; names 30 wide take 70 each, so the row of 280 starts at 70.
  const widestSlot = (box.width - 2 * f) / entries.length
  const slots = entries.map(entry => ({ entry, room: Math.min(widestSlot, ctx.measureText(entry.name).width + 2 * f) }))
  let x = (box.width - slots.reduce((sum, { room }) => sum + room, 0)) / 2
  for (const { entry, room } of slots) {
    drawEntry(entry, x, side === 't' ? box.top - f : box.height - f, room)
    x += room
  }
}
