// Hyphens that a page draws, but the renderer leaves out of its texts, since the PDF calls them soft.

/** Many fonts have one glyph for both hyphens, and the PDF then names the soft one. */
export const softHyphen = '\u00ad'
/** Whether the character is no letter, but a hyphen or a blank beside one. */
export const isGap = (character = '') => /[\s\u00ad]/.test(character)

/** But for the blanks beside hyphens. */
export const withoutBlanks = (text: string) =>
  text.normalize('NFKC').replaceAll(/[\s\u00ad]+/g, gap => (gap.includes(softHyphen) ? gap : ''))

export interface HyphenedText {
  text: string
  /** What the hyphens add to its width, and how far it begins before its first letter, as shares of its size. */
  width: number
  indent: number
}

/** Of a hyphen or a blank, as a share of the size. */
const gapWidth = 0.3

/** Puts the hyphens back that the renderer has left out of a text; `shown` has them. */
export function addHyphens(text: string, shown: string): HyphenedText {
  const gaps = shown.split(/[^\s\u00ad]/)
  const [opening = '', closing = ''] = [gaps[0], gaps.at(-1)]
  let letter = 0
  const written = text.trimEnd().replaceAll(/(\s*)(\S)/gu, (_, blanks: string, character: string) => {
    const gap = gaps[letter] || blanks
    letter += withoutBlanks(character).length
    return gap + character
  })
  const inner = gaps.slice(1, -1).join('').replaceAll(/\s/g, '')
  return {
    text: (written + closing).replaceAll(softHyphen, '-'),
    width: (opening + inner + closing).length * gapWidth,
    indent: opening.replaceAll(softHyphen, '').length * gapWidth,
  }
}
