// Makes a page or a group the current one, and leads from a group's pages to the canvas and back.

import { $ } from '../../common/ui-actions.ts'
import type { Editor, PageOperations } from '../types.ts'
import type { PageChoices } from './choices.ts'
import type { Navigation } from './navigation.ts'
import { groupOf } from './page-label.ts'

export function createChoosing(
  editor: Editor,
  { moveMark }: Navigation,
  { inserted }: PageChoices,
): Pick<PageOperations, 'selectPage' | 'selectGroup' | 'editGroupPage'> {
  const { session } = editor
  const backButton = $('#slide-back-to-group-pages')

  /** Recorded on both sides, so that undo leads to the page where the change was made. */
  function goElsewhere(move: () => void): void {
    editor.operations.finishCanvasText()
    session.captureCheckpoint()
    session.report('')
    move()
    session.captureCheckpoint()
  }

  function selectPage(position: number, focus = false): void {
    const slide = session.model?.slides[position]
    if (!slide || !session.isReady()) return
    goElsewhere(() => {
      inserted.clear()
      const group = groupOf(slide)
      const isInSight = session.viewingGroupPages && group === session.selectedGroup
      session.index = position
      session.selectedGroup = group
      if (isInSight) moveMark()
      else editor.operations.renderPage(focus)
      const card = editor.operations.currentCard()
      if (focus) card?.focus()
      else card?.scrollIntoView({ block: 'nearest' })
    })
  }

  function editGroupPage(position = session.index): void {
    const slide = session.model?.slides[position]
    if (!slide || !session.isReady()) return
    if (!session.viewingGroupPages || groupOf(slide) !== session.selectedGroup) return
    session.viewingGroupPages = false
    selectPage(position)
    session.focus(backButton)
  }

  function returnToGroup(): void {
    if (!session.isReady()) return
    goElsewhere(() => {
      session.viewingGroupPages = true
      editor.operations.renderPage()
      session.focus(editor.operations.currentCard())
      editor.operations.revealGroup()
    })
  }

  backButton.addEventListener('click', returnToGroup)
  $('#slide-edit-selected-page').addEventListener('click', () => editGroupPage())
  $('#slide-previous-page').addEventListener('click', () => selectPage(session.index - 1))
  $('#slide-next-page').addEventListener('click', () => selectPage(session.index + 1))

  return {
    selectPage,
    editGroupPage,
    selectGroup(id) {
      if (!session.isReady()) return
      goElsewhere(() => {
        inserted.clear()
        session.selectedGroup = id
        session.viewingGroupPages = true
        const page = editor.operations.storedGroupPage(id)
        if (page) session.index = session.model!.slides.indexOf(page)
        editor.operations.renderPage()
        editor.operations.focusGroup()
      })
    },
  }
}
