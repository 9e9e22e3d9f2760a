// The editions of a page: which one is chosen, how it is called, and what the helpers beside it offer.

import type { BibleEdition } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { bibleEditions } from './bible-editions.ts'

export { bibleEditions } from './bible-editions.ts'
export {
  alignScriptureVerses,
  compareScriptureEditions,
  type EditionContext,
} from './comparison.ts'
export { installBibleEdition, loadBibleEdition } from './edition-loader.ts'
export {
  hasScriptureSnapshot,
  resolveScriptureSnapshot,
  sameScriptureEdition,
  scriptureVersionOf,
} from './snapshots.ts'

/** The edition for a language tag; the first one when there is none in that language. */
export function defaultBibleEdition(language = 'zh-CN'): BibleEdition {
  const byId = (id: string) => bibleEditions.find(edition => edition.id === id)
  const byLanguage = (tag: string | undefined) => bibleEditions.find(edition => edition.language === tag)
  return (
    (/^en(-|$)/i.test(language) ? byId('niv') : undefined) ??
    (/^zh-(TW|HK|MO|Hant)/i.test(language) ? byId('cuvt') : undefined) ??
    byLanguage(language) ??
    byLanguage(language.split('-')[0]) ??
    bibleEditions[0]!
  )
}

/**
 * Preferences that hold positions in an edition's verse list are kept for each edition by itself. The first
 * edition keeps the plain key, which it had before there were others.
 */
export const scripturePreferenceKey = (key: string, edition: Pick<BibleEdition, 'id'> | undefined): string =>
  !edition || edition.id === 'cuvs' ? key : `${key}:${edition.id}`

const editionNames: Partial<Record<string, readonly string[]>> = {
  cuvs: ['简体中文', '和合本'],
  cuvt: ['繁体中文', '和合本'],
  niv: ['英文', 'WEB'],
  nkrv: ['韩文', 'KRV'],
}

/** Language and short name of an edition, in the interface language. */
export function scriptureEditionName(id: string): string[] {
  const names = editionNames[id]
  return names ? names.map(name => t(name)) : [bibleEditions.find(edition => edition.id === id)?.title ?? id]
}
