// The page rail: the document's groups and pages, and which of them is current.

import { renderPage } from './pages/render-page.ts'
import { type Editor, later, type PageOperations } from './types.ts'

export function createPages(editor: Editor): PageOperations {
  return {
    renderPage: focusPage => renderPage(editor, focusPage),
    renderPageNavigation: later,
    selectPage: later,
    selectGroup: later,
    editGroupPage: later,
    storedGroupPage: later,
    reorderGroup: later,
    canMovePage: later,
    finishGroupChange: later,
    movePageToGroup: later,
    focusGroup: later,
    revealGroup: later,
    askGroup: later,
    updatePageActions: later,
    updateRail: later,
    syncPageLabel: later,
    forgetPageChoices: later,
    currentCard: later,
  }
}
