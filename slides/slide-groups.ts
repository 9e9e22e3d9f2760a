// The groups that put a document's pages in order.
import { t } from '../common/i18n.ts'
import { cutText } from '../common/ui-actions.ts'
import { groupLimit, groupNameLimit } from './document-rules.ts'
import { copyRecord, pageLimit } from './slide-geometry.ts'
import type { PresentationDocument, Slide, SlideGroup } from './types.ts'

export * from './document-rules.ts'

export const defaultSlideGroupId = 'default'

type GroupedDocument = Pick<PresentationDocument, 'slides' | 'groups'>

/** Gives every page an existing group. */
export function ensureSlideGroups(deck: GroupedDocument): void {
  // Older references to the list stay valid, since groups are added to it in place.
  deck.groups ??= []
  const ids = new Set(deck.groups.map(group => group.id))
  const loose = deck.slides.filter(({ groupId }) => groupId === undefined || !ids.has(groupId))
  // A deck without groups goes on even when it has no pages, so it still gets the default one.
  if (!loose.length && ids.size) return
  if (!ids.has(defaultSlideGroupId)) deck.groups.unshift({ id: defaultSlideGroupId, name: t('默认分组') })
  for (const slide of loose) slide.groupId = defaultSlideGroupId
}

/** Puts the pages in the order of their groups; those without one come first. */
export function orderGroupedSlides(deck: GroupedDocument): void {
  // A Map keeps the order of insertion, so the undefined key, set first, puts pages without a
  // group in front.
  const pages = new Map<string | undefined, Slide[]>([[undefined, []]])
  for (const { id } of deck.groups ?? []) pages.set(id, [])
  for (const slide of deck.slides) {
    // An unknown group id must go before the lookup below, which then finds the undefined list.
    if (slide.groupId === undefined || !pages.has(slide.groupId)) delete slide.groupId
    pages.get(slide.groupId)!.push(slide)
  }
  deck.slides = [...pages.values()].flat()
}

function copiedName(name: string): string {
  // The suffix is measured in the current language by filling in an empty name.
  const room = groupNameLimit - t('{0}（副本）', ['']).length
  return t('{0}（副本）', [cutText(name, room)])
}

/** The new group, or nothing when the document has none of that id. Links in the copies keep their targets. */
export function copySlideGroup(deck: GroupedDocument, id: string): SlideGroup | undefined {
  const groups = deck.groups ?? []
  // Both limits are checked before the first change, so a refused copy leaves the deck as it was.
  if (groups.length >= groupLimit) throw new Error(t('分组最多 500 个。'))
  const source = groups.find(group => group.id === id)
  if (!source) return undefined
  const pages = deck.slides.filter(slide => slide.groupId === id)
  if (deck.slides.length + pages.length > pageLimit) throw new Error(t('文档最多保存 500 页。'))

  const group: SlideGroup = { id: crypto.randomUUID(), name: copiedName(source.name) }
  groups.splice(groups.indexOf(source) + 1, 0, group)
  // The new ids come after the spread, or the copied ones would win.
  const copies = pages.map(slide => ({ ...copyRecord(slide), flowPageId: crypto.randomUUID(), groupId: group.id }))
  // The copies are added at the end; the ordering then moves them behind their source, where their
  // group stands.
  deck.slides = [...deck.slides, ...copies]
  orderGroupedSlides(deck)
  return group
}

export function removeSlideGroup(deck: GroupedDocument, id: string, deletePages = false): void {
  // This also throws for a document without pages, since every holds for an empty list.
  if (deletePages && deck.slides.every(slide => slide.groupId === id)) throw new Error(t('文档至少保留一页。'))
  deck.groups = (deck.groups ?? []).filter(group => group.id !== id)
  if (deletePages) deck.slides = deck.slides.filter(slide => slide.groupId !== id)
  // The group is already gone here, so pages that stay lose its id and come to the front.
  orderGroupedSlides(deck)
}
