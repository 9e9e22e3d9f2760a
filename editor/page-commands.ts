// What can be done with the current page as a whole: new, copied, moved, removed, and its style passed on.

import { t } from '../common/i18n.ts'
import { $ } from '../common/ui-actions.ts'
import { copyRecord, pageLimit } from '../slides/slide-geometry.ts'
import { orderGroupedSlides } from '../slides/slide-groups.ts'
import { blankSlideAfter } from '../slides/slide-style.ts'
import type { Slide } from '../slides/types.ts'
import { assignLayout } from './page-commands/page-background.ts'
import { createPageOptions } from './page-commands/page-options.ts'
import { setupRemoval } from './page-commands/removal.ts'
import type { Editor, PageCommandOperations } from './types.ts'

export { assignLayout, backgroundSnapshot, sameBackground, writeBackground } from './page-commands/page-background.ts'

export function createPageCommands(editor: Editor): PageCommandOperations {
  const { session } = editor
  setupRemoval(editor)

  const hasRoom = () => (session.model?.slides.length ?? pageLimit) < pageLimit

  /** Puts the page after the current one, as one step. The caller has checked the limit. */
  function insertPage(page: Slide): void {
    session.change(() => {
      const model = session.model!
      const { selectedGroup } = session
      page.flowPageId = crypto.randomUUID()
      if (selectedGroup) page.groupId = selectedGroup
      else delete page.groupId
      page.aspectRatio ??= model.aspectRatio ?? '16:9'
      model.slides.splice(session.index + 1, 0, page)
      orderGroupedSlides(model)
      session.index = model.slides.indexOf(page)
      editor.operations.renderPage(true)
    })
  }

  function createBlankPage(layout?: string): void {
    if (!hasRoom()) return
    session.change(() => {
      const page = blankSlideAfter(session.slide()!)
      if (layout) assignLayout(page, layout)
      const wasInOverview = session.viewingGroupPages
      session.viewingGroupPages = false
      insertPage(page)
      if (wasInOverview) session.focus($('#slide-back-to-group-pages'))
    })
  }

  function copyPage(): void {
    if (!hasRoom()) return
    const source = session.index + 1
    const isCopied = session.change(() => insertPage(copyRecord(session.slide()!)))
    if (!isCopied) return
    session.report(t('已将第 {0} 页复制到第 {1} 页，当前已选中副本，可撤销。', [source, session.index + 1]))
  }

  $('#slide-add').addEventListener('click', () => createBlankPage())
  $('.slide-page-create-blank').addEventListener('click', () => createBlankPage())
  $('#slide-copy').addEventListener('click', copyPage)

  return { createBlankPage, ...createPageOptions(editor) }
}
