// Finds the shapes of layout and master that a placeholder takes its look from.
import { allBelow, anyChildOf, firstBelow, numberAttribute, textAttribute } from './xml.ts'

/** The index of placeholders that no layout knows. */
const unknownIndex = 4_294_967_295

/** Shapes, pictures and frames keep it under names of their own. */
const descriptions = ['nvSpPr', 'nvPicPr', 'nvGraphicFramePr']

/** The `ph` of a shape, which only placeholders have. */
export const placeholderOf = (shape: Element | undefined): Element | undefined =>
  firstBelow(anyChildOf(shape, descriptions), 'ph')

export const placeholderType = (shape: Element | undefined): string | undefined => {
  const placeholder = placeholderOf(shape)
  return placeholder && (textAttribute(placeholder, 'type') ?? 'obj')
}

export const isUnknownPlaceholder = (shape: Element): boolean => placeholderIndex(placeholderOf(shape)) === unknownIndex

const placeholderIndex = (placeholder: Element | undefined) => numberAttribute(placeholder, 'idx')

/** Titles of title pages have a type of their own. */
const commonType = (type: string | undefined) => (type === 'ctrTitle' ? 'title' : type)

const masterTypes = new Map([
  ['ctrTitle', 'title'],
  ...['obj', 'chart', 'tbl', 'clipArt', 'dgm', 'media', 'sldImg', 'pic'].map(type => [type, 'body'] as const),
])

export function layoutPlaceholder(shape: Element, layout: Element | undefined): Element | undefined {
  const placeholder = placeholderOf(shape)
  if (!placeholder) return undefined
  const index = placeholderIndex(placeholder)
  const candidates = allBelow(layout, 'sp').filter(candidate => {
    const other = placeholderOf(candidate)
    return other && placeholderIndex(other) === index
  })
  const type = commonType(placeholderType(shape))
  return (
    candidates.find(candidate => commonType(placeholderType(candidate)) === type) ??
    (type === 'obj' ? candidates.find(candidate => placeholderType(candidate) === 'body') : undefined) ??
    (placeholder.hasAttribute('idx') && index !== unknownIndex ? candidates[0] : undefined)
  )
}

export function masterPlaceholder(shape: Element, master: Element | undefined): Element | undefined {
  const type = placeholderType(shape)
  if (!type) return undefined
  const shapes = allBelow(master, 'sp')
  const ofType = (wanted: string) => shapes.find(candidate => placeholderType(candidate) === wanted)
  return ofType(masterTypes.get(type) ?? type) ?? ofType(type)
}
