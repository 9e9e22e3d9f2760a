// Shows the groups in the rail, and the pages there or, for a group, in place of the canvas.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import { hideCanvas } from '../canvas/preview.ts'
import { forgetThumbnails, watchThumbnail } from '../canvas/thumbnails.ts'
import { session } from '../given.ts'
import { forgetChoices, rememberChoice, scrolled } from './choices.ts'
import { updateRail } from './fold.ts'
import { groupRow, showGroupRows } from './group-rows.ts'
import { currentCard } from './list-items.ts'
import { updatePageActions } from './page-actions.ts'
import { markCard, nameCard, showPageCards } from './page-cards.ts'
import { groupOf } from './page-label.ts'

const findGroupList = () => $('#slide-group-list')
const findPageList = () => $('#slide-page-list')
/** Whose pages show, if the document has groups. */
let renderedGroup: string | undefined

/**
 * Finds the list item by the mark on its card, so it gives null when the current page is not among
 * the cards that show.
 */
const currentItem = () => findPageList().querySelector<HTMLElement>(':scope > :has(> [aria-current])')
/** Moving an element loses its focus and scrolls it back, so it only moves when it must. */
function place(element: HTMLElement, parent: HTMLElement, before: Element | null = null): void {
  if (element.parentElement !== parent) parent.insertBefore(element, before)
}

function arrange(isGrouped: boolean): void {
  const { viewingGroupPages } = session
  const panel = $('#slide-editor')
  const overview = $('#slide-group-pages')
  const groupList = findGroupList()
  const pageList = findPageList()
  // One list element serves both layouts. With groups it lives in the overview's grid; without
  // them it returns to the rail, right behind the list of groups.
  if (isGrouped) place(pageList, $('#slide-group-page-grid'))
  else place(pageList, $('#slide-editor-pages'), groupList.nextElementSibling)
  // The buttons for creating a page and for its menu exist once and move along: to the overview,
  // to the canvas, or to the rail if there are no groups.
  const grouped = viewingGroupPages ? '#slide-group-page-actions' : '#slide-canvas-page-actions'
  const actions = $(isGrouped ? grouped : '#slide-rail-page-actions')
  for (const action of ['.slide-page-create', '#slide-page-more']) place($(action), actions)

  // Has to be asked before the next line shows the overview, so that the canvas is hidden on
  // entering and not again at each render.
  if (viewingGroupPages && overview.hidden) hideCanvas()
  overview.hidden = !viewingGroupPages
  $('.slide-editor-content').hidden = viewingGroupPages
  // They would change a page that nobody sees.
  $<HTMLFieldSetElement>('.slide-commandbar').disabled = viewingGroupPages
  $('.slide-group-return').hidden = !isGrouped
  groupList.hidden = !isGrouped
  pageList.classList.toggle('slide-thumbnail-grid', isGrouped)
  panel.toggleAttribute('data-group-pages', viewingGroupPages)
  panel.toggleAttribute('data-grouped', isGrouped)
  $('#slide-pages-title').textContent = isGrouped ? t('分组') : t('文档页面')
  updateRail()
}

function nameGroup(name: string, pages: number): void {
  const canvasName = $('#slide-stage-group-name')
  $('#slide-group-pages-title').textContent = canvasName.textContent = canvasName.title = name
  $('#slide-group-pages-count').textContent = t('{0} 页', [pages])
  $('#slide-group-pages-empty').hidden = pages > 0
}

function watchThumbnails(slides: readonly Slide[]): void {
  const { viewingGroupPages } = session
  const current = session.slide()
  // The canvas paints the small picture of its own page.
  for (const slide of slides) {
    // In the overview the canvas is hidden, so there the current page's picture is watched like
    // the others.
    if (viewingGroupPages || slide !== current) watchThumbnail(slide)
  }
}

export function renderPageNavigation(focusPage = false): void {
  const { model } = session
  const current = session.slide()
  if (!model || !current) return
  const { slides, groups = [] } = model
  const pages = Map.groupBy(slides, groupOf)
  // The selected group may have been removed, or come from another document. An empty group still
  // counts as known, and so does the empty id while there are ungrouped pages.
  const isKnown = groups.some(({ id }) => id === session.selectedGroup) || pages.has(session.selectedGroup)
  // When the page is to take the focus its own group must be selected, or its card would not show.
  if (focusPage || !isKnown) session.selectedGroup = groupOf(current)
  const isGrouped = groups.length > 0
  const { selectedGroup, viewingGroupPages } = session

  const groupList = findGroupList()
  const pageList = findPageList()
  // Both positions are read before arrange, because moving a list scrolls it back.
  const pageScroll = pageList.scrollTop
  const groupScroll = groupList.scrollTop
  // renderedGroup still names the group of the previous render, whose position this is. A hidden
  // list would report 0 and overwrite the remembered position.
  if (renderedGroup !== undefined && pageList.checkVisibility()) scrolled.set(renderedGroup, pageScroll)
  renderedGroup = isGrouped ? selectedGroup : undefined
  arrange(isGrouped)
  // If an empty group is selected, the current page belongs to another one and is not remembered
  // for it.
  if (groupOf(current) === selectedGroup) rememberChoice()
  updatePageActions()

  // Comes before rows and cards are shown again; the pages that then show are watched anew at the
  // end.
  forgetThumbnails()
  // With groups A and B and one page outside them, the rows are ungrouped, A, B.
  const loose: SlideGroup[] = pages.has('') ? [{ id: '', name: t('未分组') }] : []
  const rows = isGrouped ? [...loose, ...groups] : []
  const pagesOf = ({ id }: SlideGroup) => pages.get(id) ?? []
  showGroupRows(groupList, rows, pagesOf)
  groupList.scrollTop = groupScroll

  const groupPages = pages.get(selectedGroup) ?? []
  nameGroup(rows.find(({ id }) => id === selectedGroup)?.name ?? '', groupPages.length)

  // Three cases: the overview shows the selected group's pages, a grouped document on the canvas
  // shows no cards, and a document without groups shows all pages in the rail.
  const shown = isGrouped ? (viewingGroupPages ? groupPages : []) : slides
  showPageCards(pageList, shown)
  const remembered = scrolled.get(selectedGroup)
  // Set after the cards are in place, since a shorter list would cut the position off. A group
  // shown for the first time starts at the top.
  pageList.scrollTop = isGrouped ? (remembered ?? 0) : pageScroll
  if (isGrouped) pageList.scrollLeft = 0
  watchThumbnails(shown)

  // A group without a remembered position is scrolled to its current page; otherwise the
  // operator's own scrolling is left as it was.
  if (focusPage) currentCard()?.focus()
  else if (viewingGroupPages && remembered === undefined) currentItem()?.scrollIntoView({ block: 'nearest' })
}

/** The current page is another one of those that show. */
export function moveMark(): void {
  rememberChoice()
  // The old mark has to be found and cleared before the new one is set, as currentItem returns
  // only the first marked item.
  const former = currentItem()
  if (former) markCard(former, false)
  // Cards carry their position in the document, not in the list. A page that is not shown has no
  // item, and then nothing is marked.
  const item = findPageList().querySelector(`:scope > [data-page-index="${session.index}"]`)
  if (item) markCard(item, true)
  updatePageActions()
}

/** The title of the current page has changed. */
export function syncPageLabel(): void {
  const item = currentItem()
  const slide = session.slide()
  if (item && slide) nameCard(item, slide, session.index)
}

/** The selected group's button takes the focus. */
export function focusGroup(): void {
  groupRow(session.selectedGroup)?.querySelector<HTMLElement>('.slide-group-toggle')?.focus()
}

/** Scrolls to the selected group and to the current page. */
export function revealGroup(): void {
  groupRow(session.selectedGroup)?.scrollIntoView({ block: 'nearest' })
  currentItem()?.scrollIntoView({ block: 'nearest' })
}

/** The document goes: so do cards and rows, with the pictures of up to 500 pages. */
export function forgetPages(): void {
  forgetChoices()
  // Otherwise the next render would store the scroll position of the emptied list under a group of
  // the document that has gone.
  renderedGroup = undefined
  // Rows taken out here are no longer connected, so showGroupRows builds new ones even for equal
  // content.
  findGroupList().replaceChildren()
  findPageList().replaceChildren()
}
