// Makes an object of each text of a PDF page.
import type { PDFPageProxy, Util } from 'pdfjs-dist'
import { cutText } from '../../common/ui-actions.ts'
import type { SlideObject } from '../../slides/types.ts'
import type { RenderedPage } from './cut-outs.ts'
import { readFont } from './fonts.ts'
import type { Layer } from './layers.ts'
import { withoutRadicals } from './radicals.ts'
import { defaultColor, isClip, isLooseHyphen, isPlain, letterFinder, type ShownText } from './shown-texts.ts'

type TextContent = Awaited<ReturnType<PDFPageProxy['getTextContent']>>
type TextItem = Extract<TextContent['items'][number], { str: string }>
type Matrix = [number, number, number, number, number, number]

const nameLength = 24
const lineHeight = 1.4
const defaultAscent = 0.85
/** Room around the letters, as a share of their size. */
const margin = 0.12
const minimumSize = 0.1
/** Of letters that lean by 6 degrees. */
const leastSlant = 0.1
const minimumWidth = 2

/** Where the text lies on the slide; nothing for one too small to be seen. */
function placeText(
  item: TextItem,
  ascentShare: number,
  { x, y, viewport }: RenderedPage,
  { transform }: typeof Util,
  hyphens = { width: 0, indent: 0 },
) {
  const [right, down, across, along, originX, originY] = transform(viewport.transform, item.transform) as Matrix
  const size = Math.hypot(across, along)
  if (!(size >= minimumSize && size < Number.POSITIVE_INFINITY)) return undefined
  const width = Math.max(minimumWidth, item.width * viewport.scale + (margin + hyphens.width) * size)
  const height = lineHeight * size
  const baseline = (ascentShare + margin) * size
  const angle = Math.atan2(down, right)
  // Boxes turn about their middle, texts about the start of their baseline.
  const [toMiddle, toBaseline] = [width / 2 - hyphens.indent * size, height / 2 - baseline]
  const middleX = x + originX + toMiddle * Math.cos(angle) - toBaseline * Math.sin(angle)
  const middleY = y + originY + toMiddle * Math.sin(angle) + toBaseline * Math.cos(angle)
  const rotation = (angle * 180) / Math.PI
  // Letters of a font without an italic are only slanted.
  const isSlanted = (right * across + down * along) / (Math.hypot(right, down) * size) > leastSlant
  return {
    size,
    baseline,
    isSlanted,
    box: { x: middleX - width / 2, y: middleY - height / 2, width, height, rotation },
  }
}

/** Whether the same words stand there, but for less than half their size. */
const liesOn = (one: SlideObject, other: SlideObject): boolean =>
  one.text === other.text && Math.hypot(one.x! - other.x!, one.y! - other.y!) < one.style!.size! / 2

/** Of a text in several colours, the one that most of its letters have. */
function commonColor(letters: readonly ShownText[]): string {
  const colors = [...Map.groupBy(letters, ({ color }) => color)]
  return colors.toSorted(([, some], [, others]) => others.length - some.length)[0]?.[0] ?? defaultColor
}

export interface PageTexts {
  objects: SlideObject[]
  /** Where the operations belong whose text became no object; the others leave the background. */
  layers: ReadonlyMap<number, Layer>
}

export function readTexts(
  { items, styles }: TextContent,
  shown: readonly ShownText[],
  rendered: RenderedPage,
  util: typeof Util,
): PageTexts {
  const layers = new Map<number, Layer>()
  for (const text of shown) {
    if (isClip(text)) layers.set(text.index, 'all')
    else if (text.isBackground || isLooseHyphen(text)) layers.set(text.index, 'background')
  }
  const unreadFonts = new Set(shown.map(({ unreadFont }) => unreadFont))
  const { commonObjs } = rendered.page
  const findLetters = letterFinder(shown)
  const copies = new Set<SlideObject>()
  const objects = items.flatMap((item): SlideObject[] => {
    if (!('str' in item) || !item.str.trim() || unreadFonts.has(item.fontName)) return []
    const { letters, hyphened, areElsewhere } = findLetters(item.str)
    const look = styles[item.fontName]
    // A column of letters would be laid out as a line.
    if (look?.vertical || !letters.every(isPlain)) {
      for (const { index } of letters) layers.set(index, layers.get(index) ?? 'background')
      return []
    }
    const place = placeText(item, look?.ascent || defaultAscent, rendered, util, hyphened)
    if (!place) return []
    for (const letter of letters) if (isLooseHyphen(letter)) layers.delete(letter.index)
    const text = withoutRadicals(hyphened?.text ?? item.str)
    const font = readFont(commonObjs.has(item.fontName) ? commonObjs.get(item.fontName).name : '')
    const object: SlideObject = {
      id: crypto.randomUUID(),
      name: cutText(text, nameLength),
      kind: 'text',
      shape: 'rect',
      text,
      ...place.box,
      wrap: false,
      pdfBaseline: place.baseline,
      insets: { left: 0, right: 0, top: 0, bottom: 0 },
      style: {
        font: `family:${font.family || 'Arial'}`,
        size: place.size,
        color: commonColor(letters),
        weight: font.isBold ? '700' : '400',
        lineHeight: 1.2,
        ...((font.isItalic || place.isSlanted) && { italic: true }),
      },
    }
    if (areElsewhere) copies.add(object)
    return [object]
  })
  // Some programs put invisible words beneath a soft shadow, so that it can be selected.
  const isShadow = (copy: SlideObject) =>
    copies.has(copy) && objects.some(object => !copies.has(object) && liesOn(copy, object))
  return { objects: objects.filter(object => !isShadow(object)), layers }
}
