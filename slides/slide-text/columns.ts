// The columns of a text box: their widths, their places and which lines each one takes.
import type { Insets } from '../types.ts'
import type { TextLine } from './line-flow.ts'
import type { TextBox } from './text-style.ts'

const maxColumns = 16
/** What text may pass its box by before it counts as too large, in page units. */
export const overflowTolerance = 0.5

export const lineRoom = ({ before, height, after }: TextLine): number => before + height + after

export const sum = (sizes: readonly number[]): number => sizes.reduce((total, size) => total + size, 0)

export function columnFrame({ width, pptxTextColumns }: TextBox, inset: Insets) {
  const { count: asked = 1, gap: askedGap = 0, rtl = false } = pptxTextColumns ?? {}
  const count = Number.isInteger(asked) && asked > 1 && asked <= maxColumns ? asked : 1
  const innerWidth = Math.max(1, width - inset.left - inset.right) || 1
  const gap = count > 1 ? Math.min(Math.max(askedGap, 0), innerWidth / count) || 0 : 0
  const columnWidth = Math.max(1, (innerWidth - (count - 1) * gap) / count)
  return {
    count,
    width: columnWidth,
    offset: (column: number): number => (rtl ? count - 1 - column : column) * (columnWidth + gap),
  }
}

export function fillColumns(lines: readonly TextLine[], count: number, room: number): TextLine[][] {
  const columns: TextLine[][] = [[]]
  let used = 0
  for (const line of lines) {
    const canLeave = columns.length < count && columns.at(-1)!.length > 0
    if (canLeave && used + lineRoom(line) > room + overflowTolerance) {
      columns.push([])
      used = 0
    }
    columns.at(-1)!.push(line)
    used += lineRoom(line)
  }
  return columns
}
