// The words of a paragraph, run by run, with their own looks and links.
import type { TextRun, TextStyle } from '../../slides/types.ts'
import { readClickAction } from './click-action.ts'
import { schemeColorValue } from './colors.ts'
import { isEmbeddedFont, isSymbolFont, pptxFontValue, symbolCharacter } from './fonts.ts'
import type { Relationships } from './parts.ts'
import { type SlideReading, warn } from './reading.ts'
import { readRunProperties } from './run-style.ts'
import { warnings } from './warnings.ts'
import { allOf, childOf, childrenOf, textAttribute, withoutGaps } from './xml.ts'

/** Where programs put the characters of symbol fonts. */
const symbolCharacters = /[\uf000-\uf0ff]/g
/**
 * Spaces and no-break spaces are left out, so they stay as they are in words set in a symbol font.
 */
const letters = /[!-~\u00a1-\u00ff\uf000-\uf0ff]/g
/**
 * Without the `g` flag `test` keeps no position between calls. Blank text matches, too.
 */
const symbolsAlone = /^[\s\uf000-\uf0ff]*$/

/** Fields with the page's number show that of this page. */
export function runText({ slideNumber }: SlideReading, run: Element): string {
  const isNumber = run.localName === 'fld' && run.getAttribute('type') === 'slidenum'
  // Other fields, such as dates, show the text stored in the file.
  return isNumber ? slideNumber : (childOf(run, 't')?.textContent ?? '')
}

/** Whole words may be set in a symbol font, which makes a symbol of each letter. */
function replaceSymbols(
  reading: SlideReading,
  text: string,
  { latin = '', symbol = '' }: { latin?: string; symbol?: string },
): { text: string; font?: string } {
  // A symbol font for Latin text turns every letter into a symbol. A font from `sym` alone only
  // touches characters in the private range.
  const isWhole = isSymbolFont(latin)
  const font = isWhole ? latin : symbol
  if (!font) return { text }
  let isKnown = true
  const replaced = text.replace(isWhole ? letters : symbolCharacters, letter => {
    const character = symbolCharacter(font, letter.charCodeAt(0))
    // One unknown character marks the whole run, but the others are still replaced.
    if (!character) isKnown = false
    return character ?? letter
  })
  if (isKnown) return { text: replaced }
  if (!isEmbeddedFont(reading, font)) warn(reading, warnings.fontText)
  // The symbol font is kept only if nothing but private characters and gaps remains; ordinary
  // characters would come out as symbols in it.
  return { text: replaced, ...(symbolsAlone.test(replaced) && { font: pptxFontValue(reading, font) }) }
}

/** A link has the theme's colour and a line below, unless the text says otherwise. */
function readLink(reading: SlideReading, properties: readonly Element[], relationships: Relationships): TextStyle {
  const click = properties.map(element => childOf(element, 'hlinkClick')).find(Boolean)
  const action = readClickAction(reading, click, relationships)
  // A link that leads nowhere must not look like one, so the run keeps its own look.
  if (!action.slideLink && !action.webLink) return {}
  const keepsColor = allOf(click, 'linkColor', 'hlinkClr').some(element => element.getAttribute('val') === 'tx')
  const color = keepsColor ? undefined : schemeColorValue(reading, 'hlink')
  // An inherited gradient would otherwise hide the link's colour. The line below depends on `u`
  // being absent, so `u="none"` gives a link without one.
  return {
    ...action,
    ...(!keepsColor && { textGradient: undefined }),
    ...(color && { color: `#${color}` }),
    ...(!properties.some(element => element.hasAttribute('u')) && { underline: true }),
  }
}

export interface RunOptions {
  relationships: Relationships
  fontScale: number
}

export function readRuns(
  reading: SlideReading,
  paragraph: Element,
  base: TextStyle,
  { relationships, fontScale }: RunOptions,
): TextRun[] {
  const runs: TextRun[] = []
  for (const element of paragraph.children) {
    // A break carries no style and goes on to the next check, which ends its turn.
    if (element.localName === 'br') runs.push({ text: '\n' })
    if (element.localName !== 'r' && element.localName !== 'fld') continue
    const properties = childrenOf(element, 'rPr')
    const ownText = runText(reading, element)
    // The last typeface wins, in step with the reduction below, where later properties lie over
    // earlier ones.
    const fontOf = (name: string) =>
      properties.map(part => textAttribute(childOf(part, name), 'typeface')).findLast(Boolean)
    const { text, font } = replaceSymbols(reading, ownText, { latin: fontOf('latin'), symbol: fontOf('sym') })
    // This gets the file's own text, so the replaced symbols have no say in the choice between
    // Latin and East Asian fonts.
    const style = properties.reduce((below, part) => readRunProperties(reading, part, below, ownText), base)
    // The order matters: the symbol font replaces the run's own, the size is scaled once all
    // properties are in, and the link comes last so that its colour wins. A size of 20 with a font
    // scale of 0.9 becomes 18.
    runs.push({
      text,
      style: withoutGaps({
        ...style,
        ...(font && { font }),
        size: (style.size ?? 0) * fontScale,
        ...readLink(reading, properties, relationships),
      }),
    })
  }
  return runs
}
