// Cuts a row of text into the tokens that stay together on a line: words, numbers, and characters of scripts that
// need no spaces, each with its marks.
import { characterEnds } from './characters.ts'

/** These scripts break between any two characters. */
const unspaced = ['Han', 'Hiragana', 'Katakana', 'Hangul', 'Bopomofo', 'Thai', 'Lao', 'Khmer', 'Myanmar']
const letter = `[[\\p{L}\\p{M}\\p{N}]--[${unspaced.map(script => `\\p{Script=${script}}`).join('')}]]`
/** Such as those in “don’t”, “1,234.50” and “word(s)”. */
const innerMark = '[\\u0021-\\u002f\\u003a-\\u0040_~’]'
const openingMark = `[\\p{Ps}\\p{Pi}\\p{Sc}"'#@\\-¿¡]`
const closingMark = '[\\p{Pe}\\p{Pf}\\p{Pd}\\p{Po}]'
const unit = `(?:${letter}+(?:${innerMark}+${letter}+)*|\\S)`
/** Straight quotes may open and close, so they hold on to both neighbours. */
const quoted = `(?:${closingMark}*["']${unit})*`

const token = new RegExp(`\\t|[^\\S\\t\\r\\n]+|${openingMark}*${unit}${quoted}${closingMark}*|\\s`, 'gv')

/** The end of each token, in code units. */
export function tokenEnds(row: string): number[] {
  const ends = Array.from(row.matchAll(token), match => match.index + match[0].length)
  const characters = characterEnds(row)
  // Each code unit is a character, so no token can end inside one.
  if (characters.length === row.length) return ends
  const whole = new Set(characters)
  return ends.filter(end => whole.has(end))
}
