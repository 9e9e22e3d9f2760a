// What can be done with the current page as a whole: new, copied, moved, removed, and its style passed on.

import { t } from '../common/i18n.ts'
import { $, oncePerDoubleClick } from '../common/ui-actions.ts'
import { pageLimit } from '../slides/slide-geometry.ts'
import { blankSlideAfter } from '../slides/slide-style.ts'
import { session } from './given.ts'
import { assignLayout } from './page-commands/page-background.ts'
import { setupPageOptions } from './page-commands/page-options.ts'
import { setupRemoval } from './page-commands/removal.ts'
import { insertPages } from './pages/insert-pages.ts'

/**
 * Without a model the count is taken as the limit itself, so there is no room and the commands do
 * nothing.
 */
const hasRoom = () => (session.model?.slides.length ?? pageLimit) < pageLimit

export function createBlankPage(layout?: string): void {
  if (!hasRoom()) return
  session.change(() => {
    const page = blankSlideAfter(session.slide()!)
    if (layout) assignLayout(page, layout)
    // Remembered before the flag is cleared, because the focus below depends on where the operator
    // came from. Coming from the cards, focus goes to the button that leads back to them, once the
    // new page is in place.
    const wasInOverview = session.viewingGroupPages
    session.viewingGroupPages = false
    insertPages([page], session.index)
    if (wasInOverview) session.focus($('#slide-back-to-group-pages'))
  })
}

function copyPage(): void {
  if (!hasRoom()) return
  // Kept because `insertPages` makes the copy current. Copying index 2 leaves `session.index` at
  // 3, so the message says page 3 was copied to page 4.
  const source = session.index
  const isCopied = session.change(() => {
    // Without its id, links to the page still lead there.
    const { flowPageId: _, ...page } = session.slide()!
    insertPages([page], source)
  })
  // If the session refused the change there is no copy, so nothing is reported.
  if (!isCopied) return
  session.report(t('已将第 {0} 页复制到第 {1} 页，当前已选中副本，可撤销。', [source + 1, session.index + 1]))
}

export function setupPageCommands(): void {
  setupRemoval()
  setupPageOptions()
  // The arrow function passes no argument on, so a click event can't end up as `layout`. Both
  // buttons share this one handler.
  const clickCreate = oncePerDoubleClick(() => createBlankPage())
  $('#slide-add').addEventListener('click', clickCreate)
  $('.slide-page-create-blank').addEventListener('click', clickCreate)
  $('#slide-copy').addEventListener('click', oncePerDoubleClick(copyPage))
}
