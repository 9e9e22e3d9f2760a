// A page's title and body as records: which letters are selected in them, and what a change of their look touches.

import { formatTextRange, validTextRuns } from '../../slides/slide-text.ts'
import type { PageTextRun, PageTextStyle, Slide } from '../../slides/types.ts'
import type { PageTextField, TextChanges, TextRange } from '../types.ts'

export type PageTextChanges = Omit<TextChanges, 'verticalAlign'>

/** What letters can have for themselves. */
const letterProperties: ReadonlySet<string> = new Set(['font', 'color', 'weight', 'italic', 'underline', 'highlight'])

export const isForLetters = (changes: PageTextChanges): boolean =>
  Object.keys(changes).every(property => letterProperties.has(property))

/** Runs that no longer spell the text give way to a plain one. */
export const blockRuns = (slide: Slide, field: PageTextField): PageTextRun[] =>
  validTextRuns(slide, field) ?? [{ text: slide[field] }]

export function formatPageLetters(
  slide: Slide,
  field: PageTextField,
  { start, end }: TextRange,
  changes: PageTextChanges,
): void {
  const { weight, ...others } = changes
  const style = { ...others, ...(weight !== undefined && { bold: weight === '700' }) }
  const runs = formatTextRange(blockRuns(slide, field), start, end, piece => Object.assign(piece, style))
  slide[`${field}Runs`] = runs
}

/** The letters lose what is now set for all of them. Answers whether any had it. */
export function formatPageBlock(slide: Slide, field: PageTextField, changes: PageTextChanges): boolean {
  const style = { ...slide[`${field}Style`], ...changes }
  slide[`${field}Style`] = style as PageTextStyle
  const properties = Object.keys(changes).map(property => (property === 'weight' ? 'bold' : property))
  const runs = validTextRuns(slide, field)
  if (!runs?.some(run => properties.some(property => property in run))) return false
  for (const run of runs) for (const property of properties) Reflect.deleteProperty(run, property)
  slide[`${field}Runs`] = runs
  return true
}
