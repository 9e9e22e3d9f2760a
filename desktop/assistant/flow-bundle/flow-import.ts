// Makes a new flow of a bundle. Documents, countdowns and cues get ids of their own, so that nothing here is replaced;
// a file has the id of its content, so that it comes in only once.

import { randomUUID } from 'node:crypto'
import type { ImportedFlow } from '../../../common/bridge-api.ts'
import { deckDetailsKey, pageKeyOf } from '../../../common/deck-records.ts'
import {
  defaultFlowKey,
  type FlowDocument,
  flowIndexKey,
  readFlowIndex,
  savedFlowPrefix,
} from '../../../common/flow-records.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { freeName } from '../../../common/free-name.ts'
import type { LibraryHandle, LibraryOperation, StorageSpace } from '../../../common/storage-types.ts'
import { cutText } from '../../../common/ui-actions/cut-text.ts'
import { fieldsOf, isRecord } from '../../../common/unchecked.ts'
import { deckDetails } from '../../../slides/deck-details.ts'
import {
  type BundleCue,
  type BundleDeck,
  type BundleManifest,
  type BundleMedia,
  validateManifest,
  withTexts,
} from './bundle-manifest.ts'

type Library = Pick<LibraryHandle, 'get' | 'commit'>
type Translate = (source: string) => string
type Put = (space: StorageSpace, key: string, value: unknown) => void

const nameLimit = 72

interface ImportedDeck {
  state: PresentationFrame
  /** None for a document that is kept as PDF. */
  pageKeys?: string[]
}

/** What is told of a document comes from the document: what the sender says of it may not fit. */
function importDeck({ details: { title, pages, quickUse }, document }: BundleDeck, put: Put): ImportedDeck {
  const deckId = randomUUID()
  const stored = 'slides' in document ? { ...withTexts(document, title), deckId, revision: randomUUID() } : undefined
  const details = stored ? deckDetails(stored) : ({ kind: 'presentation', deckId, title, page: 1, pages } as const)
  // A page of its own is no document of the library.
  const state = { ...details, step: 1, ...(quickUse === true && { quickUse }) }
  put('presentations', deckId, stored ?? document)
  put('presentations', deckDetailsKey(deckId), state)
  return { state, pageKeys: stored?.slides.map(({ flowPageId }, index) => flowPageId ?? pageKeyOf(index + 1)) }
}

/** Answers the new ids by the keys of the bundle. */
function importMedia(library: Library, media: readonly BundleMedia[], put: Put, text: Translate): Map<string, string> {
  const storedHash = (id: unknown) => fieldsOf(library.get('mediaFiles', String(id))).$asset
  const ids = new Map<string, string>()
  const lists = new Map<string, { items: unknown[] }>()
  for (const { key, title, asset, kind } of media) {
    const { $asset: contentHash } = asset
    const listId = `default-${kind}`
    const stored = lists.get(listId) ?? library.get('mediaLists', listId)
    const list = isRecord(stored) && Array.isArray(stored.items) ? stored : { id: listId, type: kind, items: [] }
    const items = (list.items as unknown[]).filter(isRecord)
    const id = `flow-${kind}:${contentHash}`
    ids.set(key, id)
    put('mediaFiles', id, asset)
    if (kind === 'picture' || items.some(item => item.id === id)) continue
    // Where the service comes from, the film itself has the name. Entries of older versions don't tell their content.
    const others = items.filter(item => (item.contentHash ?? storedHash(item.id)) !== contentHash)
    const titles = kind === 'video' ? others.map(item => String(item.title)) : []
    const entry = { id, title: freeName(title, titles, text('{0}（{1}）')), contentHash }
    lists.set(listId, { ...list, items: [...items, entry] })
  }
  for (const [id, list] of lists) put('mediaLists', id, list)
  return ids
}

/** Answers the same new value for the same key. */
function shared<T>(create: () => T): (key: string) => T {
  const made = new Map<string, T>()
  return key => {
    if (!made.has(key)) made.set(key, create())
    return made.get(key)!
  }
}

function createCueImport(decks: ReadonlyMap<string, ImportedDeck>, mediaIds: ReadonlyMap<string, string>, put: Put) {
  const groupId = shared(randomUUID)
  const taskIds = shared(() => ({ id: randomUUID(), revision: randomUUID(), updated: Date.now() }))

  function importTask(task: Extract<BundleCue, { kind: 'countdown' }>['task']) {
    const source = task.id === undefined ? randomUUID() : JSON.stringify([task.id, task.revision])
    // A screen can't show a countdown without these.
    const imported = { text: '', finish: '', ...task, ...taskIds(source) }
    put('countdowns', `task:${imported.id}`, imported)
    return imported
  }

  function importContent(cue: BundleCue): object {
    switch (cue.kind) {
      case 'presentation': {
        const { deck, page, ...rest } = cue
        const { state, pageKeys } = decks.get(deck)!
        return { ...rest, state: { ...state, page }, pageKey: pageKeys?.[page - 1] }
      }
      case 'countdown': {
        const task = importTask(cue.task)
        // Lists read the length from the cue.
        return { ...cue, duration: task.seconds, task }
      }
      case 'quick-page': {
        const { imageId } = cue.state
        return { ...cue, state: { ...cue.state, ...(imageId && { imageId: mediaIds.get(imageId) }) } }
      }
      case 'video':
      case 'audio':
        return { ...cue, mediaId: mediaIds.get(cue.mediaId) }
    }
  }

  return (cue: BundleCue): object => {
    const { flowDocument: group } = cue
    const flowDocument: FlowDocument | undefined = group && {
      id: groupId(group.id),
      title: group.title,
      deckId: decks.get(group.deck)!.state.deckId,
    }
    return { ...importContent(cue), flowDocument, id: randomUUID() }
  }
}

/** Its names are those of the language that `text` speaks. */
export function importFlow(
  library: Library,
  given: Readonly<Record<string, unknown>>,
  text: Translate = source => source,
): ImportedFlow {
  validateManifest(given)
  const { title, cues, decks, media } = given as BundleManifest
  const operations: LibraryOperation[] = []
  const put: Put = (space, key, value) => operations.push({ space, key, type: 'put', value })

  const importedDecks = new Map(decks.map(deck => [deck.key, importDeck(deck, put)]))
  const importCue = createCueImport(importedDecks, importMedia(library, media, put, text), put)
  const liveQueue = cues.map(importCue)

  const id = savedFlowPrefix + randomUUID()
  const index = readFlowIndex(library.get('preferences', flowIndexKey)) ?? {
    flows: [{ id: defaultFlowKey, name: text('本场流程') }],
    activeId: defaultFlowKey,
  }
  const names = index.flows.map(flow => flow.name)
  const name = freeName(cutText(title, nameLimit), names, text('{0}（导入 {1}）'), 1)
  put('preferences', id, { liveQueue, liveQueueVersion: 1 })
  put('preferences', flowIndexKey, { ...index, flows: [...index.flows, { id, name }] })
  library.commit(operations)
  return { id, name, count: cues.length }
}
