// Reads the markup of chart parts. Elements count by their local names: every program has prefixes of its own.
import { pptxChartPoints } from './record.ts'

type Parent = Element | undefined

export const childrenOf = (parent: Parent, name: string): Element[] =>
  parent ? [...parent.children].filter(({ localName }) => localName === name) : []

/** The first child of that name, and so on along the path. */
export function childOf(parent: Parent, ...path: string[]): Parent {
  let element = parent
  for (const name of path) element = childrenOf(element, name)[0]
  return element
}

export const allBelow = (parent: Parent, name: string): Element[] =>
  parent ? [...parent.getElementsByTagNameNS('*', name)] : []

/** The first element of that name at any depth. */
export const firstBelow = (parent: Parent, name: string): Parent => parent?.getElementsByTagNameNS('*', name)[0]

/** What is written in the text elements at any depth. */
export const textBelow = (parent: Parent): string =>
  allBelow(parent, 't')
    .map(text => text.textContent)
    .join('')

/** A decimal number; an empty text is none. */
export function parseNumber(text: string | null | undefined): number | undefined {
  const isDecimal = /^\s*[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?\s*$/i.test(text ?? '')
  const number = Number(text)
  return isDecimal && Number.isFinite(number) ? number : undefined
}

/** Most settings are an empty child whose attribute says it all. */
export const settingOf = (parent: Parent, name: string): string | undefined =>
  childOf(parent, name)?.getAttribute('val') ?? undefined

export const numberOf = (parent: Parent, name: string): number | undefined => parseNumber(settingOf(parent, name))

/** Whether a switch is on; nothing when it isn't there. One without a value is on. */
export function flagOf(parent: Parent, name: string): boolean | undefined {
  if (!childOf(parent, name)) return undefined
  const value = settingOf(parent, name)
  return value !== '0' && value !== 'false'
}

/** Web tools write names in levels, also where there is only one. */
function onlyLevel(cache: Parent): Parent {
  const levels = childrenOf(cache, 'lvl').filter(level => level.textContent.trim())
  return levels.length === 1 ? levels[0] : undefined
}

const findCache = (source: Element): Parent =>
  source.localName === 'strLit' || source.localName === 'numLit'
    ? source
    : (childOf(source, 'strCache') ?? childOf(source, 'numCache') ?? onlyLevel(childOf(source, 'multiLvlStrCache')))

/** The texts that a chart keeps of its cells, with gaps where a cell was empty. */
export function cacheValues(node: Parent): (string | undefined)[] {
  const texts: (string | undefined)[] = []
  const cache = [...(node?.children ?? [])].map(findCache).find(Boolean)
  for (const point of childrenOf(cache, 'pt')) {
    const index = parseNumber(point.getAttribute('idx')) ?? -1
    if (!Number.isInteger(index) || index < 0 || index >= pptxChartPoints) continue
    texts[index] = childOf(point, 'v')?.textContent ?? ''
  }
  return texts
}

/** Leaves out fields without a value, as stored records do. */
export const withoutGaps = <T extends object>(record: T): T =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as T

/** The colour of a fill under the file's theme; without a fill it is the given one. */
export type ReadColor = <T extends string | null | undefined>(fill: Element | undefined, fallback: T) => string | T
