// Draws the text of a page: title and body where its layout has them, then the chapter and the speaker.

import { defaultSlideFont } from '../../common/slide-fonts.ts'
import { isHexColor } from '../../common/ui-actions.ts'
import { transformAnimatedElement } from '../slide-animation.ts'
import type { PageTextStyle, TextAlign } from '../types.ts'
import { type DrawingContext, drawApart } from './context.ts'
import { drawHighlights } from './highlight.ts'
import { type FittedText, visibleLineCount } from './page-fit.ts'
import { designHeight, type PagePlan } from './page-plan.ts'
import { columnsTop, secondColumnLeft, type TextRegion } from './page-regions.ts'
import type { RichLine, TextBlock } from './page-text.ts'

/**
 * The 30 runs from the top of the text to the top edge of the bar, so with a height of 5 a gap of
 * 25 stays free under it.
 */
const bar = { width: 62, height: 5, above: 30 }
const barlessLayouts = new Set(['poster', 'columns', 'framed'])
/**
 * A share of the text size, counted down from the middle of the line: at size 50 the underline
 * starts 21.5 below the middle.
 */
const underlinePlace = 0.43

/** Where the text begins, in the frame of the layout. */
export function textTop({ layout, texts }: PagePlan, { height }: FittedText): number {
  const { title, body, chapter, speaker } = texts
  const isHeadingAlone = !!title.text && !body.text && !chapter && !speaker
  // Fixed, whatever the height, so that the title starts level with the body column, which
  // drawPageText also puts at columnsTop.
  if (layout === 'columns') return columnsTop
  // The text ends at 740 while it is at most 560 high: a height of 300 starts at 440. Taller text
  // starts at 180 and runs on below 740, so 690 ends at 870.
  if (layout === 'poster') return Math.max(180, 740 - height)
  // Works like the poster, with the end at 688 and the start no higher than 90. A cover with
  // nothing but a title skips this and is centred below.
  if (layout === 'cover' && !isHeadingAlone) return Math.max(90, 688 - height)
  return (designHeight - height) / 2
}

/**
 * Only the three known values count; a missing or different one gives way to the default of the
 * layout.
 */
function alignOf({ align }: PageTextStyle, { defaultAlign }: PagePlan): TextAlign {
  return align === 'left' || align === 'center' || align === 'right' ? align : defaultAlign
}

/** The part of the width that lies before the anchor of a line. */
const anchorShares: Readonly<Record<TextAlign, number>> = { left: 0, center: 0.5, right: 1 }

/**
 * Runs can differ in font and colour, so the line is drawn piece by piece from its left edge,
 * which is worked out here instead of being left to the canvas.
 */
function drawRichLine(
  context: DrawingContext,
  { runs, width, inset }: RichLine,
  { size, lineHeight }: TextBlock,
  { anchor, top, align, isRightToLeft }: { anchor: number; top: number; align: TextAlign; isRightToLeft: boolean },
): void {
  // The caller's colour serves the runs that have none of their own. It is put back at the end,
  // because the next line reads it from the context again.
  const color = context.fillStyle
  // An inset narrows the room from the left, so a left line moves by all of it, a centred one by
  // half and a right one not at all. Centred on 800 with width 400 and inset 60, the line starts
  // at 800 - 200 + 30 = 630.
  let x = anchor - width * anchorShares[align] + inset * (1 - anchorShares[align])
  const middle = top + lineHeight / 2
  context.textAlign = 'left'
  // x moves from left to right, so the first run of a right-to-left line has to be drawn last.
  // toReversed makes a new array, which leaves the order in the cached block as it is.
  const shown = isRightToLeft ? runs.toReversed() : runs
  const marked = shown.map(({ highlight, width }) => ({ highlight, width, size }))
  // Highlights come before the text, or they would cover the letters.
  drawHighlights(context, x, marked, () => middle - size / 2)
  for (const run of shown) {
    context.fillStyle = run.color ?? color
    context.font = run.canvasFont
    context.fillText(run.text, x, middle)
    // The underline takes the colour of its run and is size / 24 thick, 2 at size 48, but at least
    // 1.
    if (run.underline) context.fillRect(x, middle + underlinePlace * size, run.width, Math.max(1, size / 24))
    x += run.width
  }
  context.fillStyle = color
}

/**
 * The caller sets fillStyle first; font, alignment, baseline and direction are set here. A smaller
 * count leaves out lines at the end without moving the others.
 */
function drawLines(
  context: DrawingContext,
  block: TextBlock,
  { anchor, top, align, count = block.lines.length }: { anchor: number; top: number; align: TextAlign; count?: number },
): void {
  const { lines, directions, richLines, size, weight, family = defaultSlideFont, lineHeight } = block
  context.font = `${weight} ${size}px ${family}`
  context.textAlign = align
  context.textBaseline = 'middle'
  for (let index = 0; index < Math.min(count, lines.length); index++) {
    const lineTop = top + index * lineHeight
    const isRightToLeft = directions[index] === 'rtl'
    // Set for each line, since paragraphs of one block can run in different directions.
    context.direction = directions[index]!
    const richLine = richLines?.[index]
    if (richLine) drawRichLine(context, richLine, block, { anchor, top: lineTop, align, isRightToLeft })
    else context.fillText(lines[index]!, anchor, lineTop + lineHeight / 2)
  }
}

/**
 * The bar lines up with the text: centred on 800 it reaches from 769 to 831.
 */
function drawBar(context: DrawingContext, { tone }: PagePlan, anchor: number, align: TextAlign, top: number): void {
  context.fillStyle = tone.accent
  context.fillRect(anchor - bar.width * anchorShares[align], top - bar.above, bar.width, bar.height)
}

/** In the frame of the layout; answers where title and body stand on the page. */
export function drawPageText(context: DrawingContext, plan: PagePlan, fitted: FittedText, top: number): TextRegion[] {
  const { slide, layout, texts, tone, left, columnWidth, hasBodyColumn, offset } = plan
  const regions: TextRegion[] = []

  // Draws one field and notes its region. Drawing stays in the frame of the layout, while the
  // region's y gets the offset added to be in page units.
  function drawBlock(field: 'title' | 'body', block: TextBlock, x: number, y: number, color: string): void {
    const style = slide[`${field}Style`] ?? {}
    const align = alignOf(style, plan)
    const state = context.elementAnimations?.get(`base:${field}`)
    drawApart(context, () => {
      transformAnimatedElement(context, state, x, y, columnWidth, block.height)
      context.fillStyle = isHexColor(style.color) ? style.color : color
      // A block without lines gets no region here. The colour in the region is read back from the
      // context, so it is the one the text is drawn with.
      if (block.lines.length > 0) {
        regions.push({
          field,
          x,
          y: y + offset,
          width: columnWidth,
          height: Math.max(block.height, block.lineHeight),
          size: block.size,
          weight: block.weight,
          lineHeight: block.lineHeight / block.size,
          color: String(context.fillStyle),
          font: block.family ?? defaultSlideFont,
          align,
        })
      }
      // Only a body can be shown in part. Undefined makes drawLines take all lines of a title.
      const count = field === 'body' ? visibleLineCount(context, plan, block) : undefined
      drawLines(context, block, { anchor: x + columnWidth * anchorShares[align], top: y, align, count })
    })
  }

  const { title, body, chapter, speaker } = fitted
  // The title's alignment also places the bar, the chapter and the speaker, even when the body is
  // aligned differently.
  const align = alignOf(slide.titleStyle ?? {}, plan)
  const anchor = left + columnWidth * anchorShares[align]
  if (!barlessLayouts.has(layout)) drawBar(context, plan, anchor, align, top)

  // In a quote with a body the title takes the accent colour; without a body it keeps the normal
  // text colour.
  const isQuoteSource = layout === 'quote' && !!texts.body.text
  drawBlock('title', title, left, top, isQuoteSource ? tone.accent : tone.text)
  // Below the title the body moves down with the title's height; in its own column it doesn't
  // depend on it. The gap is 0 when either text is missing.
  const bodyTop = hasBodyColumn ? columnsTop : top + title.height + fitted.bodyGap
  drawBlock('body', body, hasBodyColumn ? secondColumnLeft : left, bodyTop, tone.text)

  // Side by side, either of them may be the longer one.
  let y = Math.max(bodyTop + body.height, hasBodyColumn ? top + title.height : 0)
  // Each block starts its gap below the end of the one before. A missing chapter or speaker has no
  // height and no gap, so it leaves no hole.
  for (const [block, gap, color] of [
    [chapter, fitted.chapterGap, tone.text],
    [speaker, fitted.speakerGap, tone.accent],
  ] as const) {
    context.fillStyle = color
    drawLines(context, block, { anchor, top: y + gap, align })
    y += gap + block.height
  }
  return regions
}
