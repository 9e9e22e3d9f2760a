// One row of the rail for each group.

import { t } from '../../common/i18n.ts'
import { element, iconButton, renderIcon } from '../../common/ui-actions.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import type { Editor } from '../types.ts'
import { placeItems } from './list-items.ts'
import type { PageMenus } from './menus.ts'

/** All that a row shows: one that would show the same again is kept. */
interface RowContent {
  id: string
  name: string
  pages: number
  isActive: boolean
  canMoveUp: boolean
  canMoveDown: boolean
}

export const groupRow = (id: string): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('#slide-group-list > li')].find(({ dataset }) => dataset.groupId === id)

/** The icon, and over it in the overview the group's first page. */
function createCover(hasPages: boolean): HTMLElement {
  const cover = element('span', 'slide-group-cover')
  renderIcon(cover, 'slides')
  if (hasPages) cover.append(element('canvas'))
  return cover
}

function moveButtons({ session, operations }: Editor, content: RowContent): HTMLButtonElement[] {
  const { id, name, canMoveUp, canMoveDown } = content
  if (!canMoveUp && !canMoveDown) return []
  const create = (direction: string, label: string, offset: number, isPossible: boolean) => {
    const made = iconButton(`${label} · ${name}`, direction, () => {
      session.change(() => {
        const current = session.slide()
        const groups = session.model!.groups!
        const position = groups.findIndex(group => group.id === id)
        operations.reorderGroup(groups[position]!, position + offset)
        operations.finishGroupChange(current)
        const row = groupRow(id)
        const same = row?.querySelector<HTMLElement>(`[data-direction="${direction}"]:enabled`)
        session.focus(same ?? row?.querySelector('.slide-group-toggle'))
      })
    })
    made.classList.add('slide-group-move')
    made.dataset.direction = direction
    made.disabled = !isPossible
    return made
  }
  return [create('up', t('分组上移'), -1, canMoveUp), create('down', t('分组下移'), 1, canMoveDown)]
}

function createRow(editor: Editor, menus: PageMenus, content: RowContent): HTMLElement {
  const { id, name, isActive } = content
  const count = t('{0} 页', [content.pages])
  const toggle = element('button', 'slide-group-toggle')
  toggle.type = 'button'
  toggle.title = `${name} · ${count}`
  toggle.append(createCover(content.pages > 0), element('span', undefined, name), element('small', undefined, count))
  toggle.addEventListener('click', () => editor.operations.selectGroup(id))

  const row = element('li', 'slide-group-header')
  row.dataset.groupId = id
  row.append(toggle)
  if (id) {
    const more = iconButton(t('管理分组 {0}', [name]), 'more', event => menus.openGroupMenu(id, event))
    more.classList.add('slide-group-more')
    more.ariaHasPopup = 'menu'
    row.append(...moveButtons(editor, content), more)
    row.draggable = true
    row.addEventListener('contextmenu', event => {
      event.preventDefault()
      menus.openGroupMenu(id, event)
    })
  }
  row.toggleAttribute('data-active', isActive)
  if (isActive) toggle.ariaCurrent = 'true'
  // Tab goes through one row alone, the arrows through all.
  else for (const control of row.querySelectorAll('button')) control.tabIndex = -1
  return row
}

export interface GroupRows {
  show(groups: readonly SlideGroup[], pagesOf: (group: SlideGroup) => readonly Slide[]): void
}

export function createGroupRows(editor: Editor, menus: PageMenus, list: HTMLElement): GroupRows {
  const { session } = editor
  let rows = new Map<string, { content: RowContent; row: HTMLElement }>()

  function rowFor(content: RowContent): HTMLElement {
    const known = rows.get(content.id)
    const names = Object.keys(content) as (keyof RowContent)[]
    if (known?.row.isConnected && names.every(name => known.content[name] === content[name])) return known.row
    return createRow(editor, menus, content)
  }

  return {
    show(groups, pagesOf) {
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
        if (cover && session.viewingGroupPages) editor.operations.showGroupPreview(pages[0]!, cover)
      }
      rows = next
      placeItems(
        list,
        Array.from(next.values(), ({ row }) => row),
      )
    },
  }
}
