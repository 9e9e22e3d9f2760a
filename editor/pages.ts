// The page rail: the document's groups and pages, and which of them is current.

import { $ } from '../common/ui-actions.ts'
import { createPageChoices } from './pages/choices.ts'
import { createChoosing } from './pages/choosing.ts'
import { setupDragging } from './pages/dragging.ts'
import { createRailFold } from './pages/fold.ts'
import { createGroupChanges } from './pages/group-changes.ts'
import { createGroupDialog } from './pages/group-dialog.ts'
import { createPageInsertion } from './pages/insert-pages.ts'
import { setupPageKeys } from './pages/keys.ts'
import { itemOf, positionOf } from './pages/list-items.ts'
import { createPageMenus } from './pages/menus.ts'
import { createNavigation } from './pages/navigation.ts'
import { createPageActions } from './pages/page-actions.ts'
import { renderPage } from './pages/render-page.ts'
import type { Editor, PageOperations } from './types.ts'

export { checkRoom } from './pages/insert-pages.ts'

export function createPages(editor: Editor): PageOperations {
  const { session } = editor
  const choices = createPageChoices(editor)
  const menus = createPageMenus(editor)
  const changes = createGroupChanges(editor)
  const navigation = createNavigation(editor, choices, menus)
  setupPageKeys(editor, menus)
  setupDragging(editor, changes)

  const more = $('#slide-page-more')
  more.addEventListener('click', event => menus.openPageMenu(session.index, event, more))
  const pageList = $('#slide-page-list')
  pageList.addEventListener('contextmenu', event => {
    const item = itemOf(event)
    if (!item) return
    event.preventDefault()
    menus.openPageMenu(positionOf(item), event)
  })
  pageList.addEventListener('dblclick', event => {
    const item = itemOf(event)
    if (item) editor.operations.editGroupPage(positionOf(item))
  })

  return {
    renderPage: focusPage => renderPage(editor, focusPage),
    storedGroupPage: choices.storedGroupPage,
    ...navigation.operations,
    ...createChoosing(editor, navigation, choices),
    ...changes.operations,
    ...createPageInsertion(editor, choices),
    ...createGroupDialog(),
    ...createPageActions(editor),
    ...createRailFold(editor),
  }
}
