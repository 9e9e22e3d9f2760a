// Lays the title and body of a page out in lines, plain or with formatted characters.
import { slideFontFamily } from '../../common/slide-fonts.ts'
import {
  createLineFlow,
  type LineRun,
  listMarker,
  richFont,
  startsRightToLeft,
  type TextContext,
  type TextLine,
} from '../slide-text.ts'
import type { PageTextRun, PageTextStyle } from '../types.ts'

/** Neighbours of one run on one line are one piece, so that letters that join stay together. */
interface RichRun extends Pick<LineRun, 'text' | 'canvasFont' | 'color' | 'underline' | 'highlight'> {
  /**
   * The measured advance, by which drawing moves on to the next run.
   */
  width: number
}

export interface RichLine {
  runs: RichRun[]
  width: number
  /**
   * Room left free before the line, from the paragraph indent and, on later lines of a list item,
   * the width of the marker.
   */
  inset: number
}

export interface TextBlock {
  lines: string[]
  /** One for each line. */
  directions: ('ltr' | 'rtl')[]
  size: number
  weight: string
  /** None when the block is empty. */
  family?: string
  /**
   * In pixels, unlike the ratio in the style; 0 in an empty block.
   */
  lineHeight: number
  height: number
  richLines?: RichLine[]
}

const defaultLineHeight = 1.3
/**
 * As a multiple of the text size: at size 40 a list marker takes 52.
 */
const markerWidth = 1.3

/** Form fields write it, as a number or as its text. */
export function lineHeightRatio({ lineHeight }: PageTextStyle): number {
  // Text such as '1.5' is accepted. Anything outside 1 to 2, or no number at all, gives the
  // default and not the nearest limit.
  const ratio = Number(lineHeight)
  return ratio >= 1 && ratio <= 2 ? ratio : defaultLineHeight
}

/**
 * Takes no room on the page, but keeps size and weight, which the placeholder for a missing text
 * uses.
 */
function emptyBlock(size: number, weight: string): TextBlock {
  return { lines: [], directions: [], size, weight, lineHeight: 0, height: 0 }
}

/**
 * The start is taken off the room for text: a line that starts at 60 in a width of 1000 has 940
 * left.
 */
function startLine(start: number, width: number, direction: TextLine['direction']): TextLine {
  return { runs: [], start, limit: width - start, width: 0, height: 0, align: 'left', direction, before: 0, after: 0 }
}

/**
 * Measures with the font already set on the context, so callers must set it first. An empty
 * paragraph still gives one empty line.
 */
function wrapParagraph(context: TextContext, paragraph: string, width: number, size: number): string[] {
  const text = paragraph.replace(/^ +/, '')
  const flow = createLineFlow(context, true, () => startLine(0, width, 'ltr'))
  flow.addText(text, { style: { size }, canvasFont: '', lineHeight: 0 })
  return flow.lines.map(line =>
    line.runs
      .map(run => run.text)
      .join('')
      .trimEnd(),
  )
}

/** The text in lines no wider than that, in the font that is set; its size only helps to find the ends sooner. */
export function wrapText(context: TextContext, text: string, width: number, size = 50): string[] {
  return text.split(/\r?\n/).flatMap(paragraph => wrapParagraph(context, paragraph, width, size))
}

const directionOf = (paragraph: string) => (startsRightToLeft(paragraph) ? 'rtl' : 'ltr')

/**
 * Leaves its font set on the context. The height is a whole number of equal lines.
 */
export function measureText(
  context: TextContext,
  text: string,
  size: number,
  weight: string,
  width: number,
  style: PageTextStyle = {},
): TextBlock {
  if (!text) return emptyBlock(size, weight)
  const family = slideFontFamily(style.font)
  context.font = `${weight} ${size}px ${family}`
  const lines: string[] = []
  const directions: TextBlock['directions'] = []
  for (const paragraph of text.split(/\r?\n/)) {
    const wrapped = wrapParagraph(context, paragraph, width, size)
    lines.push(...wrapped)
    // Wrapped lines take the direction of their paragraph, even if a line happens to begin with
    // letters of the other direction.
    directions.push(...wrapped.map(() => directionOf(paragraph)))
  }
  // Rounded up to whole pixels: size 52 at 1.3 is 67.6 and becomes 68.
  const lineHeight = Math.ceil(size * lineHeightRatio(style))
  return { lines, directions, size, weight, family, lineHeight, height: lines.length * lineHeight }
}

/** The runs of each paragraph, without the line breaks between them. */
function splitParagraphs(runs: readonly PageTextRun[]): PageTextRun[][] {
  const paragraphs: PageTextRun[][] = [[]]
  for (const run of runs) {
    // The piece before the first break continues the current paragraph, and each later piece opens
    // a new one. A run 'a\nb' therefore ends one paragraph and begins the next, with its
    // formatting on both.
    for (const [index, text] of run.text.replaceAll('\r', '').split('\n').entries()) {
      if (index > 0) paragraphs.push([])
      // An empty piece adds no run, but its paragraph stays and becomes a blank line.
      if (text) paragraphs.at(-1)!.push({ ...run, text })
    }
  }
  return paragraphs
}

/**
 * Each paragraph gets its own flow, so that indent, marker and direction start anew; the resulting
 * lines are then gathered into one block.
 */
export function measureRichBody(
  context: TextContext,
  runs: readonly PageTextRun[],
  size: number,
  weight: string,
  width: number,
  style: PageTextStyle = {},
): TextBlock {
  if (!runs.some(run => run.text)) return emptyBlock(size, weight)
  // Measured only for its family and line height, which all lines share. It takes a space because
  // an empty text would give a line height of 0; its lines are replaced at the end.
  const block = measureText(context, ' ', size, weight, width, style)
  const { italic, underline, highlight } = style
  // Never negative and at most a third of the width, so that room for text remains.
  const indent = Math.min(width / 3, Math.max(0, style.paragraphIndent || 0))
  const richLines: RichLine[] = []
  const directions: TextBlock['directions'] = []
  let markedParagraphs = 0

  for (const paragraph of splitParagraphs(runs)) {
    const text = paragraph.map(run => run.text).join('')
    // Blank paragraphs get no marker and aren't counted, so numbering goes on after them.
    const marker = text.trim() ? listMarker(style.list, markedParagraphs) : ''
    const hang = marker ? size * markerWidth : 0
    const direction = directionOf(text)
    // The marker takes up the hang on the first line, and later lines start after it to stand
    // under the text. With indent 60 and size 40, the marker begins at 60 and the later lines at
    // 60 + 52 = 112.
    const flow = createLineFlow(context, true, isFirst => startLine(isFirst ? indent : indent + hang, width, direction))
    if (marker) {
      markedParagraphs += 1
      // The marker has the plain look of the block, whatever the formatting of the first run.
      flow.addMarker(marker, hang, { style: { size }, canvasFont: richFont(block, {}), lineHeight: 0 })
    }
    for (const run of paragraph) {
      // The style of the whole body comes first and the run overrides it, so a run with italic set
      // to false is upright in an italic body.
      const { color, ...look } = { italic, underline, highlight, ...run }
      const canvasFont = richFont(block, look)
      // Set before the text is added, because runs of one line can differ in font and each needs
      // its own widths.
      context.font = canvasFont
      const style = { size, color, underline: look.underline, highlight: look.highlight }
      flow.addText(run.text, { style, canvasFont, lineHeight: 0 })
    }
    for (const line of flow.lines) {
      const pieces = line.runs.map(({ text, advance: width, canvasFont, color, underline, highlight }) => {
        return { text, width, canvasFont, color, underline, highlight }
      })
      richLines.push({ runs: pieces, width: line.width, inset: line.start })
      directions.push(direction)
    }
  }
  // Made from the rich lines, so that lines, directions and richLines have the same length;
  // drawLines reads all three with one index.
  const lines = richLines.map(line => line.runs.map(run => run.text).join(''))
  return { ...block, lines, directions, richLines, height: lines.length * block.lineHeight }
}
