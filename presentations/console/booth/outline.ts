// What the booth reads out of a document's outline: its groups, its custom shows, and a page that somebody looks for.

import { t } from '../../../common/i18n.ts'
import type { PresentationOutline } from '../../../common/storage-types.ts'
import { defaultSlideGroupId } from '../../../slides/slide-groups.ts'

export interface PageGroup {
  id: string
  name: string
  /** Counted from 1. */
  pages: number[]
}

interface CustomShow extends PageGroup {
  /** Of its first page that is not hidden. */
  position: number
}

interface Named {
  id: string
  name: string
}

const isNamed = (value: unknown): value is Named =>
  typeof (value as Named | null)?.id === 'string' && typeof (value as Named).name === 'string'

/** The groups that have pages. Pages without a known group fall into the default one. */
export function pageGroups(outline: PresentationOutline | undefined, pages: number): PageGroup[] {
  const groups = (outline?.groups ?? []).filter(isNamed).map(({ id, name }): PageGroup => ({ id, name, pages: [] }))
  let fallback = groups.find(({ id }) => id === defaultSlideGroupId)
  if (!fallback) {
    fallback = { id: defaultSlideGroupId, name: t('默认分组'), pages: [] }
    groups.unshift(fallback)
  }
  for (let page = 1; page <= pages; page++) {
    const { groupId } = outline?.slides[page - 1] ?? {}
    ;(groups.find(({ id }) => id === groupId) ?? fallback).pages.push(page)
  }
  return groups.filter(group => group.pages.length > 0)
}

/** The shows that have a page to show; pages that are gone are left out of them. */
export function customShows(outline: PresentationOutline | undefined, hiddenPages: readonly number[] = []) {
  const numbers = new Map(outline?.slides.map(({ flowPageId }, index) => [flowPageId, index + 1]))
  numbers.delete(undefined)
  const shows: CustomShow[] = []
  for (const show of outline?.customShows ?? []) {
    const { pageIds } = show as { pageIds?: unknown }
    if (!isNamed(show) || !Array.isArray(pageIds)) continue
    const pages = pageIds.flatMap((id: string) => numbers.get(id) ?? [])
    const position = pages.findIndex(page => !hiddenPages.includes(page))
    if (position >= 0) shows.push({ id: show.id, name: show.name, pages, position })
  }
  return shows
}

const fold = (text: string): string =>
  text
    .replace(/\p{Cf}/gu, '')
    .trim()
    .normalize('NFKC')
    .toLowerCase()

/** The page of a number, or the first whose title holds the words; 0 when there is none. */
export function findPage(query: string, titles: readonly string[], pages: number): number {
  const words = fold(query)
  const number = /^第?\s*(\d+)\s*[页頁]?$/.exec(words)?.[1]
  const page = number ? Number(number) : titles.findIndex(title => words && fold(title).includes(words)) + 1
  return page >= 1 && page <= pages ? page : 0
}
