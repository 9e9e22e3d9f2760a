// The document library: the list of documents, what can be done with each, and the page buttons under the preview.

import { setupPresentationCloud } from '../../account/slide-cloud.ts'
import { sameRevision } from '../../common/deck-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { interfaceErrorMessage } from '../../common/i18n.ts'
import { $, type FeedbackState, setFeedbackState } from '../../common/ui-actions.ts'
import { findNewestPage } from '../pages.ts'
import type { Area, Library } from './area.ts'
import type { CardCommands } from './library/card.ts'
import { createDecks } from './library/decks.ts'
import { createEditing, type LoadEditor } from './library/editing.ts'
import { setupImportGuide } from './library/import-guide.ts'
import { createDeckList } from './library/list.ts'
import { newTitle } from './library/names.ts'
import { setupPagination } from './library/pagination.ts'
import { setupRemoval } from './library/removal.ts'
import { createTransfers } from './library/transfers.ts'
import { samePlace } from './selection.ts'

export function createLibrary(
  area: Area,
  loadEditor: LoadEditor = () => import('../../editor/slide-editor.ts'),
): Library {
  const { options, selection } = area
  const { screens, lastProjection, flowWith, removed } = options

  /** The document that is on the screens, and must stay. */
  function liveDeck(): string | undefined {
    const shown = screens.shown()
    return shown?.kind === 'presentation' ? shown.deckId : undefined
  }

  const report = (message: string, state: FeedbackState = '') =>
    setFeedbackState($('#presentation-feedback'), message, state)

  const decks = createDecks({
    selection,
    lastProjection,
    changed: () => list.renderFiles(),
    loaded(failure) {
      if (failure !== undefined) report(interfaceErrorMessage(failure, '无法读取演示文件列表。'), 'error')
      else if (list.hasFailed()) report('')
      list.setFailed(failure !== undefined)
    },
  })
  const cloud = setupPresentationCloud({
    host: $('#presentation-list-header'),
    notice: report,
    canTransfer: () => !transfers.isBusy() && !editing.editor()?.isOpen(),
    newTitle: title => newTitle(title, decks.all()),
    changed: decks.refresh,
  })
  const commands: CardCommands = {
    open: withDocument(() => void area.booth.open()),
    edit: withDocument(() => void editing.editDocument(false)),
    copy: withDocument(() => void editing.editDocument(true)),
    export: withDocument(() => transfers.exportSelected()),
    remove: deckId => askToRemove(deckId),
  }
  const list = createDeckList({ decks, selection, liveDeck, commands, cloud })
  const askToRemove = setupRemoval({ decks, list, selection, liveDeck, lastProjection, flowWith, removed, report })
  const transfers = createTransfers({ area, decks, list, report })
  const editing = createEditing({ area, loadEditor, decks, list, report })
  setupPagination({ selection, liveDeck, lastProjection, report })
  setupImportGuide(transfers.isBusy)
  $('#presentation-broadcast').addEventListener('click', () => void area.booth.open())

  /** Selects the document at the page that was chosen last. */
  function select(deckId: string): void {
    const deck = decks.find(deckId)
    if (deck) selection.select(deck)
  }

  function withDocument(command: () => void): (deckId: string) => void {
    return deckId => {
      select(deckId)
      command()
    }
  }

  /** Selects a page of a listed document; the screens stay as they are. */
  function preview({ deckId, page }: Pick<PresentationFrame, 'deckId' | 'page'>, step?: number): boolean {
    const deck = decks.find(deckId)
    if (deck) selection.select({ ...deck, page: Math.min(page, deck.pages), ...(step && { step }) })
    return deck !== undefined
  }

  return {
    open: decks.open,
    refresh: decks.refresh,
    async enter() {
      await decks.open()
      const live = lastProjection()
      const last = live && !live.quickUse ? live : (options.getScenePpt() ?? area.booth.scene())
      // A save may have replaced the revision on the screens: then the saved page shows, wherever it stands by now.
      const isReplaced = last && !sameRevision(decks.find(last.deckId), last)
      const target = (isReplaced && (await findNewestPage(last))?.state) || last
      // What the operator has pressed goes before what the session had shown.
      if (editing.isPreparing()) return
      if (!options.sessionActive()) {
        area.booth.close()
        return
      }
      if (target && !sameRevision(decks.find(target.deckId), target)) preview(target)
      // With its step and its custom show, or the next press would take back lines or leave the show's order.
      else if (target && !samePlace(selection.current(), target)) selection.select(target)
      await area.booth.open({ requireActive: true, isAutomatic: true })
    },
    async previewDeck(deckId, page, { signal, step = 1 }) {
      await decks.open()
      return !signal.aborted && preview({ deckId, page }, step)
    },
    importForFlow: transfers.importForFlow,
    report,
    focus: () => list.focus($('#presentation-create')),
    edit: editing.editDocument,
    isEditing: () => editing.editor()?.isOpen() ?? false,
    openQuick: editing.openQuick,
    opened: decks.remember,
    forgetReturn: editing.forgetReturn,
  }
}
