// One row of an imported run on its way into the lines: words stay whole, tabs and wide gaps keep their places.
import type { LineFlow, RunLook } from './line-flow.ts'
import type { TextContext } from './text-style.ts'

const gap = /(\t| {4,})/
/** Documents align their text with spaces of these fonts, which are wider than those of the fonts drawn instead. */
const mingFont = /^family:(?:新細明體|細明體|P?MingLiU)(?:_ExtB)?$/i
const narrowSpace = 0.3
const mingSpace = { afterText: 0.4, atStart: 0.5 }
/** Text may end exactly at a tab stop, where rounding puts it a little before; the tab leads on to the next one. */
const nearStop = 1

export function addImportedRow(ctx: TextContext, flow: LineFlow, row: string, look: RunLook, tabInterval = 0): void {
  const { size, font } = look.style
  const isMing = mingFont.test(font ?? '')

  function gapWidth(spaces: string): number | undefined {
    const line = flow.line()
    if (spaces === '\t') {
      const at = line.start + line.width
      return tabInterval > 0 ? (Math.floor((at + nearStop) / tabInterval) + 1) * tabInterval - at : undefined
    }
    if (!isMing || ctx.measureText(' ').width >= size * narrowSpace) return undefined
    const followsText = line.runs.some(run => run.text.trim())
    return spaces.length * size * (followsText ? mingSpace.afterText : mingSpace.atStart)
  }

  const parts = tabInterval > 0 || isMing ? row.split(gap) : [row]
  for (const [index, part] of parts.entries()) {
    const width = index % 2 ? gapWidth(part) : undefined
    if (width !== undefined && flow.addGap(part, width, look)) continue
    if (part) flow.addText(part, look)
  }
}
