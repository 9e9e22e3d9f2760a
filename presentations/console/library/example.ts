// The example document that a new library gets, once.

import { deckDetailsKey } from '../../../common/deck-records.ts'
import type { DeckDetails, PresentationState } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { deckDetails } from '../../../slides/deck-details.ts'
import type { PresentationDocument } from '../../../slides/types.ts'
import { readDeckDetails } from '../../presentations.ts'
import { storeSaved } from './save.ts'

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
    await storage.write(access => {
      access.add('preferences', exampleDeckKey, deckId)
      access.add('presentations', deckId, document)
      access.add('presentations', deckDetailsKey(deckId), details)
    })
    return details
  } catch (error) {
    // Another window may have been first.
    const other = (error as Error).name === 'ConstraintError' ? await readExampleId() : undefined
    if (typeof other === 'string') return readExample(other)
    throw error
  }
}

/** The first start makes it before the operator has chosen a language. Once edited, it's no example any more. */
export async function translateExampleDeck(
  example: DeckDetails,
  live: PresentationState | undefined,
): Promise<DeckDetails> {
  if (example.title === t('会议议程（示例）')) return example
  const { createExamplePresentation } = await import('../../../editor/slide-editor.ts')
  const { title, slides: texts } = await createExamplePresentation()
  const stored = (await storage.get('presentations', example.deckId, { files: false })) as PresentationDocument
  const slides = stored.slides.map((slide, index) => {
    const { title, body, backgroundName } = texts[index] ?? slide
    return { ...slide, title, body, ...(backgroundName && { backgroundName }) }
  })
  return storeSaved({ ...stored, title, slides }, example.page, () => live, { example: true })
}
