// The texts that the operations of a PDF page show, and how: the texts that the renderer reads don't tell their colours.
import type { PDFPageProxy } from 'pdfjs-dist'
import { isMaskGroup, type OperationBoxes, type OperationCodes, type OperationList, textCodes } from './layers.ts'

export interface ShownText {
  /** Of the operation. */
  index: number
  /** Without blanks: the texts of the renderer have others. */
  text: string
  color: string
  /** 3 draws nothing, and 7 only cuts out what is painted after it. */
  mode: number
  /** Can't become an object: signs that only their own font has, such as bullets, and what lies on a hidden layer. */
  isBackground: boolean
  /** The font, when it doesn't tell which characters its letters are. */
  unreadFont?: string
}

export const defaultColor = '#20253b'
const invisibleMode = 3
const clippingMode = 4

/** Such as the text that a scanner has recognised, lying on its picture. */
export const isInvisible = ({ mode }: ShownText) => (mode & invisibleMode) === invisibleMode

/** The letters cut out what is painted after them. */
export const isClip = ({ mode }: ShownText) => mode >= clippingMode

/** Plain letters, which an object can show as well. */
export const isPlain = ({ mode, isBackground }: ShownText) => mode < invisibleMode && !isBackground

const withoutBlanks = (text: string) => text.normalize('NFKC').replaceAll(/\s/g, '')

interface Letter {
  unicode: string
  originalCharCode: number
}

/** Between the letters lie numbers that set their distances. */
const readLetters = (values: unknown) =>
  (values as unknown[]).flat().filter((value): value is Letter => Boolean((value as Letter | null)?.unicode))

/** The renderer takes a letter's code for its character when the font has no map to characters. */
const isOwnCode = ({ unicode, originalCharCode }: Letter) => unicode === String.fromCharCode(originalCharCode)

/**
 * Whether the codes of an embedded font only number its glyphs. Then 0 has one, for what is missing, and 65535 has none,
 * as no font has so many. Codes that are characters leave out both, or come with a table of all codes.
 */
function numbersGlyphs(fonts: PDFPageProxy['commonObjs'], name: string): boolean {
  if (!fonts.has(name)) return false
  const { composite, toFontChar } = fonts.get(name) as { composite?: boolean; toFontChar?: Map<number, unknown> }
  return Boolean(composite && toFontChar?.has(0) && !toFontChar.has(0xffff))
}

/** Whether a change of settings makes fillings fully transparent; nothing when it leaves that alone. */
function isTransparent(values: unknown): boolean | undefined {
  const [settings] = values as [[name: string, value: unknown][]]
  const opacity = settings.findLast(([name]) => name === 'ca')
  return opacity && opacity[1] === 0
}

/** Without those of masks, which the renderer doesn't count as texts either. */
export function readShownTexts(
  { fnArray, argsArray }: OperationList,
  boxes: OperationBoxes,
  codes: OperationCodes,
  fonts: PDFPageProxy['commonObjs'],
): ShownText[] {
  const saving = new Set<number>([codes.save, codes.paintFormXObjectBegin])
  const restoring = new Set<number>([codes.restore, codes.endGroup, codes.paintFormXObjectEnd])
  const showing = new Set<number>(textCodes(codes))
  const texts: (ShownText & { font: string; isBlank: boolean })[] = []
  const readFonts = new Set<string>()
  let state = { color: defaultColor, mode: 0, isTransparent: false, isMask: false, font: '' }
  const saved: (typeof state)[] = []
  for (const [index, code] of fnArray.entries()) {
    const values = argsArray[index]
    if (saving.has(code)) saved.push(state)
    else if (code === codes.beginGroup) {
      saved.push(state)
      state = { ...state, isMask: state.isMask || isMaskGroup(values) }
    } else if (restoring.has(code)) state = saved.pop() ?? state
    else if (code === codes.setTextRenderingMode) state = { ...state, mode: (values as [number])[0] }
    else if (code === codes.setFont) state = { ...state, font: (values as [string])[0] }
    else if (code === codes.setFillRGBColor) state = { ...state, color: (values as [string])[0] }
    else if (code === codes.setGState) state = { ...state, isTransparent: isTransparent(values) ?? state.isTransparent }
    else if (showing.has(code) && !state.isMask) {
      const letters = readLetters(values)
      if (!letters.every(isOwnCode)) readFonts.add(state.font)
      const characters = letters.map(({ unicode }) => unicode).join('')
      const text = withoutBlanks(characters)
      const isSymbol = /[\p{Private_Use}\p{Control}]/u.test(characters)
      const { color, font } = state
      const mode = state.isTransparent ? state.mode | invisibleMode : state.mode
      const isBackground = isSymbol || boxes.isEmpty(index)
      texts.push({ index, text, color, mode, isBackground, font, isBlank: !text && !isSymbol })
    }
  }
  const isUnread = (font: string) => !readFonts.has(font) && numbersGlyphs(fonts, font)
  const unreadFonts = new Set(texts.map(({ font }) => font).filter(isUnread))
  return texts.flatMap(({ font, isBlank, ...text }): ShownText[] => {
    if (unreadFonts.has(font)) return [{ ...text, text: '', isBackground: true, unreadFont: font }]
    return isBlank ? [] : [text]
  })
}

export interface FoundLetters {
  /** The operation that shows each letter. */
  letters: readonly ShownText[]
  /** The text itself is invisible; these letters show the same words elsewhere on the page. */
  areElsewhere?: true
}

/** Tells for each text which operations show its letters, when asked in the order of the page. */
export function letterFinder(shown: readonly ShownText[]): (text: string) => FoundLetters {
  const joined = shown.map(({ text }) => text).join('')
  const owners = shown.flatMap(owner => Array.from({ length: owner.text.length }, () => owner))
  let end = 0
  return text => {
    const word = withoutBlanks(text)
    // The same word may stand on the page in several colours, so the search goes on behind the text before.
    let place = joined.indexOf(word, end)
    if (place < 0) place = joined.indexOf(word)
    if (place < 0) return { letters: [] }
    end = place + word.length
    const letters = owners.slice(place, end)
    if (!isInvisible(letters[0]!)) return { letters }
    // A recognised text may also be shown elsewhere, and looks as it does there.
    for (place = joined.indexOf(word); place >= 0; place = joined.indexOf(word, place + 1)) {
      if (isInvisible(owners[place]!)) continue
      return { letters: owners.slice(place, place + word.length), areElsewhere: true }
    }
    return { letters }
  }
}
