// The short form of a presentation document: per slide what lists and panels show, never its contents.

import type { PresentationOutline, PresentationOutlineSlide } from '../common/storage-types.ts'
import { fieldsOf } from '../common/unchecked.ts'
import { slideTitle } from '../slides/slide-title.ts'

type Fields = Record<string, unknown>

function strings(value: unknown): string[] | undefined {
  return Array.isArray(value) ? value.filter(entry => typeof entry === 'string') : undefined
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
