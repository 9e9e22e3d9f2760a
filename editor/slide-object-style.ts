// The look of an object without its content, place and files: what a preset keeps and gives to other objects.
import { scaleFields } from '../slides/slide-geometry.ts'
import { defaultTextStyle } from '../slides/slide-text.ts'
import type { SlideObject, TextStyle } from '../slides/types.ts'

type Fields<T> = { [Key in keyof T]?: 'string' | 'number' | 'boolean' | 'object' }

const typography = {
  font: 'string',
  size: 'number',
  weight: 'string',
  color: 'string',
  textGradient: 'object',
  textOutline: 'object',
  align: 'string',
  lineHeight: 'number',
  italic: 'boolean',
  underline: 'boolean',
  baseline: 'number',
} as const satisfies Fields<TextStyle>

const appearance = {
  opacity: 'number',
  fill: 'string',
  fillOpacity: 'number',
  stroke: 'string',
  strokeWidth: 'number',
  dashed: 'boolean',
  cornerRadius: 'number',
  verticalAlign: 'string',
} as const satisfies Fields<SlideObject>

export interface ObjectStyle {
  kind: SlideObject['kind']
  style: Pick<TextStyle, keyof typeof typography>
  appearance: Pick<SlideObject, keyof typeof appearance>
}

type StyledObject = Pick<SlideObject, 'kind' | 'style' | 'paragraphs' | 'borderPattern' | keyof typeof appearance>

/** The fields that are set, each of its own type: a stored preset may hold anything. */
function pick<T extends object>(source: T, fields: Fields<T>): Partial<T> {
  const picked: Partial<T> = {}
  for (const [key, type] of Object.entries(fields) as [keyof T, string][]) {
    const value = source[key]
    if (value !== null && typeof value === type) picked[key] = value
  }
  return picked
}

/** How the border is drawn. Imported ones have their dashes in a field of their own. */
export function borderStyle({ borderPattern, dashed }: SlideObject): 'solid' | 'dashed' | 'dotted' {
  if (borderPattern === 'dotted') return 'dotted'
  return dashed || borderPattern === 'dashed' ? 'dashed' : 'solid'
}

/** The first letters tell how the text looks, but not the small raised number of a verse. */
export function readObjectStyle(object: StyledObject): ObjectStyle {
  const [paragraph] = object.paragraphs ?? []
  const runs = paragraph?.runs.filter(({ text }) => text)
  const run = runs?.find(({ style }) => !style?.baseline) ?? runs?.[0]
  const hasDashes = object.borderPattern === 'dashed' || object.borderPattern === 'dotted'
  return {
    kind: object.kind,
    style: pick({ ...object.style, ...paragraph?.style, ...run?.style }, typography),
    appearance: pick({ ...object, ...(hasDashes && { dashed: true }) }, appearance),
  }
}

/** What a stored preset says of the look, whatever else it holds. */
export const presetLook = ({ kind, style, appearance }: ObjectStyle): ObjectStyle =>
  readObjectStyle({ ...appearance, paragraphs: [], style, kind })

/** What a preset lacks returns to its default. False when the object is locked or of another kind. */
export function applyObjectStyle(object: SlideObject, preset: ObjectStyle): boolean {
  if (object.locked || object.kind !== preset.kind) return false
  const look = presetLook(preset)

  const style = { ...object.style }
  const parts = object.paragraphs?.flatMap(paragraph => [paragraph, ...paragraph.runs]) ?? []
  for (const own of [style, ...parts.map(part => part.style)]) {
    if (!own) continue
    for (const key of Object.keys(typography) as (keyof typeof typography)[]) delete own[key]
    // An imported exact height would win over the line height.
    delete own.lineHeightPx
  }
  const sizeBefore = object.style?.size
  object.style = { ...style, ...look.style }
  // Text from a PDF is stretched to its box.
  if (object.pdfBaseline !== undefined && sizeBefore) {
    scaleFields(object, ['pdfBaseline', 'width', 'height'], (look.style.size || defaultTextStyle.size) / sizeBefore)
  }

  for (const key of Object.keys(appearance) as (keyof typeof appearance)[]) delete object[key]
  delete object.borderPattern
  Object.assign(object, look.appearance)
  if (look.appearance.fill !== undefined) removeComplexFill(object)
  return true
}

/** Pictures, gradients and patterns are drawn in place of the plain colour. */
export function removeComplexFill(object: SlideObject): void {
  delete object.fillImage
  delete object.fillImageInsets
  delete object.fillGradient
  delete object.fillPattern
}
