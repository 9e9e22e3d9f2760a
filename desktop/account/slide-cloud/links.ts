// Which cloud copy each document of this computer belongs to, and how far the two have moved apart.
import { randomUUID } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type {
  CloudDocument,
  SlideCloudLink,
  SlideCloudLinkView,
  SlideCloudState,
} from '../../../common/account-records.ts'
import { deckDetailsKey } from '../../../common/deck-records.ts'
import type { LibraryHandle, LibraryOperation } from '../../../common/storage-types.ts'
import { type CloudDeck, contentHash } from '../slide-cloud-format.ts'

const space = 'slideCloudLinks'

/** Each account has links of its own. */
const linkKey = (accountId: number, deckId: string): string => `${accountId}:${deckId}`

export const newLink = (): SlideCloudLink => ({ cloudId: randomUUID(), version: 0, fingerprint: '' })

export const readLink = (library: LibraryHandle, accountId: number, deckId: string): SlideCloudLink | undefined =>
  library.get(space, linkKey(accountId, deckId)) as SlideCloudLink | undefined

export const putLink = (accountId: number, deckId: string, link: SlideCloudLink): LibraryOperation => ({
  space,
  key: linkKey(accountId, deckId),
  type: 'put',
  value: link,
})

/** Nothing for a deck without pages of its own, such as an imported PDF. */
export function readDeck(library: LibraryHandle, deckId: string): CloudDeck | undefined {
  const deck = library.get('presentations', deckId) as CloudDeck | undefined
  return Array.isArray(deck?.slides) ? deck : undefined
}

/** Deleted while it was on the screens: its pages are kept for them. */
export const isDeleted = (library: LibraryHandle, deckId: string): boolean =>
  (library.get('presentations', deckDetailsKey(deckId)) as { deleted?: unknown } | undefined)?.deleted === true

function stateOf(link: SlideCloudLink, copy: CloudDocument | undefined, deck: CloudDeck): SlideCloudState {
  if (!copy) return link.version ? 'missing' : 'local-only'
  const isChanged = contentHash(deck) !== link.fingerprint
  if (copy.version === link.version) return isChanged ? 'local' : 'same'
  return isChanged ? 'conflict' : 'remote'
}

export async function listLinks(
  library: LibraryHandle,
  accountId: number,
  copies: readonly CloudDocument[],
): Promise<SlideCloudLinkView[]> {
  const prefix = linkKey(accountId, '')
  const { rows } = library.execute({ action: 'list', space, prefix }) as {
    rows: { key: string; value: SlideCloudLink }[]
  }
  const views: SlideCloudLinkView[] = []
  for (const { key, value: link } of rows) {
    // A big document takes its time, and pages wait for the host.
    await nextTurn()
    const deckId = key.slice(prefix.length)
    const deck = isDeleted(library, deckId) ? undefined : readDeck(library, deckId)
    if (!deck) continue
    const copy = copies.find(({ id }) => id === link.cloudId)
    views.push({ ...link, deckId, localRevision: String(deck.revision), state: stateOf(link, copy, deck) })
  }
  return views
}
