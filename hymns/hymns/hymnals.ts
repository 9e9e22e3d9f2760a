// The fixed hymnals and their titles.

/** Titles in simplified Chinese. */
export const hymnBooks: Readonly<Record<string, string>> = {
  new: '赞美诗（新编）',
  supplement: '赞美诗（新编）补充本',
  choruses: '赞美短歌（新编）',
  praise1218: '赞美诗歌1218首',
  canaan: '迦南诗选',
  yage: '雅歌（700首）',
  custom: '自建诗歌',
}

/** The hymnals that ship with the program, in their order. */
export const localScoreBooks = ['new', 'supplement', 'choruses', 'praise1218', 'canaan', 'yage'] as const
