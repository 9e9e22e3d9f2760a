// The form of the message tables: the simplified Chinese text leads to its translations.

/** Traditional Chinese, English, Korean. */
type Translations = readonly [traditional: string, english: string, korean: string]
export type MessageRows = Readonly<Record<string, Translations>>
