// The fixed hymnals and their titles.
import { getLanguage, t } from '../../common/i18n.ts'
import { userBookPrefix } from '../records.ts'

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

type Titles = Readonly<Record<string, string>>

const localizedHymnBooks: Partial<Record<ReturnType<typeof getLanguage>, Titles>> = {
  'zh-TW': {
    new: '讚美詩（新編）',
    supplement: '讚美詩（新編）補充本',
    choruses: '讚美短歌（新編）',
    praise1218: '讚美詩歌1218首',
    canaan: '迦南詩選',
    yage: '雅歌（700首）',
  },
  en: {
    new: 'Chinese Hymnal (New Edition)',
    supplement: 'Chinese Hymnal Supplement',
    choruses: 'Short Praise Songs (New Edition)',
    praise1218: '1,218 Praise Songs',
    canaan: 'Canaan Hymns',
    yage: 'Song of Songs (700 Songs)',
  },
  ko: {
    new: '중국어 찬송가 (신편)',
    supplement: '중국어 찬송가 보충판',
    choruses: '짧은 찬양곡 (신편)',
    praise1218: '찬양곡 1,218곡',
    canaan: '가나안 찬송가',
    yage: '아가 찬양곡 (700곡)',
  },
}

/** The hymnals that ship with the program, in their order. */
export const localScoreBooks = ['new', 'supplement', 'choruses', 'praise1218', 'canaan', 'yage'] as const

export const isBuiltInBook = (id: string): boolean => Object.hasOwn(hymnBooks, id)

export const isUserBook = (id: string): boolean => id.startsWith(userBookPrefix)

export const newUserBookId = (): string => userBookPrefix + crypto.randomUUID()

/** The hymnal's title in the interface language; empty for one that isn't fixed. */
export function builtInBookLabel(id: string): string {
  if (!isBuiltInBook(id)) return ''
  return localizedHymnBooks[getLanguage()]?.[id] ?? t(hymnBooks[id]!)
}
