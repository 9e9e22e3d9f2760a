// Changes of the groups, and of the group that a page is in. Each is one step.

import { t } from '../../common/i18n.ts'
import { groupLimit } from '../../slides/document-rules.ts'
import { ensureSlideGroups, orderGroupedSlides } from '../../slides/slide-groups.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import { session } from '../given.ts'
import { storedGroupPage } from './choices.ts'
import { groupRow } from './group-rows.ts'
import { currentCard } from './list-items.ts'
import { focusGroup, revealGroup } from './navigation.ts'
import { groupOf } from './page-label.ts'
import { renderPage } from './render-page.ts'

/** Settles document and view after any change of the groups. */
export function finishGroupChange(current?: Slide): void {
  // The order of the steps counts: pages are sorted by group first, and the index is worked out
  // afterwards, because sorting moves positions. The checkpoint comes last, to hold the settled
  // state.
  const { model } = session
  if (!model) return
  // A quick page has no groups, and gets none by being moved.
  if (model.groups?.length) ensureSlideGroups(model)
  orderGroupedSlides(model)
  const { slides, groups = [] } = model
  // A page that the change has removed can't stay current.
  const kept = current && slides.includes(current) ? current : undefined
  // If the selected group is gone, the group of the kept page takes over, or that of the first
  // page. The document therefore needs at least one page here.
  if (!groups.some(({ id }) => id === session.selectedGroup)) session.selectedGroup = groupOf(kept ?? slides[0]!)
  const isShown = kept && groupOf(kept) === session.selectedGroup
  // A page of another group isn't shown. The page last chosen in the selected group is, and for an
  // empty group the index falls back to 0.
  const shown = isShown ? kept : storedGroupPage(session.selectedGroup)
  session.index = shown ? slides.indexOf(shown) : 0
  renderPage()
  session.captureCheckpoint()
}

export function addGroup(): void {
  const count = session.model?.groups?.length ?? 0
  if (!session.isReady()) return
  if (count >= groupLimit) {
    session.report(t('分组最多 500 个。'))
    return
  }
  session.change(() => {
    const model = session.model!
    model.groups ??= []
    const { groups } = model
    const names = new Set(groups.map(({ name }) => name))
    let number = count + 1
    // Starts above the count and only goes up: with two groups numbered 1 and 3 it tries 3, then
    // takes 4, and the gap at 2 stays.
    while (names.has(t('默认分组 {0}', [number]))) number += 1
    const group = { id: crypto.randomUUID(), name: t('默认分组 {0}', [number]) }
    groups.push(group)
    session.selectedGroup = group.id
    session.viewingGroupPages = true
    finishGroupChange(session.slide())
    focusGroup()
  })
}

export function reorderGroup(group: SlideGroup, target: number): void {
  const groups = session.model?.groups ?? []
  const position = groups.indexOf(group)
  // A target outside the list changes nothing, which covers moving the first group up or the last
  // one down.
  if (position < 0 || position === target || !groups[target]) return
  groups.splice(position, 1)
  // The target is the final position, also after the removal: in a b c, moving a to 2 leaves b c
  // and then gives b c a.
  groups.splice(target, 0, group)
}

/** The button that was pressed keeps the focus, in the row at its new place. */
export function moveGroup(id: string, direction: 'up' | 'down'): void {
  session.change(() => {
    const current = session.slide()
    const groups = session.model!.groups!
    const position = groups.findIndex(group => group.id === id)
    reorderGroup(groups[position]!, position + (direction === 'up' ? -1 : 1))
    finishGroupChange(current)
    // Looked up after finishGroupChange has rendered, so that it is the row at its new place.
    const row = groupRow(id)
    // At the end of the list the button is disabled and can't take the focus, so the row's main
    // button gets it.
    const same = row?.querySelector<HTMLElement>(`[data-direction="${direction}"]:enabled`)
    session.focus(same ?? row?.querySelector('.slide-group-toggle'))
  })
}

export function movePageToGroup(page: Slide, groupId: string): void {
  // Checked before session.change, so that a move to the same group leaves no step behind.
  if (!session.model?.slides.includes(page) || groupOf(page) === groupId) return
  session.change(() => {
    if (groupId) page.groupId = groupId
    else delete page.groupId
    // Selected before finishGroupChange, which then finds the moved page in the selected group and
    // keeps it current.
    session.selectedGroup = groupId
    session.viewingGroupPages = (session.model?.groups?.length ?? 0) > 0
    finishGroupChange(page)
    session.focus(currentCard())
    revealGroup()
  })
}

/** Puts the page before or after another one of its group. */
export function movePageBeside(page: Slide, target: Slide, isAfter: boolean): void {
  const current = session.slide()
  session.change(() => {
    const { slides } = session.model!
    slides.splice(slides.indexOf(page), 1)
    // The target is looked up after the removal, which may have shifted it. Moving a1 behind a3 in
    // a1 a2 a3 leaves a2 a3, finds a3 at 1 and inserts at 2, which gives a2 a3 a1.
    slides.splice(slides.indexOf(target) + (isAfter ? 1 : 0), 0, page)
    finishGroupChange(current)
  })
}
