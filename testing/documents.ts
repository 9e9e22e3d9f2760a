// Presentation documents in a test's library, as the document library stores them. The library may be that of a
// page (`openConsole` and `openPart` hand their requests on with `handle`) or that of a program that has not
// started yet (`storeInProgram` in its `prepare`).

import { createHash } from 'node:crypto'
import { deckDetailsKey } from '../common/deck-records.ts'
import type { DeckDetails } from '../common/frames/presentation.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import { createStorage } from '../desktop/storage-host.ts'
import { deckDetails } from '../slides/deck-details.ts'
import { newSlide } from '../slides/slide-geometry.ts'
import type { PresentationDocument, Slide } from '../slides/types.ts'

type Changes = Partial<Slide>

/** Pages with the number of each as its title and its `flowPageId`, changed one by one. */
export const makePages = (count: number, change: (page: number) => Changes = () => ({})): Slide[] =>
  Array.from({ length: count }, (_, index) => {
    const page = index + 1
    return { ...newSlide(`第 ${page} 页`), flowPageId: `page-${page}`, ...change(page) }
  })

/** Stands in a record for a file whose bytes the library gets with it. */
export function storeFile(library: LibraryHandle, bytes: Uint8Array, type: string, name?: string): Blob {
  const id = createHash('sha256').update(bytes).digest('hex')
  library.importAsset(id, bytes)
  return { $asset: id, type, ...(name && { name, lastModified: 0 }) } as unknown as Blob
}

/** Stores the document with its details, and gives these. */
export function storeDocument(
  library: LibraryHandle,
  given: Partial<PresentationDocument> & { slides: Slide[] },
  more: Partial<DeckDetails> = {},
): DeckDetails {
  const document = { deckId: 'deck', revision: 'first', title: '活水的江河', ...given }
  const { deckId } = document
  const details: DeckDetails = { ...deckDetails(document), ...more }
  library.commit([
    { space: 'presentations', key: deckId, type: 'put', value: document },
    { space: 'presentations', key: deckDetailsKey(deckId), type: 'put', value: details },
  ])
  return details
}

/** For `prepare` of `startProgram`. */
export function storeInProgram({ data }: { data: string }, store: (library: LibraryHandle) => void): void {
  const library = createStorage({ directory: data })
  store(library)
  library.close()
}
