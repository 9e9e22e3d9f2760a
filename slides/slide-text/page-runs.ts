// The formatted characters of a page's title and body.

import { defaultSlideFont, slideFontFamily } from '../../common/slide-fonts.ts'
import { isHexColor } from '../../common/ui-actions.ts'
import { fieldsOf, type Unchecked } from '../../common/unchecked.ts'
import type { PageTextRun, Slide } from '../types.ts'
import { joinedText } from './runs.ts'

const maxFontLength = 200

/** What is known of a run, whatever a stored page or the body editor holds. */
export function cleanRun(value: unknown): PageTextRun {
  const run: Unchecked<PageTextRun> = fieldsOf(value)
  const clean: PageTextRun = { text: String(run.text ?? '') }
  for (const field of ['bold', 'italic', 'underline'] as const) {
    const flag = run[field]
    if (typeof flag === 'boolean') clean[field] = flag
  }
  const { color, highlight, font } = run
  if (isHexColor(color)) clean.color = color
  if (highlight === 'none' || isHexColor(highlight)) clean.highlight = highlight
  if (typeof font === 'string' && font.length <= maxFontLength) clean.font = font
  return clean
}

/** The runs of a title or body, unless they no longer spell it. */
export function validTextRuns(slide: Slide, field: 'title' | 'body'): PageTextRun[] | undefined {
  const stored: unknown = slide[`${field}Runs`]
  if (!Array.isArray(stored)) return undefined
  const runs = stored.map(cleanRun)
  return joinedText(runs) === slide[field] ? runs : undefined
}

export const validBodyRuns = (slide: Slide): PageTextRun[] | undefined => validTextRuns(slide, 'body')

/** What a laid-out block of page text gives to its runs. */
export interface BlockFont {
  weight: string
  size: number
  family?: string
}

/** The canvas font of a run in its block. */
export function richFont(block: BlockFont, { bold, italic, font }: Partial<PageTextRun>): string {
  const weight = bold === undefined ? block.weight : bold ? '700' : '400'
  const family = font ? slideFontFamily(font) : (block.family ?? defaultSlideFont)
  return `${italic ? 'italic ' : ''}${weight} ${block.size}px ${family}`
}
