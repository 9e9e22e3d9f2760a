// The shapes and icons that can be put on a page: their groups, the search by id, and the symbols that show them.
import { iconKeywords } from './slide-shapes/icon-keywords.ts'
import { iconRows } from './slide-shapes/icons.ts'
import { type LineMarks, lineGroup, shapeRows } from './slide-shapes/shapes.ts'

export interface CatalogItem extends LineMarks {
  id: string
  name: string
  /** In a box of 24 by 24 units; filled by the even-odd rule. */
  path: string
  /** Stroked only. */
  line: boolean
  icon?: true
  /** Further words to search an icon by. */
  keywords?: string
}

export interface CatalogGroup {
  label: string
  items: readonly CatalogItem[]
}

export const shapeGroups: readonly CatalogGroup[] = shapeRows.map(([label, rows]) => ({
  label,
  items: rows.map(([id, name, path, marks]) => ({ id, name, path, line: label === lineGroup, ...marks })),
}))

export const iconGroups: readonly CatalogGroup[] = iconRows.map(([label, rows]) => ({
  label,
  items: rows.map(([key, name, path]) => ({
    id: `icon-${key}`,
    name,
    path,
    line: true,
    icon: true,
    keywords: iconKeywords[key] ?? '',
  })),
}))

const items = new Map([...shapeGroups, ...iconGroups].flatMap(group => group.items.map(item => [item.id, item])))

/** Nothing for shapes of imported files that the catalog lacks. */
export function slideShape(id: string | undefined): CatalogItem | undefined {
  return id === undefined ? undefined : items.get(id)
}

const svgNamespace = 'http://www.w3.org/2000/svg'

function svgElement(name: string, attributes: Record<string, string>): SVGElement {
  const element = document.createElementNS(svgNamespace, name)
  for (const [attribute, value] of Object.entries(attributes)) element.setAttribute(attribute, value)
  return element
}

/** The item as an outline in the colour of the text around it; one unit of room keeps round ends whole. */
export function shapeSymbol({ path, dashed, head }: CatalogItem): SVGElement {
  const symbol = svgElement('svg', { viewBox: '-1 -1 26 26', 'aria-hidden': 'true', focusable: 'false' })
  const outline = svgElement('path', {
    d: path,
    fill: 'none',
    stroke: 'currentColor',
    'stroke-width': '1.45',
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
  })
  if (dashed) outline.setAttribute('stroke-dasharray', '3 2')
  symbol.append(outline)
  if (head) symbol.append(svgElement('path', { d: head, fill: 'currentColor' }))
  return symbol
}
