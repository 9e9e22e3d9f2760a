// The text of shapes and table cells: its paragraphs, and how it lies in its box.
import type { Insets, Paragraph, TextFields, TextRun, TextStyle } from '../../slides/types.ts'
import { createNumbering, readBullet } from './bullets.ts'
import { resolvePptxColor } from './colors.ts'
import { pptxFontValue } from './fonts.ts'
import { findTabInterval, readLineHeight, readParagraphLook, readSpacing } from './paragraph-look.ts'
import type { Relationships } from './parts.ts'
import { type ImportedObject, type SlideReading, warn } from './reading.ts'
import { emuPerHundredthPoint, readRunProperties } from './run-style.ts'
import { readRuns, runText } from './runs.ts'
import { warnings } from './warnings.ts'
import {
  allBelow,
  anyChildOf,
  childOf,
  childrenOf,
  clamp,
  firstBelow,
  fractionAttribute,
  numberAttribute,
  parseNumber,
  textAttribute,
  withoutGaps,
} from './xml.ts'

/**
 * What a caller knows about the place of the text. Shapes pass their placeholders, table cells
 * pass `cell` together with the ink and weight of the table's style.
 */
export interface TextBodyOptions {
  relationships: Relationships
  /** The master's `titleStyle`, `bodyStyle` or `otherStyle`. */
  listStyle?: Element
  layoutPlaceholder?: Element
  masterPlaceholder?: Element
  /** For table cells, with their `tcPr`. */
  cell?: { properties?: Element }
  /** Colour and weight of what has none of its own. */
  ink?: string
  weight?: '400' | '700'
  /** No placeholder. */
  isFree?: boolean
  /** A placeholder that its layout doesn't know. */
  isDetached?: boolean
}

/**
 * Text, paragraphs, style and insets are there even for an empty body, so callers need not test
 * for them.
 */
export type TextBody = TextFields &
  Pick<ImportedObject, 'isWordArt'> &
  Required<Pick<TextFields, 'text' | 'paragraphs' | 'style' | 'insets'>>

const defaultColor = '#20253b'
/** 24 points. */
const defaultSize = 2400
/**
 * In EMU, of which an inch has 914,400: a tenth of an inch at the sides, a twentieth above and
 * below.
 */
const defaultInsetsEmu: Insets = { left: 91_440, right: 91_440, top: 45_720, bottom: 45_720 }
const columnLimit = 16
/**
 * `noAutofit` belongs here although it changes nothing by itself: found in the body, it ends the
 * search before a placeholder's shrinking is reached.
 */
const fits = ['noAutofit', 'normAutofit', 'spAutoFit']
const drawnDirections = ['horz', 'eaVert', 'vert', 'vert270']

/**
 * The lowest layer, with a value for font, size, colour and the other common fields, so that the
 * styles laid over it may leave any of them open.
 */
function readBaseStyle(reading: SlideReading): TextStyle {
  const { defaultTextStyle, scale } = reading.deck
  const color = firstBelow(childOf(defaultTextStyle, 'defPPr'), 'solidFill')
  return {
    font: pptxFontValue(reading, '+mn-lt'),
    size: defaultSize * emuPerHundredthPoint * scale,
    weight: '400',
    color: resolvePptxColor(reading, color, defaultColor),
    underline: false,
    italic: false,
    caps: 'none',
    baseline: 0,
    letterSpacing: 0,
    align: 'left',
    lineHeight: 1.2,
  }
}

/** A run either has one of these or doesn't name it, and then takes it from the styles around it. */
const marks = [
  'highlight',
  'strike',
  'textGradient',
  'textOutline',
  'slideLink',
  'webLink',
  'lineHeightPx',
  'direction',
] as const

/** The style around several runs, without the marks that only some of them have. */
function styleAround(runs: readonly TextRun[], style: TextStyle): TextStyle {
  const shared = { ...style }
  // A mark goes as soon as one run with a style has another value or none. If only the first of
  // two runs is struck through, `strike` is dropped here and stays on that run alone. Runs without
  // a style don't count.
  for (const mark of marks) if (runs.some(run => run.style && run.style[mark] !== style[mark])) delete shared[mark]
  return shared
}

/** How the text lies in its box; what the body leaves open its placeholders say. */
interface BodyLook {
  attribute(name: string): string | undefined
  fit?: Element
  fontScale: number
  lineReduction: number
}

/**
 * Body, layout and master are asked in this order, and the first one that names an attribute or a
 * fit decides. Missing placeholders simply give no answer.
 */
function readBodyLook(body: Element, { layoutPlaceholder, masterPlaceholder }: TextBodyOptions): BodyLook {
  const chain = [body, childOf(layoutPlaceholder, 'txBody'), childOf(masterPlaceholder, 'txBody')].map(text =>
    childOf(text, 'bodyPr'),
  )
  const fit = chain.map(properties => anyChildOf(properties, fits)).find(Boolean)
  const isShrunk = fit?.localName === 'normAutofit'
  return {
    attribute: name => chain.map(properties => textAttribute(properties, name)).find(value => value !== undefined),
    fit,
    fontScale: isShrunk ? clamp(fractionAttribute(fit, 'fontScale', 1), 0.01, 1) : 1,
    lineReduction: isShrunk ? clamp(fractionAttribute(fit, 'lnSpcReduction'), 0, 0.5) : 0,
  }
}

function readParagraphs(
  reading: SlideReading,
  body: Element,
  base: TextStyle,
  { fontScale, lineReduction }: BodyLook,
  options: TextBodyOptions,
): Paragraph[] {
  const { scale } = reading.deck
  // One counter serves the whole body and remembers the list from paragraph to paragraph, so they
  // must be read in order.
  const countNumber = createNumbering()
  return childrenOf(body, 'p').map(element => {
    const text = [...element.children].map(run => runText(reading, run)).join('')
    const isBlank = text.trim() === ''
    const look = readParagraphLook(reading, body, element, text, base, options)
    const size = look.style.size ?? 0
    const style = { ...look.style, ...readLineHeight(reading, look.lineSpacing, lineReduction) }
    const words = readRuns(reading, element, style, { relationships: options.relationships, fontScale })

    const level = numberAttribute(childOf(element, 'pPr'), 'lvl')
    // Blank paragraphs are kept from the counter, so they neither use up a number nor end a list.
    // Paragraphs without a number do reach it, and the list starts again after them.
    const number = isBlank ? undefined : countNumber(level, look.bullet.kind)
    const firstWords = [...element.children].find(run => runText(reading, run).trim() !== '')
    // Looks at the first visible run's own properties alone, so a bullet doesn't take the theme's
    // colour of a link.
    const ownColor = anyChildOf(childOf(firstWords, 'rPr'), ['solidFill', 'srgbClr'])
    const textColor = resolvePptxColor(reading, ownColor, undefined)
    // The size of a run already includes the shrinking; the paragraph's size doesn't, and is
    // multiplied here.
    const textSize = words.find(run => run.text.trim() !== '')?.style?.size ?? size * fontScale
    const bulletPlace = { number, style, textColor, textSize, fontScale }
    const bullet = isBlank ? undefined : readBullet(reading, look.bullet, bulletPlace)
    // The bullet becomes a run of its own before the words. `firstStyle` counts on this place when
    // it looks for the first real words.
    const runs = bullet ? [{ text: `${bullet.text} `, style: withoutGaps(bullet.style) }, ...words] : words

    // In a narrow cell, a margin that only keeps room for a bullet would break words apart.
    const isHanging = !!options.cell && !bullet && look.indent < 0 && style.align === 'center'
    // Keeps the place where the first line began: a margin of 342,900 with an indent of -342,900
    // becomes 0 and 0. If the indent is larger than the margin, the result stops at 0.
    const { marginLeft, indent } = isHanging
      ? { marginLeft: Math.max(0, look.marginLeft + look.indent), indent: 0 }
      : look

    const tabInterval = findTabInterval(look, words)
    const end = childOf(element, 'endParaRPr')
    const lastRun = words.at(-1)
    const isEmpty = lastRun !== undefined && words.every(run => run.text === '')
    // The style of the paragraph's end mark, still in full size. An empty paragraph without an
    // `endParaRPr` takes the style of its last run below instead, which is not scaled a second
    // time.
    const endStyle = readRunProperties(reading, end, style, '')
    return withoutGaps<Paragraph>({
      runs,
      style:
        !end && isEmpty && lastRun.style
          ? lastRun.style
          : styleAround(runs, withoutGaps({ ...endStyle, size: (endStyle.size ?? 0) * fontScale })),
      spaceBefore: readSpacing(reading, look.spaceBefore, size * fontScale),
      spaceAfter: readSpacing(reading, look.spaceAfter, size * fontScale),
      marginLeft: marginLeft * scale,
      marginRight: look.marginRight * scale,
      indent: indent * scale,
      bullet: bullet?.text,
      pptxTabInterval: tabInterval > 0 ? tabInterval * scale : undefined,
    })
  })
}

function readInsets({ deck }: SlideReading, { attribute }: BodyLook, cell: TextBodyOptions['cell']): Insets {
  // The cell's margin goes before the body's inset, and the fallback comes last. `??` lets an
  // inset of 0 stand.
  const inset = (cellName: string, bodyName: string, fallback: number) =>
    (parseNumber(cell?.properties?.getAttribute(cellName)) ?? parseNumber(attribute(bodyName)) ?? fallback) * deck.scale
  return {
    left: inset('marL', 'lIns', defaultInsetsEmu.left),
    right: inset('marR', 'rIns', defaultInsetsEmu.right),
    top: inset('marT', 'tIns', defaultInsetsEmu.top),
    bottom: inset('marB', 'bIns', defaultInsetsEmu.bottom),
  }
}

function readColumns({ deck }: SlideReading, { attribute }: BodyLook): TextFields['pptxTextColumns'] {
  // `||` turns a count of 0 into 1 as well as a missing one.
  const count = clamp(parseNumber(attribute('numCol')) || 1, 1, columnLimit)
  // Text in another direction than `horz` gets no columns, whatever count it names.
  if (!Number.isInteger(count) || count < 2 || (attribute('vert') ?? 'horz') !== 'horz') return undefined
  const gap = Math.max(0, (parseNumber(attribute('spcCol')) ?? 0) * deck.scale)
  return { count, gap, rtl: ['1', 'true'].includes(attribute('rtlCol') ?? '') }
}

/** Whether any text in the body, or a list style of its own, says how large it is. */
const hasOwnSize = (body: Element): boolean =>
  ['rPr', 'defRPr', 'endParaRPr'].some(name =>
    allBelow(body, name).some(properties => properties.hasAttribute('sz') || childOf(properties, 'sz')),
  )

/**
 * Other anchors, and none at all, become `top` where this is read.
 */
const anchors = new Map<string | undefined, TextFields['verticalAlign']>([
  ['ctr', 'middle'],
  ['b', 'bottom'],
])

/** What only counts where there are words. */
function readTextMarks(
  reading: SlideReading,
  body: Element,
  look: BodyLook,
  cell: TextBodyOptions['cell'],
): TextFields & Pick<ImportedObject, 'isWordArt'> {
  // For a cell the direction in `tcPr` goes before that of the body.
  const direction = textAttribute(cell?.properties, 'vert') ?? look.attribute('vert') ?? 'horz'
  if (!drawnDirections.includes(direction)) warn(reading, warnings.textDirection)
  // Words along an arch or a wave are drawn in a straight line.
  const warp = childOf(body, 'bodyPr', 'prstTxWarp')
  // The warp `textNoShape` leaves the words as they are, so it doesn't count as an effect.
  const isWordArt = warp !== undefined && textAttribute(warp, 'prst') !== 'textNoShape'
  if (isWordArt) {
    warn(reading, warnings.effects)
    // Template slides get the warning but not the mark.
    if (!reading.isInTemplate) reading.hasWordArt = true
  }
  // `pptxFitDefaultSize` is for shapes where neither a fit nor a size in the text's own markup is
  // given.
  return {
    ...(isWordArt && !cell && { isWordArt }),
    ...(look.fit?.localName === 'normAutofit' && { pptxAutoFit: true }),
    ...(!cell && !look.fit && !hasOwnSize(body) && { pptxFitDefaultSize: true }),
    ...(direction === 'eaVert' && { pptxVertical: true }),
    ...(direction === 'vert' && { pptxTextRotation: 90 }),
    ...(direction === 'vert270' && { pptxTextRotation: -90 }),
  }
}

/** The style of the first words, after a bullet. */
function firstStyle([first]: readonly Paragraph[], base: TextStyle): TextStyle {
  // With a bullet, run 0 is the bullet itself, so the words begin at 1. Without a run there, the
  // paragraph's style is used, and without a paragraph the base.
  return first?.runs[first.bullet === undefined ? 0 : 1]?.style ?? first?.style ?? base
}

/**
 * Joins the steps: base style, then the look of the body, then the paragraphs, which need both.
 * The fields for the whole box are worked out from those results.
 */
export function readTextBody(reading: SlideReading, body: Element | undefined, options: TextBodyOptions): TextBody {
  const { cell } = options
  const base = readBaseStyle(reading)
  // An empty body stands in for a missing one, so placeholders and defaults still give insets,
  // anchor and wrapping.
  const source = body ?? reading.slide.root.ownerDocument.createElement('txBody')
  const look = readBodyLook(source, options)
  const paragraphs = readParagraphs(reading, source, base, look, options)
  // The space above the first paragraph and below the last is dropped unless the body asks to keep
  // it. A single paragraph loses both.
  if (!['1', 'true'].includes(look.attribute('spcFirstLastPara') ?? '')) {
    if (paragraphs[0]) paragraphs[0].spaceBefore = 0
    if (paragraphs.length > 0) paragraphs.at(-1)!.spaceAfter = 0
  }
  // Built from the runs, bullets included, so the stored text and the paragraphs agree letter by
  // letter.
  const text = paragraphs.map(({ runs }) => runs.map(run => run.text).join('')).join('\n')
  const pptxTextColumns = cell ? undefined : readColumns(reading, look)
  const isClipped = ['vertOverflow', 'horzOverflow'].some(name => look.attribute(name) === 'clip')
  return {
    text,
    paragraphs,
    style: styleAround(
      paragraphs.flatMap(({ runs, style }) => (runs.length > 0 ? runs : { text: '', style })),
      firstStyle(paragraphs, base),
    ),
    pptxText: true,
    ...(pptxTextColumns && { pptxTextColumns }),
    ...(isClipped && { pptxClipText: true }),
    ...(text && readTextMarks(reading, source, look, cell)),
    wrap: look.attribute('wrap') !== 'none',
    verticalAlign: anchors.get(textAttribute(cell?.properties, 'anchor') ?? look.attribute('anchor')) ?? 'top',
    insets: readInsets(reading, look, cell),
  }
}
