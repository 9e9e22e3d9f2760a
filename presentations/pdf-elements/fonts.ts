// Reads what a font is called from the name that a PDF gives it, such as "ABCDEF+OpenSans-BoldItalic".

export interface PdfFont {
  family: string
  isBold: boolean
  isItalic: boolean
}

const subset = /^[A-Z]{6}\+/
const style =
  /[-, ](?:(?:thin|extra|ultra|semi|demi|light|regu(?:lar)?|roman|book|normal|medi(?:um)?|bold|heavy|black|ital(?:ic)?|it|oblique|mt)-?)+$/i
/** Endings of the kind that only file names have. */
const fileEnding = /(?<=TimesNewRoman|CourierNew)PS(?:MT)?$|(?<=Arial|CourierNew)MT$/
/** Some names are written in one. */
const syllables = /\b(Sim|Deng|Fang|Kai|Ping|Ya|Jheng|Deja) (Sun|Hei|Xian|Song|Ti|Fang|Vu)\b/g

/** Names in files have no blanks, but computers know their fonts with them. */
const withBlanks = (name: string) =>
  name
    .replaceAll(/(?<=[a-z])(?=[A-Z])/g, ' ')
    .replaceAll(syllables, '$1$2')
    .replace(/CJK(sc|tc|hk|jp|kr)$/, (_, region: string) => `CJK ${region.toUpperCase()}`)

export function readFont(name: string): PdfFont {
  const full = name.replace(subset, '')
  return {
    family: withBlanks(full.replace(style, '').replace(fileEnding, '')),
    isBold: /bold/i.test(full),
    isItalic: /ital|oblique|-it$/i.test(full),
  }
}
