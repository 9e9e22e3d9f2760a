// What a page is to begin with: its size, its first fields, its limits, and how a stored one is read.
import { isRecord } from '../../common/unchecked.ts'
import type { AspectRatio, Slide, SlideObject } from '../types.ts'

/** Pages of a document. */
export const pageLimit = 500
/** Lines of a page's own text, checked when the editor saves. */
export const bodyLineLimit = 16
export const imageTypes: readonly string[] = ['image/png', 'image/jpeg', 'image/webp']

const pageWidth = 1600
const pageHeights: Readonly<Record<AspectRatio, number>> = { '16:9': 900, '4:3': 1200 }
/** Halfway between the two page ratios. */
const ratioBoundary = 14 / 9

export interface PageSize {
  width: number
  height: number
}

export function slidePageSize({ aspectRatio }: { aspectRatio?: AspectRatio } = {}): PageSize {
  return { width: pageWidth, height: pageHeights[aspectRatio === '4:3' ? '4:3' : '16:9'] }
}

/** The page ratio that comes nearest to a page of an imported file. */
export function importedSlideAspectRatio(width: number, height: number): AspectRatio {
  return width / height < ratioBoundary ? '4:3' : '16:9'
}

export function newSlide(title = '', theme = 'night', layout = 'center', body = ''): Slide {
  return { title, body, theme, layout, image: null }
}

const readText = (value: unknown, fallback = '') => (typeof value === 'string' ? value : fallback)

const readObjects = (value: unknown) =>
  Array.isArray(value) ? value.filter(isRecord).map(object => object as unknown as SlideObject) : undefined

/** A page as the library answers it, or nothing when there is none. */
export function readSlide(value: unknown): Slide | undefined {
  if (!isRecord(value)) return undefined
  const { title, body, theme, layout, notes, elements, overlays, animations } = value
  return {
    ...value,
    title: readText(title),
    body: readText(body),
    theme: readText(theme, 'night'),
    layout: readText(layout, 'center'),
    notes: typeof notes === 'string' ? notes : undefined,
    elements: readObjects(elements),
    overlays: readObjects(overlays),
    animations: Array.isArray(animations) ? animations : undefined,
  }
}
