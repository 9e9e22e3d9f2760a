// Gives imported pages the picture of their original, and decides which of the two is shown.

import type { Slide, SlideObject, TextStyle } from '../../slides/types.ts'
import type { ImportedObject } from '../pptx-import.ts'
import { webAddress } from '../web-address.ts'
import { type PagePicture, plainText, textsOf } from './page-pictures.ts'
import type { MeasuredSlide } from './text-fit.ts'

type Link = Pick<TextStyle, 'slideLink' | 'webLink'>

/** Puts the cut-outs in the places that wait for them; a place without one is dropped. */
function placeCrops(slide: MeasuredSlide, crops: PagePicture['crops']): void {
  const waiting = slide.elements.filter(({ referenceCrop }) => referenceCrop)
  for (const [kind, places] of Map.groupBy(waiting, ({ referenceCrop }) => referenceCrop!)) {
    const missing = places.filter(({ id }) => !crops.has(id))
    if (missing.length === places.length) continue
    const { pending, done } = kind
    if (missing.length === 0) slide.conversionWarnings = slide.conversionWarnings.filter(text => text !== pending.text)
    slide.conversionWarnings.push(done)
  }
  slide.elements = slide.elements.flatMap(({ referenceCrop, ...object }): ImportedObject[] => {
    const crop = crops.get(object.id)
    if (!referenceCrop) return [object]
    return crop ? [{ ...object, ...crop, kind: 'image' }] : []
  })
}

const isLinked = ({ slideLink, webLink }: Link) => Boolean(slideLink || webLink)

/** Converters leave out some diagrams, or show them without a word. */
function lacksWords({ elements }: Slide, shown: string): boolean {
  const words = textsOf(elements ?? []).flatMap(
    ({ text }) => text?.match(/\p{Script=Han}|[^\s\p{Script=Han}]+/gu) ?? [],
  )
  const missing = words.filter(word => !plainText(shown).includes(plainText(word)))
  return missing.length > words.length / 2
}

function textLinks(objects: readonly SlideObject[]): Link[] {
  const runs = textsOf(objects).flatMap(({ paragraphs = [] }) => paragraphs.flatMap(paragraph => paragraph.runs))
  return runs.flatMap(({ style }) => (style && isLinked(style) ? [style] : []))
}

const moves = ({ animations, media, transition }: Slide) =>
  Boolean(animations?.length || media || transition?.type === 'morph')

/** A picture neither moves nor knows the links in its texts, except for web links that the PDF has told. */
export function addOriginal(slide: MeasuredSlide, original: PagePicture): void {
  const { referenceImage, crops, text, repeatsWords, webLinks } = original
  slide.referenceImage = referenceImage
  placeCrops(slide, crops)
  if (!slide.showsOriginal && !repeatsWords) return
  // There they are shapes, which a PDF doesn't tell as words.
  if (!slide.hasWordArt && lacksWords(slide, text)) {
    slide.conversionWarnings.push('原稿画面缺少部分文字，此页显示可编辑内容。')
    return
  }

  const inTexts = textLinks(slide.elements)
  const links = [...slide.elements.filter(isLinked), ...inTexts]
  const addresses = new Set(links.map(({ slideLink, webLink }) => (slideLink ? undefined : webAddress(webLink))))
  const known = webLinks?.filter(({ webLink }) => addresses.has(webLink)) ?? []
  const hasAllLinks = [...addresses].every(address => known.some(({ webLink }) => webLink === address))
  const wouldLoseLinks = webLinks ? !hasAllLinks : inTexts.length > 0
  // Words that stand there twice can't be read, and that is worse than a page at rest.
  if (!repeatsWords && (moves(slide) || wouldLoseLinks)) {
    slide.conversionWarnings.push('此页保留可编辑画面以播放动画、音视频或使用文字链接。')
    return
  }
  slide.sourceMode = 'original'
  slide.conversionWarnings.push('此页默认显示原稿画面，可切换到可编辑内容。')
  if (webLinks && hasAllLinks) slide.referenceWebLinks = known
}
