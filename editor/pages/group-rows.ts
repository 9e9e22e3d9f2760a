// One row of the rail for each group.

import { t } from '../../common/i18n.ts'
import { element, iconButton, renderIcon } from '../../common/ui-actions.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import type { Editor } from '../types.ts'
import type { PageMenus } from './menus.ts'

interface RowOptions {
  editor: Editor
  menus: PageMenus
  /** All rows, in their order. */
  groups: readonly SlideGroup[]
  pagesOf(group: SlideGroup): readonly Slide[]
}

export const groupRow = (id: string): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('#slide-group-list > li')].find(({ dataset }) => dataset.groupId === id)

function createCover(slide: Slide | undefined, { session, operations }: Editor): HTMLElement {
  const cover = element('span', 'slide-group-cover')
  renderIcon(cover, 'slides')
  if (slide && session.viewingGroupPages) {
    const preview = element('canvas')
    cover.append(preview)
    operations.showGroupPreview(slide, preview)
  }
  return cover
}

function moveButtons({ editor, groups }: RowOptions, group: SlideGroup): HTMLButtonElement[] {
  const { session, operations } = editor
  const ways = [
    { direction: 'up', label: t('分组上移'), offset: -1 },
    { direction: 'down', label: t('分组下移'), offset: 1 },
  ]
  return ways.map(({ direction, label, offset }) => {
    const made = iconButton(`${label} · ${group.name}`, direction, () => {
      session.change(() => {
        const current = session.slide()
        operations.reorderGroup(group, session.model!.groups!.indexOf(group) + offset)
        operations.finishGroupChange(current)
        const row = groupRow(group.id)
        const same = row?.querySelector<HTMLElement>(`[data-direction="${direction}"]:enabled`)
        session.focus(same ?? row?.querySelector('.slide-group-toggle'))
      })
    })
    made.classList.add('slide-group-move')
    made.dataset.direction = direction
    made.disabled = groups[groups.indexOf(group) + offset] === undefined
    return made
  })
}

function createRow(options: RowOptions, group: SlideGroup): HTMLElement {
  const { editor, menus, groups, pagesOf } = options
  const { session, operations } = editor
  const isActive = group.id === session.selectedGroup
  const pages = pagesOf(group)
  const count = t('{0} 页', [pages.length])

  const toggle = element('button', 'slide-group-toggle')
  toggle.type = 'button'
  toggle.title = `${group.name} · ${count}`
  toggle.append(
    createCover(pages[0], editor),
    element('span', undefined, group.name),
    element('small', undefined, count),
  )
  toggle.addEventListener('click', () => operations.selectGroup(group.id))

  const row = element('li', 'slide-group-header')
  row.dataset.groupId = group.id
  row.append(toggle)
  if (group.id) {
    const more = iconButton(t('管理分组 {0}', [group.name]), 'more', event => menus.openGroupMenu(group, event))
    more.classList.add('slide-group-more')
    more.ariaHasPopup = 'menu'
    row.append(...(groups.length > 1 ? moveButtons(options, group) : []), more)
    row.draggable = true
    row.addEventListener('contextmenu', event => {
      event.preventDefault()
      menus.openGroupMenu(group, event)
    })
  }
  row.toggleAttribute('data-active', isActive)
  if (isActive) toggle.ariaCurrent = 'true'
  // Tab goes through one row alone, the arrows through all.
  else for (const control of row.querySelectorAll('button')) control.tabIndex = -1
  return row
}

export const createGroupRows = (options: RowOptions): HTMLElement[] =>
  options.groups.map(group => createRow(options, group))
