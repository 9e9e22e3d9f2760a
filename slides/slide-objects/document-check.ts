// The complete check of a presentation document, before it is written to a package and after it was read
// from one. It changes nothing.
import { t } from '../../common/i18n.ts'
import { validEmbeddedSlideFont } from '../../common/slide-fonts.ts'
import { fieldsOf, isRecord, type Unchecked } from '../../common/unchecked.ts'
import { documentFault } from '../document-rules.ts'
import { maxSlideAnimations, validElementAnimation, validPageTransition } from '../slide-animation.ts'
import { readBackgroundGradient, validImportedGradient } from '../slide-background-gradient.ts'
import { readSlideBackgroundColor } from '../slide-style.ts'
import type { PresentationDocument, ReferenceWebLink, Slide, SlideMediaItem, SlideObject } from '../types.ts'
import { validCueList } from './cue-check.ts'
import { drawingOf } from './kinds.ts'
import { isFile, isList, isMissing, isNumber, isOptional } from './value-checks.ts'

/**
 * Counted per page, like the fonts; the address limit is in characters.
 */
const webLinkLimit = 500
const webAddressLimit = 2048
const fontLimit = 400
/**
 * Applies to elements and overlays separately, so one page may hold twice as many.
 */
const objectLimit = 5000
/** The largest page, with room for what adding two fractions leaves over. */
const webLinkEdge = { right: 1600.01, bottom: 1200.01 }

const isRatio = (value: unknown) => value === '16:9' || value === '4:3'
/**
 * Four fractions, negative ones included: -0.5 passes, 1.1 doesn't.
 */
const isInsets = (value: unknown) => isList(value, 4, 4) && value.every(isNumber(-1, 1))

/**
 * A set drops repeated ids, so two entries that share one leave it smaller than the list. Entries
 * must already be known to be objects, since reading `id` from null would throw.
 */
function hasOwnIds(entries: readonly { id?: unknown }[]): boolean {
  return new Set(entries.map(({ id }) => id)).size === entries.length
}

function validWebLink(link: unknown): boolean {
  if (!isRecord(link)) return false
  const { webLink, x, y, width, height }: Unchecked<ReferenceWebLink> = link
  const isLength = isNumber(0, Infinity)
  if (typeof webLink !== 'string' || webLink.length > webAddressLimit) return false
  // All four must be numbers from 0 up before they are added and compared below.
  if (!isLength(x) || !isLength(y) || !isLength(width) || !isLength(height)) return false
  // The link must have an area and end on the page: x 1600 with width 0.02 ends at 1600.02, past
  // the edge.
  return width > 0 && height > 0 && x + width <= webLinkEdge.right && y + height <= webLinkEdge.bottom
}

function validMedia(item: unknown): boolean {
  if (!isRecord(item)) return false
  const { type, blob, poster }: Unchecked<SlideMediaItem> = item
  // The file is required, the poster may be left out.
  return (type === 'audio' || type === 'video') && isFile(blob) && isOptional(poster, isFile)
}

function validObject(object: unknown): boolean {
  // A Blob is an object as well, so it has to be turned away by name.
  if (!isRecord(object) || isFile(object)) return false
  const item: Unchecked<SlideObject> = object
  return (
    drawingOf(item).isWhole(item) &&
    isOptional(item.fillGradient, validImportedGradient) &&
    isOptional(item.fillImage, isFile) &&
    isOptional(item.fillImageInsets, isInsets) &&
    isOptional(item.chartImageTile, tile => isList(tile, 2, 2) && tile.every(isNumber(0.01, 100)))
  )
}

/**
 * Null is as good as no list here, unlike fields under `isOptional`, where only a left-out value
 * passes.
 */
const validObjects = (objects: unknown) =>
  isMissing(objects) || (isList(objects, 0, objectLimit) && objects.every(validObject))

function validAnimations(animations: unknown): boolean {
  // The order matters: the ids are compared only after the list and its entries have passed.
  return isList(animations, 0, maxSlideAnimations) && animations.every(validElementAnimation) && hasOwnIds(animations)
}

function validBackground({ backgroundImage, backgroundVideo, ...slide }: Unchecked<Slide>): boolean {
  // A video needs a picture beside it, because motion only starts when both are files. The type
  // must match exactly: 'video/webm;codecs=vp9' would be refused.
  const isPlayable =
    isMissing(backgroundVideo) ||
    (isFile(backgroundVideo) && isFile(backgroundImage) && ['video/mp4', 'video/webm'].includes(backgroundVideo.type))
  return (
    isPlayable &&
    isOptional(slide.backgroundColor, color => readSlideBackgroundColor(color) !== undefined) &&
    isOptional(slide.backgroundGradient, gradient => readBackgroundGradient(gradient) !== undefined) &&
    isOptional(slide.sourceGradient, validImportedGradient) &&
    isOptional(slide.sourceBackgroundInset, isInsets)
  )
}

function validSlide(value: unknown): boolean {
  if (!isRecord(value)) return false
  const slide: Unchecked<Slide> = value
  const { media, additionalMedia } = slide
  const isFlag = (flag: unknown) => typeof flag === 'boolean'
  // Null is allowed for these at first; `validBackground` then asks for more when there is a
  // background video.
  const files = [slide.image, slide.backgroundImage, slide.backgroundVideo, slide.referenceImage, slide.sourceGraphics]
  return (
    isOptional(slide.aspectRatio, isRatio) &&
    isOptional(slide.reveal, isFlag) &&
    isOptional(slide.advanceOnClick, isFlag) &&
    isOptional(slide.transition, validPageTransition) &&
    isOptional(slide.animations, validAnimations) &&
    files.every(file => isMissing(file) || isFile(file)) &&
    isOptional(slide.referenceWebLinks, links => isList(links, 0, webLinkLimit) && links.every(validWebLink)) &&
    validBackground(slide) &&
    (!media || validMedia(media)) &&
    isOptional(additionalMedia, items => Boolean(media) && isList(items) && items.every(validMedia)) &&
    isOptional(slide.embeddedFonts, fonts => isList(fonts, 0, fontLimit) && fonts.every(validEmbeddedSlideFont)) &&
    validObjects(slide.elements) &&
    validObjects(slide.overlays)
  )
}

/** Throws what the operator is told about the first fault. */
export function validateSlideDocument(document: unknown): asserts document is PresentationDocument {
  const deck: Unchecked<PresentationDocument> = fieldsOf(document)
  // Covers the name, the number of pages, the ratio and the groups. It may instead name a page,
  // counted from 1, which is used in the search below.
  const fault = documentFault(document)
  if (fault?.part === 'name') throw new Error(t('文档资料无效：请确认名称和页数（1–500 页）。'))
  if (fault?.part === 'ratio') throw new Error(t('文档页面比例无效。'))
  if (fault?.part === 'groups') throw new Error(t('文档分组资料无效。'))
  // Whole numbers from 0 up: 0 passes, 1.5 and -1 don't.
  const isVersion = (version: unknown) => Number.isSafeInteger(version) && Number(version) >= 0
  if (!isOptional(deck.liveQueueVersion, isVersion)) throw new Error(t('待播清单版本无效。'))
  // Only a left-out queue is skipped; null goes on to the list check and is refused there.
  if (deck.liveQueue !== undefined) {
    if (!isList(deck.liveQueue)) throw new Error(t('待播清单资料无效。'))
    if (!validCueList(deck.liveQueue)) throw new Error(t('待播清单资料不完整，请重新导出文档包。'))
  }
  const slides = deck.slides as unknown[]
  // Adding 1 turns the index into the page number people see and makes "not found" 0: a fault at
  // index 1 gives page 2, while -1 gives 0 and nothing is thrown. Both sources of faults share one
  // search, so the lowest faulty page is named.
  const faultyPage = slides.findIndex((slide, index) => fault?.page === index + 1 || !validSlide(slide)) + 1
  if (faultyPage) throw new Error(t('第 {0} 页资料不完整，请重新导出文档包。', [faultyPage]))
}
