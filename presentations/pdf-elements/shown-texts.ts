// The texts that the operations of a PDF page show, and how: the texts that the renderer reads don't tell their colours.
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

/** Between the letters lie numbers that set their distances. */
const readLetters = (values: unknown) =>
  (values as unknown[])
    .flat()
    .map(value => (value as { unicode?: string } | null)?.unicode ?? '')
    .join('')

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
): ShownText[] {
  const saving = new Set<number>([codes.save, codes.paintFormXObjectBegin])
  const restoring = new Set<number>([codes.restore, codes.endGroup, codes.paintFormXObjectEnd])
  const showing = new Set<number>(textCodes(codes))
  const texts: ShownText[] = []
  let state = { color: defaultColor, mode: 0, isTransparent: false, isMask: false }
  const saved: (typeof state)[] = []
  for (const [index, code] of fnArray.entries()) {
    const values = argsArray[index]
    if (saving.has(code)) saved.push(state)
    else if (code === codes.beginGroup) {
      saved.push(state)
      state = { ...state, isMask: state.isMask || isMaskGroup(values) }
    } else if (restoring.has(code)) state = saved.pop() ?? state
    else if (code === codes.setTextRenderingMode) state = { ...state, mode: (values as [number])[0] }
    else if (code === codes.setFillRGBColor) state = { ...state, color: (values as [string])[0] }
    else if (code === codes.setGState) state = { ...state, isTransparent: isTransparent(values) ?? state.isTransparent }
    else if (showing.has(code) && !state.isMask) {
      const letters = readLetters(values)
      const text = withoutBlanks(letters)
      const isSymbol = /[\p{Private_Use}\p{Control}]/u.test(letters)
      const { color } = state
      const mode = state.isTransparent ? state.mode | invisibleMode : state.mode
      const isBackground = isSymbol || boxes.isEmpty(index)
      if (text || isSymbol) texts.push({ index, text, color, mode, isBackground })
    }
  }
  return texts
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
