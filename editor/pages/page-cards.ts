// One card for each page: its picture, its name, and in the overview of a group the way to the canvas. A page keeps its
// card, so that a change of one page in 500 touches one card. What is pressed on it, the rail hears.

import { t } from '../../common/i18n.ts'
import { element, iconButton } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { pageThumbnail } from '../canvas/thumbnails.ts'
import { session } from '../given.ts'
import { placeItems } from './list-items.ts'
import { pageLabel } from './page-label.ts'

const cardIn = (item: Element) => item.querySelector<HTMLElement>('.slide-thumbnail-card')!
const editButtonIn = (item: Element) => item.querySelector<HTMLElement>('.slide-card-edit')

function createItem(slide: Slide): HTMLElement {
  const item = element('li')
  item.draggable = true
  const card = element('button', 'slide-thumbnail-card')
  card.type = 'button'
  card.append(pageThumbnail(slide).canvas, element('span', 'slide-page-caption'))
  item.append(card)
  if (session.viewingGroupPages) {
    const edit = iconButton('', 'edit')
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

const items = new WeakMap<Slide, HTMLElement>()

function itemFor(slide: Slide): HTMLElement {
  const known = items.get(slide)
  if (known && (editButtonIn(known) !== null) === session.viewingGroupPages) return known
  const item = createItem(slide)
  items.set(slide, item)
  return item
}

/** Shows these pages in this order. */
export function showPageCards(list: HTMLElement, slides: readonly Slide[]): void {
  const current = session.slide()
  const positions = new Map(session.model?.slides.map((slide, position) => [slide, position]))
  const shown = slides.map(slide => {
    const item = itemFor(slide)
    nameCard(item, slide, positions.get(slide)!)
    markCard(item, slide === current)
    return item
  })
  placeItems(list, shown)
}
