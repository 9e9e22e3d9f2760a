// Makes a page or a group the current one, and leads from a group's pages to the canvas and back.

import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { inserted, storedGroupPage } from './choices.ts'
import { currentCard } from './list-items.ts'
import { focusGroup, moveMark, revealGroup } from './navigation.ts'
import { groupOf } from './page-label.ts'
import { renderPage } from './render-page.ts'

/** Recorded on both sides, so that undo leads to the page where the change was made. */
function goElsewhere(move: () => void): void {
  // Text still being written has to reach the document first, or the checkpoint on the next line
  // would lack it.
  finishCanvasText()
  session.captureCheckpoint()
  session.report('')
  move()
  session.captureCheckpoint()
}

export function selectPage(position: number, focus = false): void {
  // A position outside the document finds no page, so the buttons for the previous and next page
  // do nothing at either end.
  const slide = session.model?.slides[position]
  if (!slide || !session.isReady()) return
  goElsewhere(() => {
    inserted.clear()
    const group = groupOf(slide)
    // Must be worked out before the two assignments below, which would make the groups equal in
    // any case.
    const isInSight = session.viewingGroupPages && group === session.selectedGroup
    session.index = position
    session.selectedGroup = group
    // Cards already in view are kept and just the mark moves.
    if (isInSight) moveMark()
    else renderPage({ takesFocus: focus })
    // Looked up after rendering, since the card may be a new element by then.
    const card = currentCard()
    if (focus) card?.focus()
    else card?.scrollIntoView({ block: 'nearest' })
  })
}

/** Leaves the group's pages for the canvas. */
export function editGroupPage(position = session.index): void {
  const slide = session.model?.slides[position]
  if (!slide || !session.isReady()) return
  if (!session.viewingGroupPages || groupOf(slide) !== session.selectedGroup) return
  // Set before selectPage, which would otherwise take the page as already in sight and only move
  // the mark.
  session.viewingGroupPages = false
  selectPage(position)
  session.focus($('#slide-back-to-group-pages'))
}

export function selectGroup(id: string): void {
  if (!session.isReady()) return
  goElsewhere(() => {
    inserted.clear()
    session.selectedGroup = id
    session.viewingGroupPages = true
    const page = storedGroupPage(id)
    // An empty group has no page, and the index then stays at the page of the group left behind.
    if (page) session.index = session.model!.slides.indexOf(page)
    renderPage()
    focusGroup()
  })
}

function returnToGroup(): void {
  if (!session.isReady()) return
  goElsewhere(() => {
    session.viewingGroupPages = true
    renderPage()
    session.focus(currentCard())
    revealGroup()
  })
}

export function setupChoosing(): void {
  $('#slide-back-to-group-pages').addEventListener('click', returnToGroup)
  // Wrapped, so that the click event isn't passed as the position.
  $('#slide-edit-selected-page').addEventListener('click', () => editGroupPage())
  $('#slide-previous-page').addEventListener('click', () => selectPage(session.index - 1))
  $('#slide-next-page').addEventListener('click', () => selectPage(session.index + 1))
}
