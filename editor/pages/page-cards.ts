// One card for each page: its picture, its name, and in the overview of a group the way to the canvas.

import { t } from '../../common/i18n.ts'
import { element, iconButton } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import type { Editor } from '../types.ts'
import { pageLabel } from './page-label.ts'

export function nameCard(card: HTMLElement, label: string): void {
  card.title = label
  card.querySelector('.slide-page-caption')!.textContent = label
}

export function createPageCard({ session, operations }: Editor, slide: Slide, position: number): HTMLElement {
  const card = element('button', 'slide-thumbnail-card')
  card.type = 'button'
  card.append(operations.pageThumbnail(slide).canvas, element('span', 'slide-page-caption'))
  nameCard(card, pageLabel(slide, position))
  card.addEventListener('click', () => operations.selectPage(position, true))

  const item = element('li')
  item.dataset.pageIndex = String(position)
  item.draggable = true
  item.append(card)
  if (session.viewingGroupPages) {
    const edit = iconButton(t('编辑第 {0} 页', [position + 1]), 'edit', () => operations.editGroupPage(position))
    edit.classList.add('slide-card-edit')
    item.append(edit)
  }
  markCard(item, position === session.index)
  return item
}

/** In the overview Tab stops at the current page alone, and the arrows go through all. */
export function markCard(item: Element, isCurrent: boolean): void {
  const edit = item.querySelector<HTMLElement>('.slide-card-edit')
  const card = item.querySelector<HTMLElement>('.slide-thumbnail-card')!
  card.ariaCurrent = isCurrent ? 'page' : null
  if (!edit) return
  card.tabIndex = edit.tabIndex = isCurrent ? 0 : -1
}
