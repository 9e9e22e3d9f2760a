// The texts of numbers and data labels in imported charts.
import type { DataLabelStyle } from '../chart-types.ts'

const maxFractionDigits = 8

/** Takes away what the machine's own number format adds to a decimal number, as in 0.30000000000000004. */
export const roundToDigits = (value: number, digits: number): number => Number(value.toPrecision(digits))

const formatters = new Map<string, Intl.NumberFormat>()

function writeNumber(value: number, isPercent: boolean, isGrouped: boolean, minDigits: number, maxDigits: number) {
  const key = `${isPercent} ${isGrouped} ${minDigits} ${maxDigits}`
  let formatter = formatters.get(key)
  if (!formatter) {
    formatter = new Intl.NumberFormat('en-US', {
      style: isPercent ? 'percent' : 'decimal',
      useGrouping: isGrouped,
      minimumFractionDigits: minDigits,
      maximumFractionDigits: maxDigits,
      // No minus sign before a zero.
      signDisplay: 'negative',
    })
    formatters.set(key, formatter)
  }
  return formatter.format(value)
}

/**
 * A number under a spreadsheet's format code. Codes with more than digits and a percent sign count as none.
 * `percent` says that the value is a share of one.
 */
export function chartNumber(value: number, format: unknown, percent = false): string {
  // What follows a semicolon is for negative numbers and the like.
  const match = typeof format === 'string' && /^(#,##)?[0#]+(?:\.([0#]+))?(%|\\%|"%")?(?:;|$)/.exec(format)
  if (!match) {
    return percent ? `${Math.round(roundToDigits(value * 100, 12))}%` : `${roundToDigits(value, 10)}`
  }
  const [, grouping, fraction = '', suffix] = match
  const maxDigits = Math.min(maxFractionDigits, fraction.length)
  const minDigits = Math.min(maxDigits, fraction.replaceAll('#', '').length)
  const isScaled = suffix === '%' || (percent && !suffix)
  const text = writeNumber(value, isScaled, !!grouping, minDigits, maxDigits)
  return suffix && !isScaled ? `${text}%` : text
}

/** Between the day that spreadsheets count from and the first of 1970. */
const daysBefore1970 = 25_569
const dayMinutes = 1440
const minuteMs = 60_000

const dateParts: Record<string, Intl.DateTimeFormatOptions> = {
  yyyy: { year: 'numeric' },
  yy: { year: '2-digit' },
  mmmmm: { month: 'narrow' },
  mmmm: { month: 'long' },
  mmm: { month: 'short' },
  mm: { month: '2-digit' },
  m: { month: 'numeric' },
  dddd: { weekday: 'long' },
  ddd: { weekday: 'short' },
  dd: { day: '2-digit' },
  d: { day: 'numeric' },
}

/** A day as a spreadsheet's format code writes it, without its time, or a time alone; nothing under other codes. */
export function chartDate(days: number, format: string): string | undefined {
  // Brackets name languages and colours.
  const [code = ''] = format.replaceAll(/\[[^[\]]*\]|上午\/下午/g, '').split(/;|(?<=[^h])(?=h)/i)
  // A minute is no whole fraction of a day.
  const date = new Date(Math.round((days - daysBefore1970) * dayMinutes) * minuteMs)
  if (/^h+\W*m/i.test(code)) {
    return date.toLocaleTimeString('en-GB', { timeZone: 'UTC', hour: '2-digit', minute: '2-digit' })
  }
  if (!/^(?=.*[ymda])(?:[ymda]|[^\w#?%:])+$/i.test(code.replaceAll(/".*?"|\\./g, ''))) return undefined
  // Chinese spreadsheets have letters of their own for the days of the week.
  const write = (part: string) =>
    date.toLocaleDateString(/a/i.test(part) ? 'zh-CN' : 'en-US', {
      timeZone: 'UTC',
      ...dateParts[part.toLowerCase().replaceAll('a', 'd')],
    })
  return code
    .replaceAll(/"(.*?)"|\\(.)|y+|m+|d+|a+/gi, (part, quoted, escaped) => quoted ?? escaped ?? write(part))
    .trim()
}

/** `fraction` is the point's share of the whole, where the chart has one. */
export function chartLabel(style: DataLabelStyle, value: number, name: string, fraction?: number): string {
  const valueText = chartNumber(value, style.format)
  const percentText = chartNumber(fraction ?? value, '0%')
  if (style.text) {
    // Replacer functions, since a `$&` in a text would be taken for a pattern.
    return style.text
      .replaceAll('[VALUE]', () => valueText)
      .replaceAll('[CATEGORY NAME]', () => name)
      .replaceAll('[PERCENTAGE]', () => percentText)
  }
  return [style.category && name, style.value && valueText, style.percent && percentText].filter(Boolean).join(', ')
}
