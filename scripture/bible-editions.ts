// The table of Bible editions.
import type { BibleEdition } from '../common/frames/scripture.ts'

/** The page build puts in the rows of the texts that it ships; see `scripts/texts.ts`. */
declare const shippedBibleEditions: readonly BibleEdition[]

/** Titles are in the edition's own language. The digest and the stamp belong to the text that is shipped. */
export const editionRows = [
  { id: 'cuvs', title: '和合本（简体）', language: 'zh-CN' },
  { id: 'cuvt', title: '和合本（繁體・上帝版）', language: 'zh-TW' },
  { id: 'nkrv', title: '개역한글 (1961)', language: 'ko' },
  { id: 'niv', title: 'English', language: 'en' },
] as const

/** The stamp of a text in every record of its passages. The first edition had no digest in it and never gets one. */
export const revisionStamp = (id: string, sha256: string): number | string =>
  id === 'cuvs' ? 6 : `${id}:${sha256.slice(0, 16)}`

/** The first row is the edition of last resort. */
export const bibleEditions: readonly BibleEdition[] =
  typeof shippedBibleEditions === 'undefined'
    ? editionRows.map(row => ({ ...row, file: `data/${row.id}.txt`, sha256: '', revision: revisionStamp(row.id, '') }))
    : shippedBibleEditions
