// Deletes a document, after asking. What is on the screens stays, and so do the pages of their last frame.

import { deckDetailsKey, deckSnapshotKey, deckSourceKey } from '../../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { $, answerOf, type FeedbackState } from '../../../common/ui-actions.ts'
import type { Selection } from '../selection.ts'
import type { Decks } from './decks.ts'
import type { DeckList } from './list.ts'

interface RemovalOptions {
  decks: Decks
  list: DeckList
  selection: Selection
  liveDeck(): string | undefined
  lastProjection(): PresentationFrame | undefined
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

  return async deckId => {
    const deck = decks.find(deckId)
    if (deck && liveDeck() !== deckId) {
      $('#presentation-delete-name').textContent = deck.title
      if ((await answerOf($('#presentation-delete-dialog'))) !== 'delete') return
    }
    // Also what went to the screens while the question was open stays.
    if (!deck || liveDeck() === deckId) return
    await remove(deck).catch(error => report(interfaceErrorMessage(error, '无法删除演示文件。'), 'error'))
  }
}
