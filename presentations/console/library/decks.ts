// The documents that the library lists, in memory: read once, and kept as the operator changes them.

import { deckDetailsKey, sameRevision } from '../../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../../common/frames/presentation.ts'
import { storage } from '../../../common/storage.ts'
import { inListOrder, listDocuments, readDetails, rememberDocument } from '../../pages.ts'
import type { Selection } from '../selection.ts'
import { seedExampleDeck } from './example.ts'

export interface Decks {
  /** In the order of the list. */
  all(): readonly DeckDetails[]
  find(deckId: string | undefined): DeckDetails | undefined
  /** All callers share one reading, until one fails or `refresh` asks for another. */
  open(): Promise<void>
  refresh(): Promise<void>
  /** Lists the document, or its new details. */
  put(deck: DeckDetails): void
  /** From now on the document stands first. */
  remember(deckId: string): void
  remove(deckId: string): void
}

interface DecksOptions {
  selection: Selection
  lastProjection(): PresentationFrame | undefined
  changed(): void
  /** The list has been read, or could not be. */
  loaded(failure?: unknown): void
}

/** Documents from older libraries have no details of their own yet, only those of a page that was shown. */
async function repairDetails({ deckId, title, page, pages }: PresentationFrame): Promise<DeckDetails> {
  const details: DeckDetails = { kind: 'presentation', deckId, title, page, pages }
  await storage.write(access => access.put('presentations', deckDetailsKey(deckId), details))
  return details
}

export function createDecks({ selection, lastProjection, changed, loaded }: DecksOptions): Decks {
  let decks: DeckDetails[] = []
  let loading: Promise<void> | undefined
  let isReading = false
  /** A reading that has missed one begins again. */
  let changes = 0
  let pageMemory: Promise<unknown> = Promise.resolve()

  const find = (deckId: string | undefined) => decks.find(deck => deck.deckId === deckId)

  async function read(): Promise<{ keys: Set<string>; found: DeckDetails[] }> {
    const { keys, documents: found } = await listDocuments()
    for (const state of [selection.current(), lastProjection()]) {
      if (!state || !keys.has(state.deckId) || keys.has(deckDetailsKey(state.deckId))) continue
      found.push(await repairDetails(state))
      keys.add(deckDetailsKey(state.deckId))
    }
    const example = found.length ? undefined : await seedExampleDeck()
    if (example) found.push(example)
    return { keys, found }
  }

  async function load(): Promise<void> {
    const seen = changes
    // Else the pages chosen last would be lost with the list that holds them.
    await pageMemory
    const { keys, found } = await read()
    if (seen !== changes) return load()
    decks = inListOrder(found)
    const selected = selection.current()
    const isGone = selected && !keys.has(selected.deckId)
    const first = decks.find(deck => !deck.example)
    if (isGone || (!selected && first)) selection.select(first)
    loaded()
  }

  function open(): Promise<void> {
    if (!loading) {
      isReading = true
      loading = load()
        .catch(error => {
          loading = undefined
          loaded(error)
        })
        .finally(() => {
          isReading = false
        })
    }
    return loading
  }

  async function storePage({ deckId, revision, page }: DeckDetails): Promise<void> {
    // Other pages may have been chosen since.
    const isWanted = () => find(deckId)?.page === page
    if (!isWanted()) return
    await storage.write(async access => {
      const stored = await readDetails(deckId, access)
      if (stored?.revision === revision && stored && stored.page !== page && isWanted()) {
        access.put('presentations', deckDetailsKey(deckId), { ...stored, page })
      }
    })
  }

  /** The document opens at the page that was chosen last. */
  selection.follow(({ state }) => {
    const deck = find(state?.deckId)
    if (!state || !deck || !sameRevision(deck, state) || deck.page === state.page) return
    const remembered = { ...deck, page: state.page }
    changes += 1
    decks = decks.map(each => (each === deck ? remembered : each))
    pageMemory = pageMemory.then(() => storePage(remembered)).catch(() => {})
  })

  return {
    all: () => decks,
    find,
    open,
    refresh() {
      changes += 1
      if (!isReading) loading = undefined
      return open()
    },
    put(deck) {
      changes += 1
      decks = inListOrder([...decks.filter(({ deckId }) => deckId !== deck.deckId), deck])
      changed()
    },
    remember(deckId) {
      rememberDocument(deckId)
      const before = decks
      decks = inListOrder(decks)
      if (decks.some((deck, index) => deck !== before[index])) changed()
    },
    remove(deckId) {
      changes += 1
      decks = decks.filter(deck => deck.deckId !== deckId)
      changed()
    },
  }
}
