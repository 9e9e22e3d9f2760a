// The outline of shapes, pictures and table cells.
import type { ObjectFields } from '../../slides/types.ts'
import { pptxColorAlpha, resolvePptxColor } from './colors.ts'
import { themeStyleEntry } from './fills.ts'
import type { SlideReading } from './reading.ts'
import { anyChildOf, childOf, numberAttribute, parseNumber, textAttribute } from './xml.ts'

export type LineFields = Required<Pick<ObjectFields, 'stroke' | 'strokeWidth' | 'strokeOpacity'>> &
  Pick<ObjectFields, 'borderPattern'>

const lineFills = ['noFill', 'solidFill', 'gradFill', 'pattFill']
/** One point. */
const defaultWidthEmu = 12_700
/** In page units. A file gives such a line no width, and programs draw it as thin as their screen can. */
const hairline = 1

/** LibreOffice gives dashes by their lengths, which ours don't keep. */
const readDashes = (line: Element | undefined) =>
  textAttribute(childOf(line, 'prstDash'), 'val') ?? (childOf(line, 'custDash', 'ds') && 'dash')

/** `line` is the object's own, `reference` the one of its style. */
export function readPptxLine(
  reading: SlideReading,
  line: Element | undefined,
  reference: Element | undefined,
): LineFields {
  const themeLine = themeStyleEntry(reading, reference, 'lnStyleLst')
  const styleColor = numberAttribute(reference, 'idx') > 0 ? resolvePptxColor(reading, reference, undefined) : undefined
  const fill = anyChildOf(line, lineFills) ?? anyChildOf(themeLine, lineFills)
  const dashes = [line, themeLine].map(readDashes).find(Boolean)
  const width = parseNumber(line?.getAttribute('w')) ?? numberAttribute(themeLine, 'w', defaultWidthEmu)
  const isDotted = /dot/i.test(dashes ?? '') && !/dash/i.test(dashes ?? '')
  return {
    stroke:
      fill?.localName === 'noFill'
        ? 'none'
        : resolvePptxColor(reading, fill, styleColor ?? 'none', { placeholder: styleColor }),
    strokeWidth: width === 0 ? hairline : width * reading.deck.scale,
    strokeOpacity: pptxColorAlpha(fill ?? reference),
    ...(dashes && dashes !== 'solid' && { borderPattern: isDotted ? 'dotted' : 'dashed' }),
  }
}
