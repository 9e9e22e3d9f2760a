// The records of a presentation document in the space `presentations`: their keys, and what the details
// tell of its groups. Pages write them, and so does the host for cloud copies and bundles.

import type { DeckDetails } from './frames/presentation.ts'

/** The summary by which lists and panels know a document without loading it. */
export const deckDetailsKey = (deckId: string): string => `details:${deckId}`

/** The document that an imported file became; the hash is the file's, after the importer's version. */
export const deckSourceKey = (hash: string): string => `source:${hash}`

/** The revision that was live when a save replaced it. */
export const deckSnapshotKey = (deckId: string): string => `snapshot:${deckId}`

type Document = Partial<Pick<DeckDetails, 'deckId'>>
type Version = Pick<DeckDetails, 'deckId' | 'revision'>
type Page = Pick<DeckDetails, 'deckId' | 'revision' | 'page'>

/** Whether both are of one document, whatever was corrected in between. */
export const sameDocument = (one: Document | undefined, other: Document | undefined): boolean =>
  one?.deckId !== undefined && one.deckId === other?.deckId

/** Whether both are of one document, as the same save has left it. */
export const sameRevision = (one: Version | undefined, other: Version | undefined): boolean =>
  one?.deckId === other?.deckId && one?.revision === other?.revision

/** Whether both are one page, as the same save has left it. */
export const samePage = (one: Page | undefined, other: Page | undefined): boolean =>
  sameRevision(one, other) && one?.page === other?.page

/** What a page is known by when its document has given it no id. */
export const pageKeyOf = (page: number): string => `legacy:${page}`

/** What a document's pages are known by through all its versions, under the name of each version. */
export type PageKeys = ReadonlyMap<string, readonly string[]>

export const versionName = ({ deckId, revision }: Version): string => JSON.stringify([deckId, revision])

/** Whether both are one page, whatever was corrected on it or has moved it in between. */
export const samePageByKey = (
  { state, pageKey }: { state: Page; pageKey?: string },
  page: Page,
  keys: PageKeys,
): boolean =>
  samePage(state, page) ||
  (pageKey !== undefined && sameDocument(state, page) && keys.get(versionName(page))?.[page.page - 1] === pageKey)

interface GroupedDocument {
  groups?: readonly { id: string; name: string }[] | undefined
  slides: readonly { groupId?: string | undefined }[]
}

/** The groups that have pages, each with the number of its first. */
export function groupNavigation({
  groups = [],
  slides,
}: GroupedDocument): { id: string; name: string; page: number }[] {
  return groups
    .map(({ id, name }) => ({ id, name, page: slides.findIndex(({ groupId }) => groupId === id) + 1 }))
    .filter(({ page }) => page > 0)
}
