// Which of the commands for the current page can be used now.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { pageLimit } from '../../slides/slide-geometry.ts'
import { session } from '../given.ts'
import { groupOf } from './page-label.ts'

const creators = ['.slide-page-create-blank', '.slide-page-create-layout', '#slide-add']

/**
 * A page moves within its group only. With pages in groups A, A, B the second can go up but not
 * down. At either end of the document there is no neighbour, which also gives false.
 */
export function canMovePage(offset: 1 | -1): boolean {
  const slide = session.slide()
  const neighbour = session.model?.slides[session.index + offset]
  return slide !== undefined && neighbour !== undefined && groupOf(slide) === groupOf(neighbour)
}

export function updatePageActions(): void {
  const { model, index } = session
  const slide = session.slide()
  if (!model || !slide) return
  const count = model.slides.length
  const isFull = count >= pageLimit
  // The cards of an empty group leave a page current that nobody sees.
  const isOutOfSight = session.viewingGroupPages && groupOf(slide) !== session.selectedGroup
  const disable = (selector: string, isDisabled: boolean) => {
    $<HTMLButtonElement>(selector).disabled = isDisabled
  }

  for (const creator of creators) disable(creator, isFull)
  // A copy adds a page, so it stops at the limit like the buttons that create one.
  disable('#slide-copy', isFull || isOutOfSight)
  disable('#slide-up', isOutOfSight || !canMovePage(-1))
  disable('#slide-down', isOutOfSight || !canMovePage(1))
  // A document keeps at least one page.
  disable('#slide-remove', isOutOfSight || count === 1)
  disable('#slide-page-more', isOutOfSight)
  $('#slide-page-more').hidden = isOutOfSight
  $('#slide-edit-selected-page').hidden = isOutOfSight

  const position = t('第 {0} / {1} 页', [index + 1, count])
  $('#slide-page-position').textContent = $('#slide-canvas-position').textContent = position
  // Stepping goes through the whole document, so groups do not matter here, unlike for moving.
  disable('#slide-previous-page', index === 0)
  disable('#slide-next-page', index === count - 1)
  $('#slide-page-undo').hidden = !session.removedPages.length
  // A restored page counts towards the limit too, so with a full document the button shows but
  // rests.
  disable('#slide-page-restore', isFull)
}
