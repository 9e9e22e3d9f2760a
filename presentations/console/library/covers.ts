// The first pages of documents as small pictures. Each is painted once, when its card comes into sight.

import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { atFirstSight, element } from '../../../common/ui-actions.ts'
import { paintBooth } from '../paint-booth.ts'

const coverSize = { width: 320, height: 180 }
const pageWidth = 1600

export interface Covers {
  /** The same picture for as long as the document keeps its revision. */
  of(deck: DeckDetails): HTMLCanvasElement
  /** Forgets the pictures of all other documents, and tries again what could not be drawn. */
  keep(decks: readonly DeckDetails[]): void
}

const nameOf = ({ deckId, revision = '' }: DeckDetails): string => `${deckId} ${revision}`

export function createCovers(): Covers {
  const covers = new Map<string, HTMLCanvasElement>()
  const shown = new WeakMap<Element, DeckDetails>()
  const failed = new Set<Element>()
  const sight = atFirstSight(target => {
    // In the pixels in which it is shown: a smaller or larger picture would lose strokes of its letters.
    const scale = (target.clientWidth * devicePixelRatio) / pageWidth
    paintBooth(target as HTMLCanvasElement, { ...shown.get(target)!, page: 1, step: 1 }, scale).catch(() => {
      failed.add(target)
    })
  })

  return {
    of(deck) {
      let cover = covers.get(nameOf(deck))
      if (!cover) {
        cover = Object.assign(element('canvas', 'presentation-cover card-cover'), coverSize)
        covers.set(nameOf(deck), cover)
        shown.set(cover, deck)
        sight.observe(cover)
      }
      return cover
    },
    keep(decks) {
      const names = new Set(decks.map(nameOf))
      for (const [name, cover] of covers) {
        if (names.has(name)) continue
        sight.unobserve(cover)
        failed.delete(cover)
        covers.delete(name)
      }
      for (const cover of failed) sight.observe(cover)
      failed.clear()
    },
  }
}
