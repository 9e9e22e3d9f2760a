// The order in which the operator looks for a document.

import type { DeckDetails } from '../../../common/frames/presentation.ts'

/** Those opened last first, then by title with numbers as numbers; the example is last. */
export function inListOrder(decks: readonly DeckDetails[], opened: readonly string[], language: string): DeckDetails[] {
  const { compare } = new Intl.Collator(language, { numeric: true, sensitivity: 'base' })
  const place = ({ deckId }: DeckDetails) => {
    const index = opened.indexOf(deckId)
    return index < 0 ? opened.length : index
  }
  return decks.toSorted(
    (one, other) =>
      Number(one.example ?? false) - Number(other.example ?? false) ||
      place(one) - place(other) ||
      compare(one.title, other.title),
  )
}
