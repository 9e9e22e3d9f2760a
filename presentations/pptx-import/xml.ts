// Looks things up in the markup of a PPTX. Elements count by their local names, whatever their prefix; only where
// two vocabularies share a name does the namespace decide.
import { parseNumber } from '../../slides/slide-pptx-chart/chart-xml.ts'

export {
  allBelow,
  childOf,
  childrenOf,
  firstBelow,
  parseNumber,
  textBelow,
  withoutGaps,
} from '../../slides/slide-pptx-chart/chart-xml.ts'

export const namespaces = {
  presentation: 'http://schemas.openxmlformats.org/presentationml/2006/main',
  ole: 'http://schemas.openxmlformats.org/presentationml/2006/ole',
  drawing: 'http://schemas.openxmlformats.org/drawingml/2006/main',
  relationships: 'http://schemas.openxmlformats.org/officeDocument/2006/relationships',
  linkColor: 'http://schemas.microsoft.com/office/drawing/2018/hyperlinkcolor',
  svg: 'http://www.w3.org/2000/svg',
} as const

type Parent = Element | undefined

export const allOf = (parent: Parent, namespace: keyof typeof namespaces, name: string): Element[] =>
  parent ? [...parent.getElementsByTagNameNS(namespaces[namespace], name)] : []

/** The first child whose name is one of these. */
export const anyChildOf = (parent: Parent, names: readonly string[]): Parent =>
  parent && [...parent.children].find(({ localName }) => names.includes(localName))

export const textAttribute = (element: Parent, name: string): string | undefined =>
  element?.getAttribute(name) ?? undefined

/** An attribute that is missing or no number counts as the fallback. */
export const numberAttribute = (element: Parent, name: string, fallback = 0): number =>
  parseNumber(element?.getAttribute(name)) ?? fallback

export function flagAttribute(element: Parent, name: string): boolean {
  const value = element?.getAttribute(name)
  return value === '1' || value === 'true'
}

/** A switch that is on until the file turns it off. */
export function isSwitchedOff(element: Parent, name: string): boolean {
  const value = element?.getAttribute(name)
  return value === '0' || value === 'false'
}

/** Thousandths of a percent as a fraction. */
export const fractionAttribute = (element: Parent, name: string, fallback = 0): number =>
  numberAttribute(element, name, fallback * 100_000) / 100_000

export const clamp = (value: number, low: number, high: number): number => Math.min(Math.max(value, low), high)
