// Names of fonts as records hold them, and characters of symbol fonts as ordinary ones.
import { catalogFonts, symbolFonts } from './font-names.ts'
import type { SlideReading } from './reading.ts'
import { childOf, childrenOf, textAttribute } from './xml.ts'

const noFont = 'system-ui'

/** Themes often leave the East Asian font open and name one for each script. */
function themeFont({ fontScheme }: SlideReading, name: string, isEastAsian: boolean): string {
  const fonts = childOf(fontScheme, name.startsWith('+mj') ? 'majorFont' : 'minorFont')
  const simplified = childrenOf(fonts, 'font').find(font => font.getAttribute('script') === 'Hans')
  const eastAsian = [childOf(fonts, 'ea'), simplified]
  const candidates = [...(isEastAsian ? eastAsian : []), childOf(fonts, 'latin')]
  const typeface = candidates.map(font => textAttribute(font, 'typeface')).find(Boolean) ?? noFont
  return typeface.startsWith('+') ? noFont : typeface
}

/** Whether the file brings a font of that name. */
export const isEmbeddedFont = ({ deck }: SlideReading, name: string): boolean =>
  deck.embeddedFonts.has(name.trim().toLowerCase())

/** Remembers on the way which of the file's own fonts the page needs. */
export function pptxFontValue(reading: SlideReading, typeface: string, isEastAsian = false): string {
  const name = typeface.startsWith('+') ? themeFont(reading, typeface, isEastAsian) : typeface
  const embedded = reading.deck.embeddedFonts.get(name.toLowerCase())
  if (embedded) {
    reading.usedFonts.add(embedded)
    return embedded.id
  }
  return catalogFonts.get(name) ?? `family:${name}`
}

export const isSymbolFont = (font: string): boolean => symbolFonts.has(font.trim().toLowerCase())

/** Files write such characters with their code in the font, or moved into a range for private use. */
export function symbolCharacter(font: string, code: number): string | undefined {
  const isPrivate = code >= 0xf000 && code <= 0xf0ff
  return symbolFonts.get(font.trim().toLowerCase())?.get(isPrivate ? code - 0xf000 : code)
}
