// Draws the text of an object, run by run, as it was laid out for its box.
import { isHexColor } from '../../common/ui-actions.ts'
import { importedGradientPaint, validImportedGradient } from '../slide-background-gradient.ts'
import {
  drawLetters,
  drawVerticalText,
  fittedObjectText,
  isVerticalLayout,
  type LineRun,
  type PlacedLine,
  positionedTextLines,
  raisedMiddle,
  recordTextLink,
  rotatedTextFrame,
} from '../slide-text.ts'
import type { SlideObject } from '../types.ts'
import type { DrawingContext } from './context.ts'
import { drawHighlights } from './highlight.ts'

const defaultColor = '#20253b'

/** From the baseline, as multiples of the size of a run: for text drawn on its letters' feet or its middle. */
const alphabeticPlaces = { highlight: 0.82, strike: 0.28 }
const middlePlaces = { highlight: 0.52, strike: 0.05 }
const underlinePlace = 0.4

interface RunPlace {
  x: number
  /** Of the run's own baseline, raised or lowered. */
  baseline: number
}

function setPaint(ctx: DrawingContext, run: LineRun, { x, baseline }: RunPlace): void {
  const { textGradient, size, advance, color } = run
  if (advance > 0 && validImportedGradient(textGradient)) {
    ctx.fillStyle = importedGradientPaint(ctx, textGradient, x, baseline - size / 2, advance, size)
    return
  }
  // A canvas keeps its old colour when it can't read the new one.
  if (!isHexColor(color)) ctx.fillStyle = defaultColor
  if (color) ctx.fillStyle = color
}

function drawDecorations(
  ctx: DrawingContext,
  run: LineRun,
  { x, baseline }: RunPlace,
  line: PlacedLine,
  strike: number,
) {
  const { size, advance } = run
  const thickness = Math.max(1, size / 22)
  if (run.underline) ctx.fillRect(x, line.y + line.height / 2 + size * underlinePlace, advance, thickness)
  if (run.strike !== 'single' && run.strike !== 'double') return
  const middle = baseline - size * strike
  ctx.fillRect(x, middle - thickness, advance, thickness)
  if (run.strike === 'double') ctx.fillRect(x, middle + thickness, advance, thickness)
}

/** Words are seen up to `end`. */
function drawLine(ctx: DrawingContext, line: PlacedLine, { pdfBaseline, pptxText }: SlideObject, end: number): void {
  const places = pdfBaseline === undefined ? middlePlaces : alphabeticPlaces
  const lineBaseline = line.y + (pdfBaseline ?? line.height / 2)
  const isRightToLeft = line.direction === 'rtl'
  ctx.direction = isRightToLeft ? 'rtl' : 'ltr'
  const runs = isRightToLeft ? line.runs.toReversed() : line.runs
  let { x } = line
  const marked = runs.map(({ highlight, size, advance }) => ({ highlight, size, width: advance }))
  // The small numbers of verses lie in one band with their words.
  drawHighlights(ctx, x, marked, size => lineBaseline - size * places.highlight)
  for (const run of runs) {
    const { text, size, advance } = run
    const baseline = lineBaseline - (pdfBaseline === undefined ? raisedMiddle(run) : size * (run.baseline ?? 0))
    ctx.font = run.canvasFont
    if (pptxText) {
      ctx.letterSpacing = `${run.letterSpacing ?? 0}px`
      ctx.fontVariantCaps = run.caps === 'small' ? 'small-caps' : 'normal'
    }
    setPaint(ctx, run, { x, baseline })
    const isNarrowed = pdfBaseline !== undefined && line.limit > 0 && advance > line.limit
    drawLetters(ctx, text, x, baseline, run, isNarrowed ? line.limit : undefined)
    recordTextLink(ctx, run, x, line.y, Math.min(advance, end - x), line.height)
    drawDecorations(ctx, run, { x, baseline }, line, places.strike)
    x += advance
  }
}

/** Turns the context to the frame of the text: mirrored back, or by a quarter about the middle of the box. */
function enterTextFrame(ctx: DrawingContext, element: SlideObject, frame: SlideObject): void {
  const { width, height, pptxUnflipTextH, pptxUnflipTextV, pptxTextRotation = 0 } = element
  if (frame === element && !pptxUnflipTextH && !pptxUnflipTextV) return
  ctx.translate(width / 2, height / 2)
  ctx.scale(pptxUnflipTextH ? -1 : 1, pptxUnflipTextV ? -1 : 1)
  if (frame !== element) ctx.rotate((pptxTextRotation * Math.PI) / 180)
  ctx.translate(-frame.width / 2, -frame.height / 2)
}

export function drawObjectText(ctx: DrawingContext, object: SlideObject): void {
  const textFrame = rotatedTextFrame(object)
  enterTextFrame(ctx, object, textFrame)
  const { element, layout, overflow } = fittedObjectText(ctx, textFrame)
  const isWritten = object.id !== undefined && object.id === ctx.writtenObject
  // Words run out of a box that is too small, as one sees them while writing, unless they are to be cut off.
  const isWhole = isWritten || !object.pptxClipText
  // Text that fits is drawn faster without a clip.
  if (overflow && !isWhole) {
    ctx.beginPath()
    ctx.rect(0, 0, element.width, element.height)
    ctx.clip()
  }
  if (isVerticalLayout(layout)) {
    drawVerticalText(ctx, element, layout)
    return
  }
  ctx.textAlign = 'left'
  ctx.textBaseline = element.pdfBaseline === undefined ? 'middle' : 'alphabetic'
  // Letters of a PDF are narrowed to their box.
  const end = isWhole && element.pdfBaseline === undefined ? Infinity : element.width
  for (const line of positionedTextLines(element, layout)) drawLine(ctx, line, element, end)
}
