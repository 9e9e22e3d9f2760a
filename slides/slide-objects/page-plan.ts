// What an authored page says and how its layout arranges it: the texts, the text column, the tone.
import type { BackgroundGradient } from '../background-types.ts'
import { readBackgroundGradient } from '../slide-background-gradient.ts'
import { slidePageSize } from '../slide-geometry.ts'
import { hasSlideMotion } from '../slide-motion.ts'
import { featureTone, leftAlignedLayouts, photoTone, solidSlideTone } from '../slide-style.ts'
import { listMarker, validTextRuns } from '../slide-text.ts'
import type { PageTextRun, PageTextStyle, Slide, SlideTone, SteppedSlide, TextAlign } from '../types.ts'
import { olderPassagePrefix, passagePrefix } from './page-words.ts'

export const pageWidth = 1600
/** Title and body are arranged for a page of this height, and stand in the middle of a higher one. */
export const designHeight = 900

export interface PageText {
  text: string
  /** Only when the text has formatted characters, a list or an indent. */
  runs?: PageTextRun[]
}

interface PageTexts {
  title: PageText
  body: PageText
  /** What is shown of a body that appears line by line. */
  visibleBody?: PageText
  speaker: string
  chapter: string
}

const trimmed = (text: unknown): string => (typeof text === 'string' ? text.trim() : '')

const shownBody = (body: string): string => trimmed(body).replace(olderPassagePrefix, passagePrefix)

function isFormatted({ italic, underline, highlight, paragraphIndent, list }: PageTextStyle): boolean {
  const hasHighlight = highlight && highlight !== 'none'
  return !!(italic || underline || hasHighlight || paragraphIndent || listMarker(list, 0))
}

function pageTexts(slide: SteppedSlide): PageTexts {
  const { titleStyle = {}, bodyStyle = {}, visibleBody, visibleBodyRuns, sourceMode } = slide
  const withRuns = (text: string, runs: PageTextRun[] | undefined, style: PageTextStyle): PageText => ({
    text,
    runs: runs ?? (isFormatted(style) ? [{ text }] : undefined),
  })
  return {
    title: withRuns(trimmed(slide.title), validTextRuns(slide, 'title'), titleStyle),
    body: withRuns(shownBody(slide.body), validTextRuns(slide, 'body'), bodyStyle),
    visibleBody:
      typeof visibleBody === 'string' ? withRuns(shownBody(visibleBody), visibleBodyRuns, bodyStyle) : undefined,
    // The first page of every document carries them, also when it shows a page of an imported file.
    speaker: sourceMode ? '' : trimmed(slide.speaker),
    chapter: sourceMode ? '' : trimmed(slide.chapter),
  }
}

export interface PagePlan {
  slide: SteppedSlide
  layout: string
  pageHeight: number
  /** From the page's top to that of the title and body layout. */
  offset: number
  texts: PageTexts
  hasText: boolean
  tone: SlideTone
  /** The page picture takes the right half. */
  isSplit: boolean
  /** The background picture takes the right half. */
  isFeaturePicture: boolean
  /** The page's moving background is played behind the canvas. */
  isOverMotion: boolean
  overlay?: BackgroundGradient
  /** The body stands in a column beside the title; beside a picture there is room for one column only. */
  hasBodyColumn: boolean
  columnWidth: number
  left: number
  defaultAlign: TextAlign
}

const columnWidths = new Map([
  ['columns', 620],
  ['framed', 1180],
  ['feature', 650],
  ['cover', 980],
])
const wideColumn = 1360
const leftMargin = 110

export function planPage(slide: SteppedSlide, hasBackgroundPicture: boolean, motion: boolean): PagePlan {
  const { layout } = slide
  const texts = pageTexts(slide)
  const hasText = !!(texts.title.text || texts.body.text || texts.speaker || texts.chapter)
  const isFeature = layout === 'feature'
  const isSplit = (!!slide.image || slide.imageLayout === 'split') && (hasText || isFeature)
  const isFeaturePicture =
    isFeature && hasBackgroundPicture && hasText && !slide.image && !isSplit && !hasSlideMotion(slide)
  const columnWidth = columnWidths.get(isSplit ? 'feature' : layout) ?? wideColumn
  const isLeft = leftAlignedLayouts.has(layout)
  const { height: pageHeight } = slidePageSize(slide)
  return {
    slide,
    layout,
    pageHeight,
    offset: (pageHeight - designHeight) / 2,
    texts,
    hasText,
    tone: isFeaturePicture ? featureTone : hasBackgroundPicture ? photoTone : solidSlideTone(slide),
    isSplit,
    isFeaturePicture,
    isOverMotion: motion && hasSlideMotion(slide),
    overlay: !slide.sourceMode && hasBackgroundPicture ? readBackgroundGradient(slide.backgroundGradient) : undefined,
    hasBodyColumn: layout === 'columns' && !isSplit,
    columnWidth,
    left: isLeft || isSplit ? leftMargin : (pageWidth - columnWidth) / 2,
    defaultAlign: isLeft ? 'left' : 'center',
  }
}

/** The colours that the page gives to its texts. */
export const slideTone = (slide: Slide): SlideTone => planPage(slide, !!slide.backgroundImage, false).tone
