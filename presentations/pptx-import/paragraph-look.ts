// How a paragraph looks before its own words say more: the styles of deck, master, layout and text, one over the other.
import type { TextRun, TextStyle } from '../../slides/types.ts'
import type { BulletLook } from './bullets.ts'
import type { SlideReading } from './reading.ts'
import { emuPerHundredthPoint, readRunProperties } from './run-style.ts'
import type { TextBodyOptions } from './text-body.ts'
import {
  anyChildOf,
  childOf,
  childrenOf,
  flagAttribute,
  fractionAttribute,
  numberAttribute,
  textAttribute,
} from './xml.ts'

const bulletKinds = ['buNone', 'buChar', 'buAutoNum', 'buBlip']
const alignments = new Map<string, TextStyle['align']>([
  ['ctr', 'center'],
  ['r', 'right'],
])

export interface ParagraphLook {
  style: TextStyle
  bullet: BulletLook
  lineSpacing?: Element
  spaceBefore?: Element
  spaceAfter?: Element
  /** In EMU, like those below. */
  marginLeft: number
  marginRight: number
  indent: number
  tabInterval: number
  /** The paragraph's own, where text begins behind a tab; 0 for those where it ends or has its middle. */
  tabStops: readonly number[]
}

interface Layer {
  element: Element
  /** Of the text itself, not inherited. */
  isOwn: boolean
}

/** The lowest first. */
function findLayers(
  reading: SlideReading,
  body: Element,
  properties: Element | undefined,
  options: TextBodyOptions,
): Layer[] {
  const level = `lvl${numberAttribute(properties, 'lvl') + 1}pPr`
  const levelsOf = (list: Element | undefined) => [childOf(list, 'defPPr'), childOf(list, level)]
  const listOf = (shape: Element | undefined) => childOf(shape, 'txBody', 'lstStyle')
  const { defaultTextStyle } = reading.deck
  const { listStyle, isFree, masterPlaceholder, layoutPlaceholder } = options
  const general = isFree ? [listStyle, defaultTextStyle] : [defaultTextStyle, listStyle]
  const inherited = [
    ...general.flatMap(levelsOf),
    childOf(listOf(masterPlaceholder), level),
    childOf(listOf(layoutPlaceholder), level),
  ]
  const own = [...levelsOf(childOf(body, 'lstStyle')), properties]
  return [
    ...inherited.map(element => ({ element, isOwn: false })),
    ...own.map(element => ({ element, isOwn: true })),
  ].filter((layer): layer is Layer => layer.element !== undefined)
}

/** Elements that end in `Tx`, "as the text", take back what a layer below has set. */
function layBullet(bullet: BulletLook, layer: Element): BulletLook {
  const choose = (names: string[], current: Element | undefined) => {
    const found = anyChildOf(layer, names)
    if (!found) return current
    return found.localName.endsWith('Tx') ? undefined : found
  }
  return {
    kind: anyChildOf(layer, bulletKinds) ?? bullet.kind,
    font: choose(['buFont', 'buFontTx'], bullet.font),
    size: choose(['buSzPct', 'buSzPts', 'buSzTx'], bullet.size),
    color: choose(['buClr', 'buClrTx'], bullet.color),
  }
}

/** Decks that were PPT files begin their lists with a stop at the very start, where no tab can lead. */
const readTabStops = (stops: Element): number[] =>
  childrenOf(stops, 'tab')
    .filter(stop => numberAttribute(stop, 'pos') > 0)
    .map(stop => ((textAttribute(stop, 'algn') ?? 'l') === 'l' ? numberAttribute(stop, 'pos') : 0))

/** An inch, where the file says nothing. */
const defaultTabInterval = 914_400

function layOver(
  reading: SlideReading,
  look: ParagraphLook,
  { element, isOwn }: Layer,
  text: string,
  isDetached: boolean,
): ParagraphLook {
  const style = { ...readRunProperties(reading, childOf(element, 'defRPr'), look.style, text) }
  const alignment = textAttribute(element, 'algn')
  if (alignment !== undefined && (isOwn || !isDetached)) style.align = alignments.get(alignment) ?? 'left'
  if (element.hasAttribute('rtl')) style.direction = flagAttribute(element, 'rtl') ? 'rtl' : 'ltr'
  const stops = childOf(element, 'tabLst')
  return {
    style,
    bullet: layBullet(look.bullet, element),
    lineSpacing: childOf(element, 'lnSpc') ?? look.lineSpacing,
    spaceBefore: childOf(element, 'spcBef') ?? look.spaceBefore,
    spaceAfter: childOf(element, 'spcAft') ?? look.spaceAfter,
    marginLeft: numberAttribute(element, 'marL', look.marginLeft),
    marginRight: numberAttribute(element, 'marR', look.marginRight),
    indent: numberAttribute(element, 'indent', look.indent),
    tabInterval: numberAttribute(element, 'defTabSz', look.tabInterval),
    tabStops: stops ? readTabStops(stops) : look.tabStops,
  }
}

/** `text` is the whole paragraph, which decides between Latin and East Asian fonts. */
export function readParagraphLook(
  reading: SlideReading,
  body: Element,
  paragraph: Element,
  text: string,
  base: TextStyle,
  options: TextBodyOptions,
): ParagraphLook {
  const properties = childOf(paragraph, 'pPr')
  const lengths = { marginLeft: 0, marginRight: 0, indent: 0, tabInterval: defaultTabInterval, tabStops: [] }
  let look: ParagraphLook = { style: base, bullet: {}, ...lengths }
  for (const layer of findLayers(reading, body, properties, options)) {
    look = layOver(reading, look, layer, text, !!options.isDetached)
  }
  const ownRun = childOf(properties, 'defRPr')
  const { ink, weight } = options
  if (ink && !anyChildOf(ownRun, ['solidFill', 'srgbClr'])) look.style.color = ink
  if (weight && !ownRun?.hasAttribute('b')) look.style.weight = weight
  return look
}

/** A pixel or two, in EMU. */
const stopTolerance = 20_000

/**
 * How far apart tabs go, in EMU. The paragraph's own stops count where the text needs no others and they lie evenly,
 * as the one does between the parts of a service and who leads them.
 */
export function findTabInterval({ tabInterval, tabStops }: ParagraphLook, runs: readonly TextRun[]): number {
  const lines = runs
    .map(run => run.text)
    .join('')
    .split('\n')
  const tabs = Math.max(...lines.map(line => line.split('\t').length - 1))
  if (tabs === 0) return 0
  const [first = 0] = tabStops
  const stops = tabStops.slice(0, tabs)
  const areEven = stops.every((stop, index) => Math.abs(stop - first * (index + 1)) < stopTolerance)
  return first > 0 && stops.length === tabs && areEven ? first : tabInterval
}

/** The lengths of a paragraph in page units, from what may be given in percent or in points. */
export function readSpacing({ deck }: SlideReading, spacing: Element | undefined, size: number): number {
  const points = childOf(spacing, 'spcPts')
  if (points) return numberAttribute(points, 'val') * emuPerHundredthPoint * deck.scale
  return fractionAttribute(childOf(spacing, 'spcPct'), 'val') * size
}

const defaultLineHeight = 1.2

/** `reduction` is the share that fitting takes away. */
export function readLineHeight(
  { deck }: SlideReading,
  spacing: Element | undefined,
  reduction: number,
): Pick<TextStyle, 'lineHeight' | 'lineHeightPx'> {
  const rest = 1 - reduction
  const points = childOf(spacing, 'spcPts')
  return {
    lineHeight: defaultLineHeight * fractionAttribute(childOf(spacing, 'spcPct'), 'val', 1) * rest,
    ...(points && { lineHeightPx: numberAttribute(points, 'val') * emuPerHundredthPoint * deck.scale * rest }),
  }
}
