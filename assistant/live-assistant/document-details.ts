// What lists and panels know of a document, as the library has it now.

import { deckDetailsKey } from '../../common/deck-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import type { StorageClient } from '../../common/storage.ts'
import { readDeckDetails } from '../../presentations/presentations.ts'

/** Nothing when the document has been deleted. */
export async function readDetails(
  reader: Pick<StorageClient, 'get'>,
  deckId: string,
): Promise<DeckDetails | undefined> {
  return readDeckDetails(await reader.get('presentations', deckDetailsKey(deckId), { files: false }))
}
