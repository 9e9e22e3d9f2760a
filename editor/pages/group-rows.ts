// One row of the rail for each group. What is pressed in it, the rail hears.

import { t } from '../../common/i18n.ts'
import { element, iconButton, renderIcon } from '../../common/ui-actions.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import { showGroupPreview } from '../canvas/thumbnails.ts'
import { session } from '../given.ts'
import { placeItems } from './list-items.ts'

/** All that a row shows: one that would show the same again is kept. */
interface RowContent {
  id: string
  name: string
  pages: number
  isActive: boolean
  canMoveUp: boolean
  canMoveDown: boolean
}

/**
 * Compares the ids in script instead of building a selector from one, so an id needs no escaping,
 * and the empty id of the row for ungrouped pages is found too.
 */
export const groupRow = (id: string): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('#slide-group-list > li')].find(({ dataset }) => dataset.groupId === id)

/** The icon, and over it in the overview the group's first page. */
function createCover(hasPages: boolean): HTMLElement {
  const cover = element('span', 'slide-group-cover')
  renderIcon(cover, 'slides')
  if (hasPages) cover.append(element('canvas'))
  return cover
}

function moveButtons({ name, canMoveUp, canMoveDown }: RowContent): HTMLButtonElement[] {
  // A lone group can go nowhere and gets no buttons. The first of three gets both, with the upward
  // one disabled.
  if (!canMoveUp && !canMoveDown) return []
  const create = (direction: 'up' | 'down', label: string, isPossible: boolean) => {
    const made = iconButton(`${label} · ${name}`, direction)
    made.classList.add('slide-group-move')
    made.dataset.direction = direction
    made.disabled = !isPossible
    return made
  }
  return [create('up', t('分组上移'), canMoveUp), create('down', t('分组下移'), canMoveDown)]
}

function createRow(content: RowContent): HTMLElement {
  const { id, name, isActive } = content
  const count = t('{0} 页', [content.pages])
  const toggle = element('button', 'slide-group-toggle')
  toggle.type = 'button'
  toggle.title = `${name} · ${count}`
  toggle.append(createCover(content.pages > 0), element('span', undefined, name), element('small', undefined, count))

  const row = element('li', 'slide-group-header')
  row.dataset.groupId = id
  row.append(toggle)
  // The row of ungrouped pages has an empty id: it can be chosen, but not managed, moved or
  // dragged.
  if (id) {
    const more = iconButton(t('管理分组 {0}', [name]), 'more')
    more.classList.add('slide-group-more')
    more.ariaHasPopup = 'menu'
    row.append(...moveButtons(content), more)
    row.draggable = true
  }
  row.toggleAttribute('data-active', isActive)
  if (isActive) toggle.ariaCurrent = 'true'
  // Tab goes through one row alone, the arrows through all.
  else for (const control of row.querySelectorAll('button')) control.tabIndex = -1
  return row
}

/**
 * What the last render showed, by group id, for the comparison in rowFor.
 */
let rows = new Map<string, { content: RowContent; row: HTMLElement }>()

function rowFor(content: RowContent): HTMLElement {
  const known = rows.get(content.id)
  const names = Object.keys(content) as (keyof RowContent)[]
  // A row that has left the document, as after the list was emptied, is built anew. So is one with
  // a changed field: when 3 pages become 4 the row is replaced, and focus inside the old one goes
  // with it.
  if (known?.row.isConnected && names.every(name => known.content[name] === content[name])) return known.row
  return createRow(content)
}

export function showGroupRows(
  list: HTMLElement,
  groups: readonly SlideGroup[],
  pagesOf: (group: SlideGroup) => readonly Slide[],
): void {
  // The row of ungrouped pages, if there is one, stands first and has no id. The first real group
  // is then at 1, and since 1 > 1 is false it cannot move above the loose pages.
  const first = groups.findIndex(({ id }) => id)
  const next: typeof rows = new Map()
  for (const [position, group] of groups.entries()) {
    const pages = pagesOf(group)
    const content: RowContent = {
      id: group.id,
      name: group.name,
      pages: pages.length,
      isActive: group.id === session.selectedGroup,
      canMoveUp: position > first,
      canMoveDown: position < groups.length - 1,
    }
    const row = rowFor(content)
    next.set(group.id, { content, row })
    const cover = row.querySelector('canvas')
    // A row has a canvas only if its group has pages, and a kept row has the same page count as
    // before, so there is a first page here.
    if (cover && session.viewingGroupPages) showGroupPreview(pages[0]!, cover)
  }
  // Rows of groups that are gone drop out with the old map.
  rows = next
  placeItems(
    list,
    Array.from(next.values(), ({ row }) => row),
  )
}
