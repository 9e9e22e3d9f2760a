// The page rail: the document's groups and pages, and which of them is current. What is pressed in it is heard here.

import { $ } from '../common/ui-actions.ts'
import { session } from './given.ts'
import { editGroupPage, selectGroup, selectPage, setupChoosing } from './pages/choosing.ts'
import { setupDragging } from './pages/dragging.ts'
import { setupRailFold } from './pages/fold.ts'
import { addGroup, moveGroup } from './pages/group-changes.ts'
import { setupPageKeys } from './pages/keys.ts'
import { itemOf, positionOf } from './pages/list-items.ts'
import { openGroupMenu, openPageMenu } from './pages/menus.ts'

/** The button of a list on which somebody clicked, with its item. */
function pressed({ target }: Event): { item: HTMLElement; control: HTMLElement } | undefined {
  // The target may be an icon inside the button, which is an Element but not always an
  // HTMLElement. A click beside the buttons gives undefined, and both handlers then do nothing.
  const control = target instanceof Element ? target.closest('button') : null
  const item = control?.closest('li')
  return control && item ? { item, control } : undefined
}

function pressOnPage(event: Event): void {
  const { item, control } = pressed(event) ?? {}
  if (!item) return
  // The edit button leads to the canvas. Any other button of the card makes the page current and
  // gives its card the focus.
  if (control?.matches('.slide-card-edit')) editGroupPage(positionOf(item))
  else selectPage(positionOf(item), true)
}

function pressOnGroup(event: MouseEvent): void {
  const { item, control } = pressed(event) ?? {}
  const id = item?.dataset.groupId
  if (!control || id === undefined) return
  const { direction } = control.dataset
  // Any button that neither opens the menu nor carries a direction selects the group.
  if (control.matches('.slide-group-more')) openGroupMenu(id, event)
  else if (direction === 'up' || direction === 'down') moveGroup(id, direction)
  else selectGroup(id)
}

export function setupPages(): void {
  setupChoosing()
  setupPageKeys()
  setupDragging()
  setupRailFold()
  $('#slide-group-add').addEventListener('click', addGroup)
  const more = $('#slide-page-more')
  // The index is read at the time of the click, so the menu is for the page that is current then.
  more.addEventListener('click', event => openPageMenu(session.index, event, more))

  const groupList = $('#slide-group-list')
  // The lists listen in place of their rows, so rows that are rendered later are heard without
  // further setup.
  groupList.addEventListener('click', pressOnGroup)
  groupList.addEventListener('contextmenu', event => {
    const id = itemOf(event)?.dataset.groupId
    if (!id) return
    // Comes after the check, so that the browser's own menu still opens beside the rows.
    event.preventDefault()
    openGroupMenu(id, event)
  })
  const pageList = $('#slide-page-list')
  pageList.addEventListener('click', pressOnPage)
  pageList.addEventListener('contextmenu', event => {
    const item = itemOf(event)
    if (!item) return
    event.preventDefault()
    openPageMenu(positionOf(item), event)
  })
  // The clicks that make up a double click have been heard before this. If one of them already led
  // to the canvas, editGroupPage finds no group's pages in view and returns.
  pageList.addEventListener('dblclick', event => {
    const item = itemOf(event)
    if (item) editGroupPage(positionOf(item))
  })
}
