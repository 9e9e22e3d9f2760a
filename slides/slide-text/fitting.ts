// Shrinks imported text until it fits its box, and tells what still doesn't.
import { carriesText } from '../slide-geometry.ts'
import type { SlideObject } from '../types.ts'
import { measureObjectText, type TextMeasure } from './measure.ts'
import { createTextMemory } from './memory.ts'
import { rotatedTextFrame } from './place.ts'
import { scaleObjectText } from './scale.ts'
import { defaultTextSize, type TextBox, type TextContext, textInsets } from './text-style.ts'

const longestFittedText = 20_000
/** Text that is read from the last row never gets smaller than this. */
const smallestSize = 12
const lowestRatios = { defaultSize: 0, autoFit: 0.65, other: 0.86 }
const halvings = 5

type FittedFields = Pick<TextBox, 'style' | 'paragraphs' | 'insets' | 'pdfBaseline'>

interface Fit {
  measure: TextMeasure
  /** What the text is drawn with in place of the element's own. */
  changes?: FittedFields
}

function isCompactLabel(element: TextBox, { layout, horizontal }: TextMeasure): boolean {
  return (
    (!!element.pptxUnflipTextH || !!element.pptxUnflipTextV) &&
    element.verticalAlign === 'middle' &&
    !element.pptxClipText &&
    !horizontal &&
    'lines' in layout &&
    layout.lines.length === 1 &&
    !((element.pptxTextColumns?.count ?? 1) > 1)
  )
}

function fitText(ctx: TextContext, element: TextBox): Fit {
  const full: Fit = { measure: measureObjectText(ctx, element) }
  if (!element.pptxText || !full.measure.overflow || (element.text ?? '').length > longestFittedText) return full

  const isCompact = isCompactLabel(element, full.measure)
  if (isCompact) {
    const insets = { ...textInsets(element), top: 0, bottom: 0 }
    full.measure = measureObjectText(ctx, { ...element, insets })
    full.changes = { insets }
    if (!full.measure.overflow) return full
  }

  function shrink(ratio: number): Fit {
    const { style, paragraphs, pdfBaseline } = element
    const changes: FittedFields = { ...full.changes, ...structuredClone({ style, paragraphs, pdfBaseline }) }
    scaleObjectText(changes, ratio)
    return { measure: measureObjectText(ctx, { ...element, ...changes }), changes }
  }
  const ownLowest = element.pptxAutoFit || isCompact ? lowestRatios.autoFit : lowestRatios.other
  const lowestRatio = element.pptxFitDefaultSize ? lowestRatios.defaultSize : ownLowest
  let fitting = Math.min(1, Math.max(lowestRatio, smallestSize / (element.style?.size || defaultTextSize)))
  if (fitting === 1) return full
  let best = shrink(fitting)
  if (best.measure.overflow) return full
  let tooLarge = 1
  for (let step = 0; step < halvings; step++) {
    const middle = (fitting + tooLarge) / 2
    const tried = shrink(middle)
    if (tried.measure.overflow) tooLarge = middle
    else {
      fitting = middle
      best = tried
    }
  }
  return best
}

const fits = createTextMemory<Fit>()

/** All that decides how the text is laid out. */
const fitKey = (element: TextBox): string =>
  JSON.stringify([
    element.text,
    element.width,
    element.height,
    element.style,
    element.paragraphs,
    element.insets,
    element.verticalAlign,
    element.wrap,
    element.pdfBaseline,
    element.pptxText,
    element.pptxAutoFit,
    element.pptxFitDefaultSize,
    element.pptxClipText,
    element.pptxTextColumns,
    element.pptxVertical,
    element.pptxUnflipTextH,
    element.pptxUnflipTextV,
  ])

/**
 * The text as it is to be drawn: the element, with smaller text or insets where it wouldn't fit otherwise, and
 * its measure. Text that can't be made to fit keeps its size.
 */
export function fittedObjectText<T extends TextBox>(ctx: TextContext, element: T): TextMeasure & { element: T } {
  const { measure, changes } = fits(ctx, fitKey(element), () => fitText(ctx, element))
  return { ...measure, element: changes ? { ...element, ...changes } : element }
}

export type TextOverflow = Pick<TextMeasure, 'overflow' | 'horizontal' | 'requiredHeight'>

/** Nothing for what carries no text of its own. */
export function objectTextOverflow(ctx: TextContext, element: SlideObject): TextOverflow | null {
  const { text, widget, hidden } = element
  if (!text || widget || hidden || !carriesText(element)) return null
  const { overflow, horizontal, requiredHeight } = fittedObjectText(ctx, rotatedTextFrame(element))
  return { overflow, horizontal, requiredHeight: Math.ceil(requiredHeight) }
}

/** Makes imported text smaller so that it ends above something, if it can get small enough. */
export function fitImportedTextAbove(ctx: TextContext, element: SlideObject, height: number): void {
  const { style, verticalAlign = 'top', pptxTextColumns } = element
  const canShrink = element.pptxAutoFit && verticalAlign === 'top' && !element.pptxClipText
  if (!canShrink || (pptxTextColumns?.count ?? 1) > 1) return
  if (!style?.size || height < style.size * roomForLine || height >= element.height) return
  const fitted = fittedObjectText(ctx, { ...element, height })
  if (fitted.overflow) return
  // The fitted records are shared with later draws, but the element's own may be edited.
  Object.assign(element, structuredClone({ style: fitted.element.style, paragraphs: fitted.element.paragraphs }))
}

/** The least height for a line as a multiple of its size. */
const roomForLine = 1.2
