// A canvas context for tests of text layout: every character is half as wide as the text is high, so that
// expected lines can be counted by hand and no installed font matters.
import type { TextContext } from '../slides/slide-text.ts'

export interface MeasuringContext extends TextContext {
  /** How often it was asked for a width. */
  measured: number
}

export function createTextContext(): MeasuringContext {
  const context = {
    font: '40px x',
    direction: 'inherit' as CanvasDirection,
    letterSpacing: '0px',
    fontVariantCaps: 'normal' as CanvasFontVariantCaps,
    measured: 0,
    measureText(text: string): TextMetrics {
      context.measured += 1
      const size = Number(/([\d.]+)px/.exec(context.font)?.[1])
      return { width: text.length * (size / 2 + Number.parseFloat(context.letterSpacing)) } as TextMetrics
    },
  }
  return context
}
