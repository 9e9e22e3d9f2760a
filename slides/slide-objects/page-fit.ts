// Finds the sizes at which the text of a page fits, and caches them: an animation draws the same text for every frame.
import { defaultSlideFont } from '../../common/slide-fonts.ts'
import { createTextMemory, type TextContext } from '../slide-text.ts'
import type { PageTextStyle } from '../types.ts'
import type { PagePlan, PageText } from './page-plan.ts'
import { measureRichBody, measureText, type TextBlock } from './page-text.ts'
import { speakerPrefix } from './page-words.ts'

/** The blocks of a page from top to bottom, with the room before each. */
export interface FittedText {
  title: TextBlock
  body: TextBlock
  /**
   * Zero unless both title and body have text.
   */
  bodyGap: number
  chapter: TextBlock
  chapterGap: number
  speaker: TextBlock
  speakerGap: number
  /**
   * The sum of the four blocks and three gaps, also when the body stands in a column beside the
   * title. textTop places the text by it.
   */
  height: number
}

/**
 * The limit for the summed height, gaps included, within the 900 of the layout.
 */
const tallestText = 690
const sizeStep = 2
const smallestSize = 12
const lineHeight = 1.3

/**
 * Weights are compared as strings, so the number 700 isn't found and the fallback is used. The
 * unknown type lets includes take whatever a style holds.
 */
const weights: readonly unknown[] = ['400', '500', '700']
const weightOf = ({ weight }: PageTextStyle, fallback: string) => (weights.includes(weight) ? String(weight) : fallback)

/**
 * Sizes may come as text: '48' gives 48. A value outside 16 to 160 isn't moved to the nearest
 * limit but dropped for the fallback, as is a missing one, which becomes NaN and fails both
 * comparisons.
 */
function sizeOf({ size }: PageTextStyle, fallback: number): number {
  const given = Number(size)
  return given >= 16 && given <= 160 ? given : fallback
}

/**
 * Width grows in step with size, so one measure at 118 is enough to bring the title onto one line.
 * A heading 1180 wide in a column of 980 gets 118 * 980 / 1180 = 98. Below 82 it isn't made
 * smaller here and has to wrap.
 */
function coverTitleSize(context: TextContext, heading: string, columnWidth: number): number {
  context.font = `700 118px ${defaultSlideFont}`
  const { width } = context.measureText(heading)
  return width > columnWidth ? Math.max(82, Math.floor((118 * columnWidth) / width)) : 118
}

function titleSize(context: TextContext, plan: PagePlan): number {
  const { layout, isFeaturePicture, columnWidth, slide } = plan
  const { title, body } = plan.texts
  // A size set in the style makes the measuring needless, as sizeOf prefers it; if that size is
  // out of range, 118 is what remains.
  if (layout === 'cover') {
    return title.text && !slide.titleStyle?.size ? coverTitleSize(context, title.text, columnWidth) : 118
  }
  if (isFeaturePicture) return 82
  if (!body.text) return 110
  // In a quote the body is the larger text, 65 against 42 for the title.
  return layout === 'quote' ? 42 : 80
}

function bodySize({ layout, isFeaturePicture }: PagePlan): number {
  if (layout === 'quote') return 65
  return layout === 'cover' || isFeaturePicture ? 46 : 52
}

/** Passages of many verses may get smaller than all else. */
function lowestSize({ slide, texts }: PagePlan): number {
  if (!slide.scriptureReference) return smallestSize
  // The limit starts to fall at 34 lines: 33 lines give about 12.1 and stay at 12, while 50 lines
  // give 600 / 50 / 1.5 = 8.
  return Math.min(smallestSize, 600 / Math.max(1, texts.body.text.split('\n').length) / 1.5)
}

/**
 * Chapter and speaker take the font of the body but not its line height, and they keep the size
 * passed in however much the rest shrinks.
 */
function measureExtra(context: TextContext, plan: PagePlan, text: string, size: number, weight: string): TextBlock {
  return measureText(context, text, size, weight, plan.columnWidth, {
    font: plan.slide.bodyStyle?.font,
    lineHeight,
  })
}

function measureBlock(
  context: TextContext,
  { text, runs }: PageText,
  size: number,
  weight: string,
  width: number,
  style: PageTextStyle,
): TextBlock {
  // Runs without any text would have nothing to lay out, so an empty text goes to measureText,
  // which answers with an empty block.
  if (!text || !runs) return measureText(context, text, size, weight, width, style)
  return measureRichBody(context, runs, size, weight, width, style)
}

/**
 * Measures title and body at their largest sizes, then shrinks both together until everything fits
 * or the lowest size is reached.
 */
function fitText(context: TextContext, plan: PagePlan): FittedText {
  const { layout, columnWidth } = plan
  const { titleStyle = {}, bodyStyle = {} } = plan.slide
  const { title, body, ...texts } = plan.texts
  const chapter = measureExtra(context, plan, texts.chapter, 42, '400')
  // An empty speaker stays empty, since the prefix alone would make a line of its own.
  const speaker = measureExtra(context, plan, texts.speaker && speakerPrefix + texts.speaker, 46, '500')
  const hasOwnText = title.text || body.text
  // A gap counts only when there is text on both sides of it.
  const gaps = {
    bodyGap: title.text && body.text ? (layout === 'quote' ? 42 : 32) : 0,
    chapterGap: texts.chapter && hasOwnText ? 20 : 0,
    speakerGap: texts.speaker && (hasOwnText || texts.chapter) ? 16 : 0,
  }
  // Measured once, because none of this changes while title and body shrink.
  const fixedHeight = gaps.bodyGap + gaps.chapterGap + gaps.speakerGap + chapter.height + speaker.height
  const lowest = lowestSize(plan)
  const largest = { title: sizeOf(titleStyle, titleSize(context, plan)), body: sizeOf(bodyStyle, bodySize(plan)) }

  // Counts from the largest sizes each time, so any number of steps can be tried in any order. Ten
  // steps turn 80 and 52 into 60 and 32; a text that reaches the lowest size stays there while the
  // other goes on shrinking.
  function measureAfter(steps: number): FittedText {
    const shrunk = (size: number) => Math.max(lowest, size - steps * sizeStep)
    const blocks = {
      title: measureBlock(context, title, shrunk(largest.title), weightOf(titleStyle, '700'), columnWidth, titleStyle),
      body: measureBlock(context, body, shrunk(largest.body), weightOf(bodyStyle, '400'), columnWidth, bodyStyle),
    }
    return { ...blocks, chapter, speaker, ...gaps, height: blocks.title.height + blocks.body.height + fixedHeight }
  }

  const full = measureAfter(0)
  if (full.height <= tallestText) return full
  // Smaller text has shorter and fewer lines, so its height falls with the square of its size. From there it is a
  // step or two to the largest size that fits, where trying one size after another would take dozens of measures.
  const mostSteps = Math.ceil((Math.max(largest.title, largest.body) - lowest) / sizeStep)
  // The guess follows the body where there is one, otherwise the title.
  const size = body.text ? largest.body : largest.title
  // For example, a body of 52 with a full height of 1380 has to shrink by 1 - √0.5, about 15.2,
  // which is 8 steps and gives 36.
  const guess = Math.ceil((size * (1 - Math.sqrt(tallestText / full.height))) / sizeStep)
  // At least one step, because the full size is already known to be too tall.
  let steps = Math.min(Math.max(guess, 1), mostSteps)
  let fitted = measureAfter(steps)
  if (fitted.height > tallestText) {
    // The guess was too large a size, so go smaller. At the last step the result is returned even
    // if it is still too tall.
    while (fitted.height > tallestText && steps < mostSteps) fitted = measureAfter(++steps)
    return fitted
  }
  // The guess fits, but a larger size might too. Go back up until one doesn't, keeping the last
  // that did; step 0 needs no second try.
  while (steps > 1) {
    const larger = measureAfter(--steps)
    if (larger.height > tallestText) break
    fitted = larger
  }
  return fitted
}

const fittedTexts = createTextMemory<FittedText>()

export function fittedPageText(context: TextContext, plan: PagePlan): FittedText {
  const { title, body, speaker, chapter } = plan.texts
  const { titleStyle, bodyStyle, scriptureReference } = plan.slide
  const { layout, columnWidth, isFeaturePicture } = plan
  // Whatever fitText reads from the plan has to be in this key, or a changed page would get an old
  // result. Of the scripture reference only its presence matters, for the lowest size.
  const key = [title, body, speaker, chapter, titleStyle, bodyStyle, !!scriptureReference]
  return fittedTexts(context, JSON.stringify([layout, columnWidth, isFeaturePicture, ...key]), () =>
    fitText(context, plan),
  )
}

const visibleBodies = createTextMemory<TextBlock>()

/** How many lines are shown of a body; all of them keep their places. */
export function visibleLineCount(context: TextContext, plan: PagePlan, body: TextBlock): number {
  const { columnWidth, slide, texts } = plan
  const { visibleBody } = texts
  if (!visibleBody) return body.lines.length
  // The part is wrapped at the size fitted for the whole body. A size of its own could break the
  // lines elsewhere and give a wrong count.
  const { size, weight } = body
  const { bodyStyle = {} } = slide
  const key = JSON.stringify([visibleBody, size, weight, columnWidth, bodyStyle])
  return visibleBodies(context, key, () => measureBlock(context, visibleBody, size, weight, columnWidth, bodyStyle))
    .lines.length
}
