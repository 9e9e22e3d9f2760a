// What stands before a paragraph: its number, or a character.
import type { TextStyle } from '../../slides/types.ts'
import { resolvePptxColor } from './colors.ts'
import { isEmbeddedFont, pptxFontValue, symbolCharacter } from './fonts.ts'
import { type SlideReading, warn } from './reading.ts'
import { emuPerHundredthPoint } from './run-style.ts'
import { warnings } from './warnings.ts'
import { fractionAttribute, numberAttribute, textAttribute } from './xml.ts'

/** What the file says of a paragraph's bullet. */
export interface BulletLook {
  /** `buChar`, `buAutoNum`, `buBlip` or `buNone`. */
  kind?: Element
  font?: Element
  size?: Element
  color?: Element
}

/** 1 to 26 are A to Z, then AA, AB and so on. */
function toLetters(number: number): string {
  const rest = Math.floor((number - 1) / 26)
  return (rest > 0 ? toLetters(rest) : '') + String.fromCharCode(65 + ((number - 1) % 26))
}

function formatNumber(number: number, scheme: string): string {
  let text = `${number}`
  if (scheme.startsWith('alphaUc')) text = toLetters(number)
  else if (scheme.startsWith('alphaLc')) text = toLetters(number).toLowerCase()
  if (scheme.endsWith('ParenBoth')) return `(${text})`
  if (scheme.endsWith('ParenR')) return `${text})`
  return scheme.endsWith('Plain') ? text : `${text}.`
}

interface Counter {
  scheme: string
  start: number
  number: number
}

/** Counts the numbered paragraphs of one text; blank paragraphs don't take part. */
export function createNumbering(): (level: number, bullet: Element | undefined) => string | undefined {
  const counters = new Map<number, Counter>()
  return (level, bullet) => {
    for (const deeper of [...counters.keys()]) if (deeper > level) counters.delete(deeper)
    if (bullet?.localName !== 'buAutoNum') {
      counters.delete(level)
      return undefined
    }
    const scheme = textAttribute(bullet, 'type') ?? 'arabicPeriod'
    // Programs repeat the start of a list at each of its paragraphs: only another one begins anew.
    const start = Math.max(1, numberAttribute(bullet, 'startAt', 1))
    const last = counters.get(level)
    const goesOn = last?.scheme === scheme && last.start === start
    const number = goesOn ? last.number + 1 : start
    counters.set(level, { scheme, start, number })
    return formatNumber(number, scheme)
  }
}

interface BulletText {
  text: string
  /** Without one it is the paragraph's. */
  font?: string
}

function readCharacter(reading: SlideReading, { kind, font }: BulletLook): BulletText | undefined {
  const text = textAttribute(kind, 'char')
  if (!text) return undefined
  const typeface = textAttribute(font, 'typeface') ?? ''
  const code = text.codePointAt(0)!
  const replacement = symbolCharacter(typeface, code)
  if (replacement) return { text: replacement }
  if (code >= 0xe000 && code <= 0xf8ff && !isEmbeddedFont(reading, typeface)) {
    warn(reading, warnings.bulletFont)
  }
  return { text, ...(typeface && { font: pptxFontValue(reading, typeface) }) }
}

function readSize({ deck }: SlideReading, element: Element | undefined, { textSize, fontScale }: BulletPlace): number {
  return element?.localName === 'buSzPts'
    ? numberAttribute(element, 'val') * emuPerHundredthPoint * deck.scale * fontScale
    : textSize * fractionAttribute(element, 'val', 1)
}

export interface BulletPlace {
  /** The paragraph's number, when it has one. */
  number?: string
  style: TextStyle
  /** Of the first words, which the bullet follows. */
  textColor?: string
  /** Likewise, and as they are drawn. */
  textSize: number
  fontScale: number
}

export function readBullet(
  reading: SlideReading,
  look: BulletLook,
  place: BulletPlace,
): { text: string; style: TextStyle } | undefined {
  if (look.kind?.localName === 'buBlip') {
    warn(reading, warnings.bulletPicture)
    return undefined
  }
  const { number, style, textColor } = place
  const ownNumber = number ? { text: number } : undefined
  const bullet: BulletText | undefined = look.kind?.localName === 'buChar' ? readCharacter(reading, look) : ownNumber
  if (!bullet) return undefined
  const { text, font } = bullet
  const color = resolvePptxColor(reading, look.color, textColor ?? style.color)
  const size = Math.max(1, readSize(reading, look.size, place))
  return { text, style: { ...style, ...(font && { font }), color, size } }
}
