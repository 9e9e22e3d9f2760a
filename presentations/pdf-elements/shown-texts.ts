// The texts that a PDF page's operations show, and how: the texts that the renderer reads don't tell their colours.
import { type OperationCodes, type OperationList, textCodes } from './layers.ts'

export interface ShownText {
  /** Without blanks: the texts of the renderer have others. */
  text: string
  color: string
  mode: number
}

export interface ShownTexts {
  texts: readonly ShownText[]
  /** Operations whose letters cut out what is painted after them. */
  clips: ReadonlySet<number>
}

const defaultColor = '#20253b'

/** From here on letters draw nothing, or cut out what is painted after them. */
const firstSpecialMode = 3
const clippingMode = 4

/** Such as the text that a scanner has recognised, lying on its picture. */
export const isInvisible = ({ mode }: ShownText) => (mode & 3) === 3

const withoutBlanks = (text: string) => text.normalize('NFKC').replaceAll(/\s/g, '')

/** Between the letters lie numbers that set their distances. */
function shownLetters(values: unknown): string {
  const letters = (values as unknown[]).flat().map(value => (value as { unicode?: string } | null)?.unicode ?? '')
  return withoutBlanks(letters.join(''))
}

export function readShownTexts({ fnArray, argsArray }: OperationList, codes: OperationCodes): ShownTexts {
  const saving = new Set<number>([codes.save, codes.beginGroup, codes.paintFormXObjectBegin])
  const restoring = new Set<number>([codes.restore, codes.endGroup, codes.paintFormXObjectEnd])
  const showing = new Set<number>(textCodes(codes))
  const texts: ShownText[] = []
  const clips = new Set<number>()
  const saved: { color: string; mode: number }[] = []
  let state = { color: defaultColor, mode: 0 }
  for (const [index, code] of fnArray.entries()) {
    const values = argsArray[index]
    if (saving.has(code)) saved.push(state)
    else if (restoring.has(code)) state = saved.pop() ?? state
    else if (code === codes.setTextRenderingMode) state = { ...state, mode: (values as [number])[0] }
    else if (code === codes.setFillRGBColor) state = { ...state, color: (values as [string])[0] }
    else if (showing.has(code)) {
      const text = shownLetters(values)
      if (text) texts.push({ text, ...state })
      if (state.mode >= clippingMode) clips.add(index)
    }
  }
  return { texts, clips }
}

/** Tells the colour of each text, when asked in the order of the page; nothing for one that is no plain letters. */
export function colorFinder(shown: readonly ShownText[]): (text: string) => string | undefined {
  const joined = shown.map(({ text }) => text).join('')
  const owners = shown.flatMap(owner => Array.from({ length: owner.text.length }, () => owner))
  const isPlain = (place: number) => owners[place]!.mode < firstSpecialMode
  let end = 0
  return text => {
    const word = withoutBlanks(text)
    // The same word may stand on the page in several colours, so the search goes on behind the text before.
    let place = joined.indexOf(word, end)
    if (place < 0) place = joined.indexOf(word)
    if (place < 0) return defaultColor
    end = place + word.length
    if (!isPlain(place)) place = joined.indexOf(word)
    while (place >= 0 && !isPlain(place)) place = joined.indexOf(word, place + 1)
    return owners[place]?.color
  }
}
