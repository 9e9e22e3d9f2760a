// Pages made from the built-in templates, with their pictures, and the example document of a new library.

import { t } from '../common/i18n.ts'
import { backgroundUrl } from '../slides/slide-background-catalog.ts'
import { copyRecord, newSlide } from '../slides/slide-geometry.ts'
import { meetingTemplate, type SlideTemplate } from '../slides/slide-template-catalog.ts'
import type { PresentationDocument, Slide } from '../slides/types.ts'

/** Every caller gets the same picture object, so that it is decoded and stored once. */
const templateArtwork = new Map<string, Promise<Blob>>()

async function readArtwork(image: string): Promise<Blob> {
  const response = await fetch(backgroundUrl({ image })).catch(() => undefined)
  if (!response?.ok) throw new Error(t('无法读取背景图片，请重试。'))
  return response.blob()
}

/** The shipped picture with that path, or nothing without a path. One that failed is read again the next time. */
export async function loadArtwork(image: string): Promise<Blob | undefined> {
  if (!image) return undefined
  let picture = templateArtwork.get(image)
  if (!picture) {
    picture = readArtwork(image)
    templateArtwork.set(image, picture)
    picture.catch(() => templateArtwork.delete(image))
  }
  return picture
}

/** What makes a template's first page stand out on its picture. */
const coverStyles = (): Partial<Slide> => ({
  titleStyle: { size: 92, weight: '700', lineHeight: 1.25 },
  bodyStyle: { size: 43, color: '#efd3a6', lineHeight: 1.5 },
})

/** Without its picture a template keeps the plain background of its theme. */
export function templateSlides({ title, theme, pages }: SlideTemplate, artwork?: Blob): Slide[] {
  return pages.map(([layout, heading, body, ownTheme = theme, fields], index) => {
    const isCover = index === 0
    const hasPicture = artwork && (isCover || layout === 'feature' || index === pages.length - 1)
    return {
      ...newSlide(heading, ownTheme, layout, body),
      // The editor changes its pages in place.
      ...copyRecord(fields),
      ...(hasPicture && { backgroundImage: artwork, backgroundName: title }),
      ...(hasPicture && isCover && coverStyles()),
    }
  })
}

/** The only pages made from a template that speak the operator's language. */
export async function createExamplePresentation(): Promise<PresentationDocument> {
  const artwork = await loadArtwork(meetingTemplate.image).catch(() => undefined)
  const slides = templateSlides(meetingTemplate, artwork).map(slide => ({
    ...slide,
    title: t(slide.title),
    body: t(slide.body),
    ...(slide.backgroundName && { backgroundName: t(slide.backgroundName) }),
  }))
  return { title: t('会议议程（示例）'), aspectRatio: '16:9', speaker: '', slides }
}
