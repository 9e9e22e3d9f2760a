// The short form of a presentation document: per slide what lists and panels show, never its contents.

import type { PresentationOutline, PresentationOutlineSlide } from '../common/storage-types.ts'
import { fieldsOf } from '../common/unchecked.ts'

const smallestTitleSize = 20
const longestTitle = 110
/** Lower edge of the upper half of a page, in page units. */
const upperHalf = { wide: 450, standard: 600 }

type Fields = Record<string, unknown>

function strings(value: unknown): string[] | undefined {
  return Array.isArray(value) ? value.filter(entry => typeof entry === 'string') : undefined
}

/** An imported slide has no title of its own: the largest text of its upper half stands in. */
function slideTitle(slide: Fields): string {
  if (typeof slide.title === 'string' && slide.title.trim()) return slide.title
  if (!slide.sourceMode || !Array.isArray(slide.elements)) return ''
  const bottom = slide.aspectRatio === '4:3' ? upperHalf.standard : upperHalf.wide
  let best = { text: '', size: 0, y: 0 }
  for (const element of slide.elements.map(fieldsOf)) {
    if (element.kind !== 'text' || element.hidden || element.widget || element.tablePart) continue
    const { y } = element
    const { size } = fieldsOf(element.style)
    const text = typeof element.text === 'string' ? element.text.trim().replace(/\s+/g, ' ') : ''
    if (typeof y !== 'number' || y < 0 || y > bottom) continue
    if (typeof size !== 'number' || size < smallestTitleSize) continue
    if (text.length > longestTitle || !/\p{L}/u.test(text)) continue
    if (size > best.size || (size === best.size && y < best.y)) best = { text, size, y }
  }
  return best.text
}

function outlineSlide(slide: Fields): PresentationOutlineSlide {
  const extra = Array.isArray(slide.additionalMedia) ? slide.additionalMedia : []
  const media = slide.media ? [slide.media, ...extra].map(fieldsOf) : undefined
  // Members without a value are left out of the JSON text.
  return {
    title: slideTitle(slide),
    groupId: slide.groupId as string | undefined,
    flowPageId: slide.flowPageId as string | undefined,
    hasMedia: media !== undefined,
    hiddenInShow: slide.hiddenInShow ? true : undefined,
    clickToPlay: media?.[0]?.clickToPlay === true,
    mediaItems: media?.map(item => ({
      name: item.name as string,
      type: item.type as 'audio' | 'video',
      clickToPlay: item.clickToPlay === true,
    })),
    conversionWarnings: strings(slide.conversionWarnings),
    sourceFonts: strings(slide.sourceFonts),
  }
}

/** Nothing for a document without a list of slides. */
export function presentationOutline(document: Fields): PresentationOutline | null {
  if (!Array.isArray(document.slides)) return null
  const { customShows, flowPageOriginRevision } = document
  return {
    flowPageOriginRevision: flowPageOriginRevision as string | undefined,
    groups: Array.isArray(document.groups) ? document.groups : [],
    customShows: Array.isArray(customShows) && customShows.length > 0 ? customShows : undefined,
    slides: document.slides.map(fieldsOf).map(outlineSlide),
  }
}
