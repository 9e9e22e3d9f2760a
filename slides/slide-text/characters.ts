// Where the characters of a text end, as a reader sees them: letters with their marks, Korean syllables in
// parts and joined emoji are one character each.

/** Latin, Chinese, kana and whole Korean syllables: every code unit is a character, without a look at the rest. */
const plainText =
  /^[\t\n -~\xa0-\u02ff\u2010-\u2027\u2030-\u205e\u3000-\u3029\u3030-\u3098\u309b-\u9fff\uac00-\ud7a3\uff00-\uff9d]*$/

let segmenter: Intl.Segmenter | undefined

/** The end of each character, in code units. */
export function characterEnds(text: string): number[] {
  if (plainText.test(text)) return Array.from(text, (_, index) => index + 1)
  segmenter ??= new Intl.Segmenter()
  return Array.from(segmenter.segment(text), ({ index, segment }) => index + segment.length)
}

export function splitCharacters(text: string): string[] {
  let start = 0
  return characterEnds(text).map(end => {
    const character = text.slice(start, end)
    start = end
    return character
  })
}

const rightToLeft = /^[^\p{L}]*[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/u

/** The direction in which a text reads, by its first letter. */
export function startsRightToLeft(text: string): boolean {
  return rightToLeft.test(text)
}
