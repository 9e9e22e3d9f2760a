const betweenLetters = /(?<=\p{Script=Latin})’(?=\p{Script=Latin})/gu
const besideLetter = /(?<=\p{Script=Latin})’|’(?=\p{Script=Latin})/gu

/**
 * A text as the screens draw it. Chinese faces give the apostrophe the width of a character, since it is their closing
 * quotation mark too; in Latin words the letter of the same form takes its place. Where a quotation has been opened, only
 * a mark between two letters is surely none of its end.
 */
export const screenText = (text: string): string =>
  text.replace(text.includes('‘') ? betweenLetters : besideLetter, '\u02bc')
