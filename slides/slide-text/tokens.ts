// Cuts a row of imported text into the tokens that stay together on a line.
import { characterEnds } from './characters.ts'

const closingMarks = '、。，．！？：；）】》」』”’'
const wordMarks = `,.;:!?%％${closingMarks}`
const wordLetter = '[\\p{Script=Latin}\\p{M}\\d]'

const token = new RegExp(
  [
    '\\t',
    '[^\\S\\t\\r\\n]+',
    `[\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}\\p{Script=Hangul}][${closingMarks}]*`,
    `(?:\\p{Sc}?\\d{1,3}(?:,\\d{3})+(?!\\d)(?:\\.\\d+)?|${wordLetter}+(?:[.'’_-]${wordLetter}+)*)[${wordMarks}]*`,
    // Letters that join change their shapes where a word is cut.
    `\\p{Script_Extensions=Arabic}+[${wordMarks}]*`,
    '.',
  ].join('|'),
  'gsu',
)

/** The end of each token, in code units. */
export function tokenEnds(row: string): number[] {
  const ends = Array.from(row.matchAll(token), match => match.index + match[0].length)
  const characters = characterEnds(row)
  // Each code unit is a character, so no token can end inside one.
  if (characters.length === row.length) return ends
  const whole = new Set(characters)
  return ends.filter(end => whole.has(end))
}
