// The table of Bible editions.
import type { BibleEdition } from './types.ts'

/** The first row is the edition of last resort. */
export const bibleEditions: readonly (Pick<BibleEdition, 'id' | 'title' | 'language'> & Partial<BibleEdition>)[] = [
  { id: 'cuvs', title: '新标点和合本（简体）', language: 'zh-CN' },
  { id: 'cuvt', title: '新標點和合本（繁體・上帝版）', language: 'zh-TW' },
  { id: 'nkrv', title: '개역개정 (NKRV, 1998)', language: 'ko' },
  { id: 'niv', title: 'English', language: 'en' },
]
