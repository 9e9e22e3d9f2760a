// What a table's style gives its cells: fill, colour and weight of the text, and lines.
import { colorToRgb, pptxColorAlpha, resolvePptxColor, schemeColorValue, toColor } from './colors.ts'
import { tableStyleKey } from './deck.ts'
import { themeStyleEntry } from './fills.ts'
import { type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import { anyChildOf, childOf, flagAttribute, textAttribute } from './xml.ts'

/** PowerPoint leaves the definitions of its own styles out of the file. These fill their first row and column. */
const solidHeaderTableStyles: ReadonlyMap<string, string> = new Map([
  ['073A0DAA-6AF3-43AB-8588-CEC1D06C72B9', 'dk1'],
  ['5C22544A-7EE6-4342-B048-85BDC9FD1C3A', 'accent1'],
  ['21E4AEA4-8DFA-4A89-87EB-49C32662AFE0', 'accent2'],
])

/** These have one light colour all over, and lines. */
const tintedTableStyles: ReadonlyMap<string, string> = new Map([
  ['D7AC3CCA-C797-4891-BE02-D94E43425B78', 'dk1'],
  ['69CF1AB2-1976-4502-BF36-3FF5EA218861', 'accent1'],
  ['0505E3EF-67EA-436B-97B2-0124C06EBD24', 'accent3'],
  ['C4B1156A-380E-4F78-BDF5-A606A8083BF9', 'accent4'],
  ['22838BEF-8BB2-4498-84A7-C5851F593DF1', 'accent5'],
  ['16D9F66E-5EB9-4882-86FB-DCBF35E3C3E4', 'accent6'],
])

/**
 * For these ids a missing definition is no reason to warn: the table simply gets no colours from a
 * style.
 */
const plainTableStyleIds = ['', '00000000-0000-0000-0000-000000000000', '2D5ABB26-0587-4C30-8999-92F81FD0307C']
const white = '#ffffff'
/**
 * Shares of the style's colour that are mixed into white: the strong tint keeps a fifth of it, the
 * weak one a tenth.
 */
const strongTint = 0.2
const weakTint = 0.1

export type CellSide = 'left' | 'right' | 'top' | 'bottom'

/** The rows and columns that a cell covers; the ends are past its last ones. */
export interface CellSpan {
  row: number
  column: number
  rowEnd: number
  columnEnd: number
}

/**
 * What one cell gets once its own properties, the style's regions and the built-in colours have
 * been weighed. `ink` and `weight` stay undefined when the style says nothing, and the text then
 * keeps its own defaults.
 */
export interface CellLook {
  fill: string
  fillOpacity: number
  ink?: string
  weight?: '400' | '700'
  /** The style's line: as the file gives it, or only a colour. */
  line(side: CellSide): { line?: Element; reference?: Element; color?: string }
}

/** A part of the table that a style speaks of. Inside of it other lines are drawn than around it. */
interface Region {
  /**
   * `isRow` and `isColumn` tell along which direction the region has borders of its own inside the
   * table; `findLine` relies on them. A corner cell is both, the whole table neither.
   */
  element: Element
  isRow: boolean
  isColumn: boolean
}

export interface TableLook {
  cellLook(span: CellSpan, properties: Element | undefined): CellLook
}

/** A table of `rows` by `columns`. */
export function readTableLook(reading: SlideReading, table: Element, rows: number, columns: number): TableLook {
  const properties = childOf(table, 'tblPr')
  const styleId = tableStyleKey(childOf(properties, 'tableStyleId')?.textContent ?? '')
  const style = childOf(properties, 'tableStyle') ?? reading.deck.tableStyles.get(styleId)
  const isSolid = !style && solidHeaderTableStyles.has(styleId)
  const isTinted = !style && tintedTableStyles.has(styleId)
  // An unknown id still gives a table, but without the style's colours, so the slide gets a
  // warning and its original is preferred.
  if (!style && !isSolid && !isTinted && !plainTableStyleIds.includes(styleId)) {
    warn(reading, warnings.tableStyle)
    reading.preferOriginalForEffects = true
  }
  const scheme = solidHeaderTableStyles.get(styleId) ?? tintedTableStyles.get(styleId) ?? ''
  // Black stands in when the theme lacks the scheme colour. Undefined means that there is no
  // built-in look, and `readFill` and `findLine` test for that.
  const mapColor = isSolid || isTinted ? `#${schemeColorValue(reading, scheme) ?? '000000'}` : undefined
  const asksFor = (name: string) => flagAttribute(properties, name)

  // A role needs both the place and the table's request for it. The last row and column are found
  // by the end of the span, so a merged cell that reaches the edge has the role too.
  function rolesOf({ row, column, rowEnd, columnEnd }: CellSpan) {
    const roles = {
      firstRow: row === 0 && asksFor('firstRow'),
      lastRow: rowEnd === rows && asksFor('lastRow'),
      firstCol: column === 0 && asksFor('firstCol'),
      lastCol: columnEnd === columns && asksFor('lastCol'),
    }
    // Bands are counted after the header: with `firstRow` asked for, row 1 gives (1 - 1) % 2 = 0
    // and is band 1, row 2 is band 2. The header itself gives -1 and so band 2, which does no
    // harm, as `regionsOf` leaves bands out there.
    return {
      ...roles,
      isEdge: Object.values(roles).includes(true),
      rowBand: (row - (asksFor('firstRow') ? 1 : 0)) % 2 === 0 ? 1 : 2,
      columnBand: (column - (asksFor('firstCol') ? 1 : 0)) % 2 === 0 ? 1 : 2,
    }
  }
  type Roles = ReturnType<typeof rolesOf>

  /** The most special first. */
  function regionsOf({ firstRow, lastRow, firstCol, lastCol, rowBand, columnBand }: Roles): Region[] {
    const isCorner = (firstRow || lastRow) && (firstCol || lastCol)
    // The order is the precedence, because the readers below take the first region that answers.
    // The corner's name makes sense only if `isCorner` holds; in a table of one row that is both
    // first and last, the upper corner is taken.
    const candidates: [name: string, applies: boolean, isRow: boolean, isColumn: boolean][] = [
      [`${firstRow ? 'n' : 's'}${firstCol ? 'w' : 'e'}Cell`, isCorner, true, true],
      ['lastRow', lastRow, true, false],
      ['firstRow', firstRow, true, false],
      ['lastCol', lastCol, false, true],
      ['firstCol', firstCol, false, true],
      [`band${columnBand}V`, asksFor('bandCol') && !firstCol && !lastCol, false, true],
      [`band${rowBand}H`, asksFor('bandRow') && !firstRow && !lastRow, true, false],
      ['wholeTbl', true, false, false],
    ]
    // Regions that the style doesn't define drop out. Without a style the list is empty, and every
    // reader falls through to the built-in look.
    return candidates.flatMap(([name, applies, isRow, isColumn]) => {
      const element = applies ? childOf(style, name) : undefined
      return element ? [{ element, isRow, isColumn }] : []
    })
  }

  // Mixes each channel with white. For #4472c4 and a share of 0.2, red becomes 68 × 0.2 + 255 ×
  // 0.8 = 217.6, or da, and the whole colour #dae3f3. Header cells of the solid styles keep the
  // full colour.
  function tint(color: string, { isEdge, rowBand, columnBand }: Roles): string {
    if (isSolid && isEdge) return color
    // Column bands count for the tinted styles alone; row bands count for both kinds.
    const isBand = (asksFor('bandRow') && rowBand === 1) || (isTinted && asksFor('bandCol') && columnBand === 1)
    const share = isEdge || isBand ? strongTint : weakTint
    const [red, green, blue] = colorToRgb(color)
    const lighten = (channel: number) => channel * share + 255 * (1 - share)
    return toColor([lighten(red), lighten(green), lighten(blue)])
  }

  // The cell's own fill comes first, then the most special region that has one, then the built-in
  // tint. A reference is followed into the theme's fill list only when the cell has no fill of its
  // own.
  function readFill(own: Element | undefined, regions: readonly Region[], roles: Roles) {
    const fills = ['solidFill', 'noFill']
    const entry = regions
      .map(({ element }) => anyChildOf(childOf(element, 'tcStyle'), ['fill', 'fillRef']))
      .find(Boolean)
    const ownFill = anyChildOf(own, fills)
    const reference = !ownFill && entry?.localName === 'fillRef' ? entry : undefined
    const fill = ownFill ?? (reference ? themeStyleEntry(reading, reference, 'fillStyleLst') : anyChildOf(entry, fills))
    // The colour inside the reference. It serves as the placeholder colour for the theme's fill,
    // and also as the fallback if that fill gives no colour.
    const placeholder = resolvePptxColor(reading, reference, undefined)
    const fallback = placeholder ?? (mapColor ? tint(mapColor, roles) : 'none')
    return {
      fill: fill?.localName === 'noFill' ? 'none' : resolvePptxColor(reading, fill, fallback, { placeholder }),
      fillOpacity: pptxColorAlpha(fill ?? reference),
    }
  }

  // White is for the header cells of solid styles. Their other cells get undefined, so that the
  // text body picks its colour.
  function readInk(regions: readonly Region[], { isEdge }: Roles): string | undefined {
    const ink = regions
      .map(({ element }) => resolvePptxColor(reading, childOf(element, 'tcTxStyle'), undefined))
      .find(Boolean)
    if (ink) return ink
    if (isSolid && isEdge) return white
    return isTinted ? `#${schemeColorValue(reading, 'tx1') ?? '000000'}` : undefined
  }

  // A region whose `b` is `def` is passed over, and a less special one may decide. Of the values
  // that do decide, `on` means bold and anything else normal.
  function readWeight(regions: readonly Region[], { isEdge }: Roles): CellLook['weight'] {
    const bold = regions
      .map(({ element }) => textAttribute(childOf(element, 'tcTxStyle'), 'b'))
      .find(value => value !== undefined && value !== 'def')
    if (bold !== undefined) return bold === 'on' ? '700' : '400'
    return (isSolid || isTinted) && isEdge ? '700' : undefined
  }

  // Picks the border by whether the side lies around the region or inside it. For the lower side
  // of a header cell, `firstRow` is a row region and is asked for `bottom`, while `wholeTbl` is
  // asked for `insideH` unless the table ends there.
  function findLine(regions: readonly Region[], { row, column, rowEnd, columnEnd }: CellSpan, side: CellSide) {
    const isUpright = side === 'left' || side === 'right'
    const isOuter = { left: column === 0, right: columnEnd === columns, top: row === 0, bottom: rowEnd === rows }[side]
    for (const { element, isRow, isColumn } of regions) {
      // A header's lower line lies inside the table, but around the header.
      const isAround = isOuter || (isUpright ? isColumn : isRow)
      const border = childOf(element, 'tcStyle', 'tcBdr', isAround ? side : isUpright ? 'insideV' : 'insideH')
      // The first region with such a border ends the search, even if the border holds neither a
      // line nor a reference.
      if (border) return { line: childOf(border, 'ln'), reference: childOf(border, 'lnRef') }
    }
    return { color: isSolid ? white : mapColor }
  }

  return {
    cellLook(span, own) {
      const roles = rolesOf(span)
      const regions = regionsOf(roles)
      return {
        ...readFill(own, regions, roles),
        ink: readInk(regions, roles),
        weight: readWeight(regions, roles),
        // Lines are looked up on demand, since a side with a line of the cell's own doesn't ask
        // for the style's.
        line: side => findLine(regions, span, side),
      }
    },
  }
}
