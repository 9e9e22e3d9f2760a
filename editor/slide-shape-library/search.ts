// Finds shapes and icons by the words that people type.
import { t } from '../../common/i18n.ts'
import type { CatalogGroup, CatalogItem } from '../../slides/slide-shapes.ts'

/** All terms must occur in what an item is called; the names of groups say nothing about a single one. */
export function findItems(groups: readonly CatalogGroup[], query: string): CatalogItem[] {
  const terms = query
    .replace(/\p{Cf}/gu, '')
    .trim()
    .toLocaleLowerCase()
    .split(/\s+/)
  return groups
    .flatMap(({ items }) => items)
    .filter(({ name, id, keywords = '' }) => {
      const words = [name, t(name), id, keywords].join(' ').toLocaleLowerCase()
      return terms.every(term => words.includes(term))
    })
}
