// Which of the commands for the current page can be used now.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { pageLimit } from '../../slides/slide-geometry.ts'
import type { Editor, PageOperations } from '../types.ts'
import { groupOf } from './page-label.ts'

export function createPageActions({ session }: Editor): Pick<PageOperations, 'updatePageActions' | 'canMovePage'> {
  const create = ['.slide-page-create-blank', '.slide-page-create-layout', '#slide-add']
  const creators = create.map(selector => $<HTMLButtonElement>(selector))
  const command = (name: string) => $<HTMLButtonElement>(`#slide-${name}`)
  const copy = command('copy')
  const up = command('up')
  const down = command('down')
  const remove = command('remove')
  const more = command('page-more')
  const restore = command('page-restore')
  const previous = command('previous-page')
  const next = command('next-page')

  function canMovePage(offset: 1 | -1): boolean {
    const slide = session.slide()
    const neighbour = session.model?.slides[session.index + offset]
    return slide !== undefined && neighbour !== undefined && groupOf(slide) === groupOf(neighbour)
  }

  return {
    canMovePage,
    updatePageActions() {
      const { model, index } = session
      const slide = session.slide()
      if (!model || !slide) return
      const count = model.slides.length
      const isFull = count >= pageLimit
      // The cards of an empty group leave a page current that nobody sees.
      const isOutOfSight = session.viewingGroupPages && groupOf(slide) !== session.selectedGroup

      for (const creator of creators) creator.disabled = isFull
      copy.disabled = isFull || isOutOfSight
      up.disabled = isOutOfSight || !canMovePage(-1)
      down.disabled = isOutOfSight || !canMovePage(1)
      remove.disabled = isOutOfSight || count === 1
      more.hidden = more.disabled = isOutOfSight
      $('#slide-edit-selected-page').hidden = isOutOfSight

      const position = t('第 {0} / {1} 页', [index + 1, count])
      $('#slide-page-position').textContent = $('#slide-stage-position').textContent = position
      previous.disabled = index === 0
      next.disabled = index === count - 1
      $('#slide-page-undo').hidden = !session.removedPages.length
      restore.disabled = isFull
    },
  }
}
