// Reads a melody, finds the notes that take a syllable, and writes it out with beams over each beat.

interface Note {
  /** Accidental, letter and octave as ABC notation has them; `z` is a rest. */
  pitch: string
  /** In parts of a whole note. */
  length: number
  opensSlur: boolean
  closesSlur: boolean
  /** Held on into the next note. */
  isTied: boolean
  /** False for rests and for the further notes of a slur or tie. */
  takesSyllable: boolean
}

export type Sign = Note | '|'

const signPattern = /\||(\(?)([_^=]?[A-Ga-gz])(\d*)(\/?)(>?)(-?)(\)?)/y

/** Notes and bar lines of one sung line. */
export function readMelody(text: string, unit: number): Sign[] {
  const signs: Sign[] = []
  let isHeld = false
  let isInSlur = false
  let factor = 1
  signPattern.lastIndex = 0
  while (signPattern.lastIndex < text.length) {
    const match = signPattern.exec(text)
    if (!match) throw new Error(`Unknown sign in the melody ${text}`)
    const [sign, opens, pitch = '', times, half, isDotted, tie, closes] = match
    if (sign === '|') {
      signs.push('|')
      continue
    }
    signs.push({
      pitch,
      length: unit * Number(times || 1) * (half ? 0.5 : 1) * (isDotted ? 1.5 : factor),
      opensSlur: Boolean(opens),
      closesSlur: Boolean(closes),
      isTied: Boolean(tie),
      takesSyllable: pitch !== 'z' && !isHeld && !isInSlur,
    })
    factor = isDotted ? 0.5 : 1
    isHeld = Boolean(tie)
    isInSlur = !closes && (isInSlur || Boolean(opens))
  }
  return signs
}

/** A length for ABC notation with the unit 1/16, in which all of them are whole numbers. */
const sixteenths = (length: number): number => length * 16

export const abcUnit = '1/16'

/**
 * Writes the lines of one melody. Beams end where a blank stands, so each beat gets one; a first bar that is
 * not full ends on its last beat.
 */
export function writeMelody(lines: Sign[][], metre: string): string[] {
  const [top = 4, bottom = 4] = metre.split('/').map(Number)
  const beat = bottom === 8 ? 3 / 8 : 1 / 4
  const signs = lines.flat()
  const upbeat = signs.slice(0, signs.indexOf('|')).reduce((sum, note) => sum + (note as Note).length, 0)
  let position = top / bottom - upbeat
  return lines.map(line =>
    line
      .map(sign => {
        if (sign === '|') {
          position = 0
          return '|'
        }
        const isOnBeat = position % beat === 0
        position += sign.length
        const { pitch, length, opensSlur, closesSlur, isTied } = sign
        return `${isOnBeat ? ' ' : ''}${opensSlur ? '(' : ''}${pitch}${sixteenths(length)}${isTied ? '-' : ''}${closesSlur ? ')' : ''}`
      })
      .join(''),
  )
}
