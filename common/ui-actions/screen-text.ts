/**
 * A text as the screens draw it. Chinese faces give the apostrophe the width of a character, since it is their closing
 * quotation mark too; between Latin letters the letter of the same form takes its place.
 */
export const screenText = (text: string): string =>
  text.replace(/(?<=\p{Script=Latin})’(?=\p{Script=Latin})/gu, '\u02bc')
