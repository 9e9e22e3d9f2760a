// Words that are stored or stand in files, and so are the same in every interface language.

/** The label of a section that came without one. */
export const sectionLabel = (number: number): string => `第 ${number} 节`

/** Stands before the numbers of the appendix of the hymnal `new`. */
export const appendixMark = '短歌'

/** The sheet of the import template. */
export const sheetName = '诗歌资料'

/** Its columns in their order. */
export const columns = {
  book: '诗集',
  number: '首号',
  title: '歌名',
  source: '来源及印次',
  lyrics: '歌词',
  numbered: '简谱图片',
  staff: '五线谱图片',
} as const

/** The source of a hymn that was added by hand. */
export const addedHere = '本机添加'
