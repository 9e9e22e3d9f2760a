// Pie and doughnut charts.
import type { ImportedChart } from '../chart-types.ts'
import { type ChartBox, type LegendEntry, labelColorOn } from './frame.ts'
import { chartLabel, chartNumber } from './label-text.ts'
import { storedNumber } from './scale.ts'

const fullTurn = 2 * Math.PI

interface Slice extends LegendEntry {
  index: number
  amount: number
  start: number
  end: number
}

/** The entries give the names and colours of the slices. */
export function drawCircular(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  box: ChartBox,
  f: number,
  entries: readonly LegendEntry[],
): void {
  const { values, dataLabels } = chart.series[0]!
  const total = values.reduce<number>((sum, value) => sum + Math.abs(value ?? 0), 0)
  if (total === 0) return
  const x = (box.left + box.right) / 2
  const y = (box.top + box.bottom) / 2
  const outer = 0.47 * Math.min(box.right - box.left, box.bottom - box.top)
  const inner = outer * Math.min(1, Math.max(0, storedNumber(chart.hole) ?? 0))

  const widestLabel = 8 * f

  let angle = ((storedNumber(chart.firstAngle) ?? 0) / 360 - 0.25) * fullTurn
  const slices: Slice[] = entries.map((entry, index) => {
    const amount = Math.abs(values[index] ?? 0)
    const start = angle
    angle += (amount / total) * fullTurn
    return { ...entry, index, amount, start, end: angle }
  })

  function drawSlice({ color, start, end }: Slice): void {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.arc(x, y, outer, start, end)
    if (inner > 0) ctx.arc(x, y, inner, end, start, true)
    else ctx.lineTo(x, y)
    ctx.fill()
  }

  /** Halfway out; in a slice too narrow for the label farther out, where it leaves room for its neighbours. */
  function labelRadius(width: number, middle: number, turn: number): number {
    const halfway = (inner + outer) / 2
    if (inner > 0) return halfway
    const across = Math.abs(Math.sin(middle)) * width + Math.abs(Math.cos(middle)) * f
    const along = Math.abs(Math.cos(middle)) * width + Math.abs(Math.sin(middle)) * f
    // The farthest place at which the label's corners are still on the pie.
    const farthest = Math.sqrt(Math.max(0, outer ** 2 - (width ** 2 + f ** 2 - along ** 2) / 4)) - along / 2
    return Math.max(halfway, Math.min(across / turn, farthest))
  }

  function drawLabel({ index, name, color, amount, start, end }: Slice): void {
    const style = dataLabels?.[index]
    if (!style && (dataLabels || !(chart.labelsVisible || chart.labelsPercent))) return
    const share = amount / total
    let text = chart.labelsPercent ? chartNumber(share, '0%') : `${amount}`
    if (style) text = chartLabel(style, amount, name, share)
    const middle = (start + end) / 2
    const radius = labelRadius(Math.min(widestLabel, ctx.measureText(text).width), middle, end - start)
    const [dx, dy] = style?.offset ?? [0, 0]
    ctx.fillStyle = style?.color || labelColorOn(color)
    ctx.fillText(
      text,
      x + Math.cos(middle) * radius + dx * box.width,
      y + Math.sin(middle) * radius + dy * box.height,
      widestLabel,
    )
  }

  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  const shown = slices.filter(({ amount }) => amount > 0)
  for (const slice of shown) drawSlice(slice)
  // A wide label reaches into the next slice, so it waits for all of them.
  for (const slice of shown) drawLabel(slice)
}
