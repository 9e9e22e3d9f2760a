// Removes pages, brings them back one by one, and moves a page within its group.

import { t } from '../../common/i18n.ts'
import { $, oncePerDoubleClick } from '../../common/ui-actions.ts'
import { changeSlideRatio, pageLimit } from '../../slides/slide-geometry.ts'
import { ensureSlideGroups } from '../../slides/slide-groups.ts'
import type { PresentationDocument, Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { storedGroupPage } from '../pages/choices.ts'
import { focusGroup } from '../pages/navigation.ts'
import { canMovePage } from '../pages/page-actions.ts'
import { renderPage } from '../pages/render-page.ts'

/** The document may have changed its shape meanwhile. */
function fittingPage(slide: Slide, { aspectRatio = '16:9' }: PresentationDocument): Slide {
  // A page without a ratio of its own counts as fitting and comes back as it is.
  return (slide.aspectRatio ?? aspectRatio) === aspectRatio ? slide : changeSlideRatio(slide, aspectRatio)
}

/** The group has lost its last page; it stays in sight, empty. */
function showEmptyGroup(): void {
  session.viewingGroupPages = true
  renderPage()
  focusGroup()
}

function remove(): void {
  // A document keeps at least one page. A missing model counts as 0 pages and ends here too.
  if ((session.model?.slides.length ?? 0) < 2) return
  session.change(() => {
    const { slides, groups } = session.model!
    const { index: position, selectedGroup } = session
    const [slide] = slides.splice(position, 1)
    session.removedPages.push({ slide: slide!, position })
    $('#slide-page-undo-message').textContent = t('已移除第 {0} 页，可撤销。', [position + 1])
    // The index stays, so the page that followed becomes current; after the last page it is the
    // one before. With five pages, removing index 4 gives 3.
    session.index = Math.min(position, slides.length - 1)

    const isSelected = (page: Slide | undefined) => page !== undefined && (page.groupId ?? '') === selectedGroup
    // The page that moved up may belong to the next group. In 'a1 a2 b1', removing a2 leaves index
    // 1 on b1, so the page before, a1, is taken to stay in the group.
    if (groups?.length && !isSelected(session.slide())) {
      if (isSelected(slides[session.index - 1])) session.index -= 1
      else if (selectedGroup && !storedGroupPage(selectedGroup)) {
        showEmptyGroup()
        // `showEmptyGroup` has already rendered and set the focus; going on would render again and
        // move the focus to a page.
        return
      }
    }
    renderPage({ takesFocus: true })
  })
}

function restore(): void {
  if (!session.removedPages.length || session.model!.slides.length >= pageLimit) return
  session.change(() => {
    const model = session.model!
    // The last page removed comes back first, so each position fits the list as it was right after
    // that removal.
    const { slide, position } = session.removedPages.pop()!
    const page = fittingPage(slide, model)
    model.slides.splice(position, 0, page)
    // Its group may have gone too.
    if (model.groups?.length) ensureSlideGroups(model)
    // Looked up instead of taken from `position`, which may lie past the end. `splice` then
    // appends: position 3 in a list of two pages gives index 2.
    session.index = model.slides.indexOf(page)
    $('#slide-page-undo-message').textContent = session.removedPages.length ? t('还有已移除的页面，可继续撤销。') : ''
    renderPage({ takesFocus: true })
  })
}

function move(offset: 1 | -1): void {
  if (!canMovePage(offset)) return
  session.change(() => {
    const { slides } = session.model!
    const [slide] = slides.splice(session.index, 1)
    // The index moves between taking out and putting in. With a, b, c and offset 1 on b, taking b
    // out leaves a, c, and putting it in at 2 gives a, c, b. The moved page stays current.
    session.index += offset
    slides.splice(session.index, 0, slide!)
    renderPage({ takesFocus: true })
  })
}

const clickMove = (offset: 1 | -1) => oncePerDoubleClick(() => move(offset))

export function setupRemoval(): void {
  $('#slide-remove').addEventListener('click', oncePerDoubleClick(remove))
  $('#slide-page-restore').addEventListener('click', oncePerDoubleClick(restore))
  $('#slide-up').addEventListener('click', clickMove(-1))
  $('#slide-down').addEventListener('click', clickMove(1))
}
