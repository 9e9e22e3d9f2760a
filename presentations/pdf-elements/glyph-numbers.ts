// Fonts in a PDF may not say which characters their letters are. The renderer then takes a letter's code for its
// character, though it is only the number of a glyph, and words turn into signs of all scripts.

/** What the renderer tells of a font, with `fontExtraProperties`. */
export interface PdfFont {
  composite?: boolean
  /** The font file as the renderer has written it anew, unless the PDF has none. */
  data?: Uint8Array
  /** Its characters in that file by the codes in the PDF; only glyphs that draw something. */
  toFontChar?: Map<number, number>
}

export interface GlyphNumbers {
  /** The font names none of its letters. */
  isNameless: boolean
  has(code: number): boolean
}

const none: GlyphNumbers = { isNameless: false, has: () => false }
const lastCode = 0xffff
const firstCharacter = 0x20
const cmapTag = 0x636d6170
const isPrivate = (code: number) => code >= 0xe000 && code <= 0xf8ff

/** The glyphs of a font file by their characters: those of `toFontChar`, and those that the PDF names. */
function readGlyphs(file: Uint8Array): Map<number, number> | undefined {
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength)
  const entries = Array.from({ length: view.getUint16(4) }, (_, index) => 12 + 16 * index)
  const entry = entries.find(place => place < view.byteLength - 12 && view.getUint32(place) === cmapTag)
  // What the renderer could not write anew stays as it was in the PDF.
  if (entry === undefined) return undefined
  const cmap = view.getUint32(entry + 8)
  // The last table is the one with all characters.
  const table = cmap + view.getUint32(cmap + 8 * view.getUint16(cmap + 2))
  const glyphs = new Map<number, number>()
  if (view.getUint16(table) === 12) {
    for (let group = table + 16; group < table + view.getUint32(table + 4); group += 12) {
      const first = view.getUint32(group)
      const glyph = view.getUint32(group + 8)
      for (let code = first; code <= view.getUint32(group + 4); code++) glyphs.set(code, glyph + code - first)
    }
    return glyphs
  }
  const length = view.getUint16(table + 6)
  for (let end = table + 14; end < table + 14 + length; end += 2) {
    const start = end + length + 2
    const first = view.getUint16(start)
    const delta = view.getUint16(start + length)
    const places = start + 2 * length
    const offset = view.getUint16(places)
    for (let code = first; code <= view.getUint16(end); code++) {
      const glyph = offset ? view.getUint16(places + offset + 2 * (code - first)) : code
      glyphs.set(code, (glyph + delta) & lastCode)
    }
  }
  return glyphs
}

/**
 * Whether codes of which several share a glyph are numbers. Characters may share them, too, above all the one for what
 * is missing. But they don't number their glyphs, and nothing else is drawn for a control character.
 */
function areNumbers(codes: readonly number[], glyphOf: (code: number) => number | undefined): boolean {
  const drawn = codes.filter(code => glyphOf(code) !== glyphOf(0))
  return drawn.some(code => code < firstCharacter) || drawn.map(glyphOf).every(glyph => glyphOf(glyph!) === glyph)
}

/** The codes of a font that are no characters. */
export function findGlyphNumbers({ composite, data, toFontChar }: PdfFont): GlyphNumbers {
  // Codes that are characters may come with a table of all codes; no font has so many glyphs.
  if (!composite || !toFontChar || toFontChar.has(lastCode)) return none
  const glyphs = data && readGlyphs(data)
  const codes = [...toFontChar.keys()]
  const glyphOf = (code: number) => glyphs?.get(toFontChar.get(code)!)
  // Only numbers begin with 0, the glyph for what is missing. Some programs leave that one out.
  if (!toFontChar.has(0) && !codes.every(code => glyphOf(code) === code)) return none
  const isCharacter = (code: number) => (glyphs ? glyphs.get(code) === glyphOf(code) : toFontChar.get(code) === code)
  const isOwnName = (code: number) => code === 0 || isPrivate(code) || isCharacter(code)
  // Of several codes for one glyph, the renderer names the first alone.
  const named = new Set(glyphs && codes.filter(isCharacter).map(glyphOf))
  // Without names each number stands for the character of the same number.
  const isNameless =
    codes.every(isOwnName) ||
    (codes.every(code => isOwnName(code) || named.has(glyphOf(code))) && areNumbers(codes, glyphOf))
  return { isNameless, has: code => isNameless || (toFontChar.has(code) && !isCharacter(code)) }
}
