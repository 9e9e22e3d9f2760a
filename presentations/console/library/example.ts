// The example document that a new library gets, once.

import { deckDetailsKey } from '../../../common/deck-records.ts'
import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { storage } from '../../../common/storage.ts'
import { deckDetails } from '../../../slides/deck-details.ts'
import { readDeckDetails } from '../../pages.ts'

/**
 * Builds and stores the example document when the preferences hold no id for one, and otherwise
 * only looks up the details under that id. The id is recorded together with the document, so an id
 * whose details are gone yields nothing instead of a new example.
 */
const exampleDeckKey = 'hanxing-presentation-example-v1'

const readExampleId = () => storage.get('preferences', exampleDeckKey)

async function readExample(deckId: string): Promise<DeckDetails | undefined> {
  return readDeckDetails(await storage.get('presentations', deckDetailsKey(deckId)))
}

/** Nothing once the operator has deleted it. */
export async function seedExampleDeck(): Promise<DeckDetails | undefined> {
  const known = await readExampleId()
  if (typeof known === 'string') return readExample(known)

  const { createExamplePresentation } = await import('../../../editor/slide-editor.ts')
  const deckId = crypto.randomUUID()
  const document = { ...(await createExamplePresentation()), deckId, revision: crypto.randomUUID() }
  const details: DeckDetails = { ...deckDetails(document), example: true }
  try {
    // `add` fails on a key that exists, where `put` would replace the id another window has just
    // stored.
    await storage.write(access => {
      access.add('preferences', exampleDeckKey, deckId)
      access.add('presentations', deckId, document)
      access.add('presentations', deckDetailsKey(deckId), details)
    })
    return details
  } catch (error) {
    // Another window may have been first.
    const other = (error as Error).name === 'ConstraintError' ? await readExampleId() : undefined
    // The window that comes second lists the first one's document, not the one it built under its
    // own id.
    if (typeof other === 'string') return readExample(other)
    throw error
  }
}
