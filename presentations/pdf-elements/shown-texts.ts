// The texts that the operations of a PDF page show, and how: the texts that the renderer reads don't tell their colours.
import type { PDFPageProxy } from 'pdfjs-dist'
import { findGlyphNumbers, type GlyphNumbers } from './glyph-numbers.ts'
import { addHyphens, type HyphenedText, isGap, softHyphen, withoutBlanks } from './hyphens.ts'
import { isMaskGroup, type OperationBoxes, type OperationCodes, type OperationList, textCodes } from './layers.ts'

export interface ShownText {
  /** Of the operation. */
  index: number
  /** Without blanks, as the texts of the renderer have others; but with hyphens that these leave out. */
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

interface Letter {
  unicode: string
  originalCharCode: number
  width: number
  /** Whether there is anything to draw. */
  isInFont: boolean
}

const isLetter = (part: unknown): part is Letter => Boolean((part as Letter | null)?.unicode)

/** The renderer takes a letter's code for its character when the font has no map to characters. */
const isOwnCode = ({ unicode, originalCharCode }: Letter) => unicode === String.fromCharCode(originalCharCode)

/** Marks are no letters, but for hyphens that are drawn. Between the parts lie numbers that draw them nearer. */
function readCharacter(part: unknown, index: number, parts: readonly unknown[]): string {
  if (!isLetter(part)) return ''
  const { unicode, width, isInFont } = part
  if (!/^\p{Cf}+$/u.test(unicode)) return unicode
  // Where no line ends, a soft hyphen takes no room.
  const takesRoom = !(Number(parts[index + 1]) > width / 2)
  return unicode === softHyphen && isInFont && takesRoom ? softHyphen : ''
}

/** Whether a change of settings makes fillings fully transparent; nothing when it leaves that alone. */
function isTransparent(values: unknown): boolean | undefined {
  const [settings] = values as [[name: string, value: unknown][]]
  const opacity = settings.findLast(([name]) => name === 'ca')
  return opacity && opacity[1] === 0
}

/** What follows a text without a place of its own stands at its end, and would move if that text left the background. */
function keepPlaces(texts: readonly ShownText[], placed: ReadonlySet<number>, boxes: OperationBoxes): void {
  let isHeld = false
  for (const text of texts.toReversed()) {
    text.isBackground ||= isHeld
    isHeld = !placed.has(text.index) && (isHeld || (text.isBackground && !boxes.isEmpty(text.index)))
  }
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
  const placing = new Set<number>([
    codes.beginText,
    codes.moveText,
    codes.setLeadingMoveText,
    codes.setTextMatrix,
    codes.nextLine,
  ])
  const texts: ShownText[] = []
  /** The texts that have a place of their own. */
  const placed = new Set<number>()
  let isPlaced = true
  const numbers = new Map<string, GlyphNumbers>()
  const numbersOf = (font: string) => {
    const known = numbers.get(font) ?? findGlyphNumbers(fonts.has(font) ? fonts.get(font) : {})
    numbers.set(font, known)
    return known
  }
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
    else if (placing.has(code)) isPlaced = true
    else if (code === codes.setFont) state = { ...state, font: (values as [string])[0] }
    else if (code === codes.setFillRGBColor) state = { ...state, color: (values as [string])[0] }
    else if (code === codes.setGState) state = { ...state, isTransparent: isTransparent(values) ?? state.isTransparent }
    else if (showing.has(code) && !state.isMask) {
      const { color, font } = state
      const parts = (values as unknown[]).flat()
      const numbered = parts.filter(
        part => isLetter(part) && isOwnCode(part) && numbersOf(font).has(part.originalCharCode),
      )
      const unreadFont = numbered.length > 0 && numbersOf(font).isNameless ? font : undefined
      const characters = parts.map(readCharacter).join('')
      const isSymbol = numbered.length > 0 || /[\p{Private_Use}\p{Control}]/u.test(characters)
      const text = unreadFont ? '' : withoutBlanks(characters)
      const mode = state.isTransparent ? state.mode | invisibleMode : state.mode
      const isBackground = isSymbol || boxes.isEmpty(index)
      if (!text && !isSymbol) continue
      texts.push({ index, text, color, mode, isBackground, unreadFont })
      if (isPlaced) placed.add(index)
      isPlaced = false
    }
  }
  keepPlaces(texts, placed, boxes)
  return texts
}

/** Such as the bullet of a list: it stays in the background unless the letters around it become an object. */
export const isLooseHyphen = ({ text }: ShownText) => text !== '' && [...text].every(isGap)

const isRightToLeft = (text: string) => /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/.test(text)

/** Where the word stands in the text. Operations show words that are read from right to left in another order. */
function findWord(text: string, word: string, from: number): number {
  if (!isRightToLeft(word)) return text.indexOf(word, from)
  // Counted on from letter to letter: sorted anew at each, a word that a long page lacks would hold the console.
  /** How many more of each letter the word has than the place that is looked at. */
  const missing = new Map<string, number>()
  let unequal = 0
  function count(letter: string, change: number): void {
    const former = missing.get(letter) ?? 0
    missing.set(letter, former + change)
    if (former === 0) unequal++
    else if (former + change === 0) unequal--
  }
  for (const letter of word.split('')) count(letter, 1)
  for (let end = from; end < text.length; end++) {
    const start = end - word.length + 1
    count(text[end]!, -1)
    if (start > from) count(text[start - 1]!, 1)
    if (unequal === 0) return start
  }
  return -1
}

export interface FoundLetters {
  /** The operation that shows each letter. */
  letters: readonly ShownText[]
  /** Only of a text with hyphens that the renderer leaves out. */
  hyphened?: HyphenedText
  /** The text itself is invisible; these letters show the same words elsewhere on the page. */
  areElsewhere?: true
}

/** Tells for each text which operations show its letters, when asked in the order of the page. */
export function letterFinder(shown: readonly ShownText[]): (text: string) => FoundLetters {
  const joined = shown.map(({ text }) => text).join('')
  const owners = shown.flatMap(owner => Array.from({ length: owner.text.length }, () => owner))
  const places = [...owners.keys()].filter(place => !isGap(joined[place]))
  const letters = places.map(place => joined[place]).join('')

  /** Hyphens at its ends belong to the text that shares their operation, and between two texts to the first. */
  function take(text: string, first: number, length: number): FoundLetters {
    const opening = places[first]!
    let [start, end] = [opening, places[first + length - 1]! + 1]
    while (isGap(joined[end]) && owners[end] === owners[end - 1]) end++
    while (isGap(joined[start - 1]) && owners[start - 1] === owners[opening]) start--
    if (owners[start - 1] === owners[opening]) start = opening
    const letters = owners.slice(start, end)
    const characters = joined.slice(start, end)
    if (!characters.includes(softHyphen)) return { letters }
    // Nobody knows their places among words in another order.
    if (isRightToLeft(text)) return { letters: letters.map(letter => ({ ...letter, isBackground: true })) }
    return { letters, hyphened: addHyphens(text, characters) }
  }

  let end = 0
  return text => {
    const word = withoutBlanks(text)
    // The same word may stand on the page in several colours, so the search goes on behind the text before.
    let place = findWord(letters, word, end)
    if (place < 0) place = findWord(letters, word, 0)
    if (place < 0) return { letters: [] }
    end = place + word.length
    const found = take(text, place, word.length)
    if (!isInvisible(found.letters[0]!)) return found
    // A recognised text may also be shown elsewhere, and looks as it does there.
    for (place = findWord(letters, word, 0); place >= 0; place = findWord(letters, word, place + 1)) {
      if (!isInvisible(owners[places[place]!]!)) return { ...take(text, place, word.length), areElsewhere: true }
    }
    return found
  }
}
