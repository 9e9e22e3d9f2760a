// Where the title or body of a page is drawn, line by line, for who writes in it.
import type { Slide } from '../types.ts'
import { drawPageText, textTop } from './page-blocks.ts'
import { fittedPageText } from './page-fit.ts'
import { planPage } from './page-plan.ts'
import { placeholderRegions, type TextRegion } from './page-regions.ts'
import type { TextBlock } from './page-text.ts'

export interface PageLetters {
  region: TextRegion
  block: TextBlock
}

let context: CanvasRenderingContext2D | undefined

/** For a text that is still missing, the place where it can begin; nothing where the page has none. */
export function pageLetters(slide: Slide, field: 'title' | 'body'): PageLetters | undefined {
  if (!context) {
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = 0
    context = canvas.getContext('2d')!
  }
  const plan = planPage(slide, !!slide.backgroundImage, false)
  const fitted = fittedPageText(context, plan)
  const top = textTop(plan, fitted)
  const regions = [...drawPageText(context, plan, fitted, top), ...placeholderRegions(plan, fitted, top)]
  const region = regions.find((region): region is TextRegion => region.field === field)
  return region && { region, block: fitted[field] }
}
