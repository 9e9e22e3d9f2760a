// One card for each page: its picture, its name, and in the overview of a group the way to the canvas. A page keeps its
// card, so that a change of one page in 500 touches one card.

import { t } from '../../common/i18n.ts'
import { element, iconButton } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import type { Editor } from '../types.ts'
import { placeItems, positionOf } from './list-items.ts'
import { pageLabel } from './page-label.ts'

const cardIn = (item: Element) => item.querySelector<HTMLElement>('.slide-thumbnail-card')!
const editButtonIn = (item: Element) => item.querySelector<HTMLElement>('.slide-card-edit')

function createItem({ session, operations }: Editor, slide: Slide): HTMLElement {
  const item = element('li')
  item.draggable = true
  const card = element('button', 'slide-thumbnail-card')
  card.type = 'button'
  card.append(operations.pageThumbnail(slide).canvas, element('span', 'slide-page-caption'))
  card.addEventListener('click', () => operations.selectPage(positionOf(item), true))
  item.append(card)
  if (session.viewingGroupPages) {
    const edit = iconButton('', 'edit', () => operations.editGroupPage(positionOf(item)))
    edit.classList.add('slide-card-edit')
    item.append(edit)
  }
  return item
}

/** In the overview Tab stops at the current page alone, and the arrows go through all. */
export function markCard(item: Element, isCurrent: boolean): void {
  const card = cardIn(item)
  const edit = editButtonIn(item)
  card.ariaCurrent = isCurrent ? 'page' : null
  if (edit) card.tabIndex = edit.tabIndex = isCurrent ? 0 : -1
}

export function nameCard(item: HTMLElement, slide: Slide, position: number): void {
  const label = pageLabel(slide, position)
  const card = cardIn(item)
  const edit = editButtonIn(item)
  item.dataset.pageIndex = String(position)
  if (card.title === label) return
  card.title = label
  card.querySelector('.slide-page-caption')!.textContent = label
  if (edit) edit.ariaLabel = edit.title = t('编辑第 {0} 页', [position + 1])
}

export interface PageCards {
  /** Shows these pages in this order. */
  show(slides: readonly Slide[]): void
}

export function createPageCards(editor: Editor, list: HTMLElement): PageCards {
  const { session } = editor
  const items = new WeakMap<Slide, HTMLElement>()

  function itemOf(slide: Slide): HTMLElement {
    const known = items.get(slide)
    if (known && (editButtonIn(known) !== null) === session.viewingGroupPages) return known
    const item = createItem(editor, slide)
    items.set(slide, item)
    return item
  }

  return {
    show(slides) {
      const current = session.slide()
      const positions = new Map(session.model?.slides.map((slide, position) => [slide, position]))
      const shown = slides.map(slide => {
        const item = itemOf(slide)
        nameCard(item, slide, positions.get(slide)!)
        markCard(item, slide === current)
        return item
      })
      placeItems(list, shown)
    },
  }
}
