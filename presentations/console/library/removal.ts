// Deletes a document, after asking. What is on the screens stays, and so do the pages of their last frame.

import { deckDetailsKey, deckSnapshotKey, deckSourceKey } from '../../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { $, answerOf, type FeedbackState, showFeedback } from '../../../common/ui-actions.ts'
import type { Selection } from '../selection.ts'
import type { Decks } from './decks.ts'
import type { DeckList } from './list.ts'

interface RemovalOptions {
  decks: Decks
  list: DeckList
  selection: Selection
  liveDeck(): string | undefined
  lastProjection(): PresentationFrame | undefined
  flowWith(deckId: string): Promise<string | undefined>
  removed(deckId: string): void
  report(message: string, state?: FeedbackState): void
}

/** With `keepPages` only a mark takes the place of the details, so that the document can still be drawn. */
async function deleteRecords({ deckId, revision, sourceHash }: DeckDetails, keepPages: boolean): Promise<void> {
  await storage.write(async access => {
    if (sourceHash) {
      const source = deckSourceKey(sourceHash)
      if ((await access.get('presentations', source)) === deckId) access.delete('presentations', source)
    }
    if (keepPages) {
      access.put('presentations', deckDetailsKey(deckId), { deleted: true })
      return
    }
    if (revision) access.delete('presentations', deckSnapshotKey(deckId))
    access.delete('presentations', deckId)
    access.delete('presentations', deckDetailsKey(deckId))
  })
}

/** Answers what asks for a document's deletion. */
export function setupRemoval({
  decks,
  list,
  selection,
  liveDeck,
  lastProjection,
  flowWith,
  removed,
  report,
}: RemovalOptions): (deckId: string) => void {
  async function remove(deck: DeckDetails): Promise<void> {
    const { deckId } = deck
    await deleteRecords(deck, lastProjection()?.deckId === deckId)
    decks.remove(deckId)
    if (selection.current()?.deckId === deckId) selection.select(decks.all().find(({ example }) => !example))
    removed(deckId)
    // The file input stands for the button that is seen in its place.
    list.focus($('#presentation-file'))
    report(t('已从演示文件列表删除。'), 'success')
  }

  /** Doesn't wait for the flows of a year: the line about them follows, but never in the next document's question. */
  async function isConfirmed({ deckId, title }: DeckDetails): Promise<boolean> {
    const warning = $('#presentation-delete-flow')
    let isAsking = true
    const warn = (flow?: string) => {
      if (!isAsking || flow === undefined) return
      showFeedback(warning, t('流程「{0}」会用到这份文档，删除后其中的页面无法上屏。', [flow]))
    }
    $('#presentation-delete-name').textContent = title
    showFeedback(warning)
    flowWith(deckId).then(warn).catch(console.error)
    const answer = await answerOf($('#presentation-delete-dialog'))
    isAsking = false
    return answer === 'delete'
  }

  return async deckId => {
    const deck = decks.find(deckId)
    if (deck && liveDeck() !== deckId && !(await isConfirmed(deck))) return
    // Also what went to the screens while the question was open stays.
    if (!deck || liveDeck() === deckId) return
    await remove(deck).catch(error => report(interfaceErrorMessage(error, '无法删除演示文件。'), 'error'))
  }
}
