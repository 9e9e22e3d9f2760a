// The program's own bar chart: a new one, and how it is drawn.
import type { ChartData } from '../chart-types.ts'
import type { SlideObject } from '../types.ts'
import { validChartData } from './chart-record.ts'

const paper = '#fff'
const zeroLineColor = '#bdc9d8'
const barColor = '#2563b9'
const textColor = '#27364c'

export function newSlideChart(
  name: string,
  category: (number: number) => string,
): SlideObject & { chartData: ChartData } {
  return {
    kind: 'chart',
    name,
    x: 280,
    y: 165,
    width: 900,
    height: 526,
    chartData: [8, 12, 16].map((value, index) => ({ label: category(index + 1), value })),
  }
}

/** The zero line is always in the range, which is never empty. */
function valueRange(data: ChartData): { low: number; high: number } {
  const values = data.map(({ value }) => value)
  const low = Math.min(0, ...values)
  const high = Math.max(0, ...values)
  return { low, high: high === 0 && low === 0 ? 1 : high }
}

/** Draws into the box of the object, whose corner is the context's origin. */
export function drawSlideChart(context: CanvasRenderingContext2D, chart: SlideObject): void {
  const { width, height, fill, chartData: data } = chart
  if (!validChartData(data)) return
  const font = Math.max(1, Math.min(24, width / 27, height / 13))
  const margin = 1.35 * font
  const { low, high } = valueRange(data)
  const place = (value: number) => margin + ((high - value) * (height - 3 * margin)) / (high - low)
  const zero = place(0)
  const slot = (width - 2 * margin) / data.length

  context.fillStyle = paper
  context.fillRect(0, 0, width, height)
  context.strokeStyle = zeroLineColor
  context.lineWidth = Math.max(1, width / 750)
  context.beginPath()
  context.moveTo(margin, zero)
  context.lineTo(width - margin, zero)
  context.stroke()

  context.font = `${font}px system-ui, sans-serif`
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  for (const [index, { label, value }] of data.entries()) {
    const center = margin + slot * (index + 0.5)
    const end = place(value)
    context.fillStyle = barColor
    // A canvas leaves its colour as it is when it can't read the new one.
    if (fill) context.fillStyle = fill
    context.fillRect(center - 0.29 * slot, Math.min(zero, end), 0.58 * slot, Math.abs(end - zero))
    context.fillStyle = textColor
    context.fillText(`${value}`, center, value < 0 ? end + 0.78 * font : end - 0.65 * font, 0.92 * slot)
    context.fillText(label, center, height - 0.65 * margin, 0.92 * slot)
  }
}
