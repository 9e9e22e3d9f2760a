// The list that the assistant works on, and its one way to be changed, under optimistic locking: a change fails when
// another window has changed the list meanwhile, and what is stored is shown then.

import {
  type Cue,
  defaultFlowKey,
  documentQueuePrefix,
  flowIndexKey,
  type ListRecord,
  lastRunKey,
  readFlowIndex,
  readLastRun,
  readListRecord,
  readShortcuts,
  shortcutKey,
  withCursor,
} from '../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { isStorageConflict, type StorageTransaction, storage, storageConflict } from '../../common/storage.ts'
import { readDetails } from '../../presentations/pages.ts'
import { feedback, setBusy } from '../busy.ts'
import { given } from '../given.ts'
import { defaultFlow, type Owner, state } from '../state.ts'
import { switchTab } from './choice.ts'
import { isPlayedLast, isReload, listsAtStart, noteOpen, noteUse } from './in-use.ts'
import { recoverDocumentFlows } from './old-flows.ts'
import { checkSavedFlowDocuments } from './outdated.ts'

/** Stores what belongs to a change together with it. */
export type WriteAssets = (access: StorageTransaction) => void | Promise<void>

/** Films and pictures of the cues stay in the library. */
const withoutFiles = { files: false }

const read = (key: string): Promise<unknown> => storage.get('preferences', key, withoutFiles)

let storing: Promise<unknown> = Promise.resolve()

/**
 * The changes of lists and their positions, one after another: the library refuses one that has read what another is about
 * to write. One that fails holds up none behind it.
 */
export function writeInTurn<T>(transaction: (access: StorageTransaction) => Promise<T>): Promise<T> {
  const written = storing.then(() => storage.write(transaction))
  storing = written.catch(() => {})
  return written
}

/** The position stays at its cue, or goes to the nearest one before it that is left. */
function keptPosition(before: readonly Cue[], after: readonly Cue[], position: string | undefined): string | undefined {
  const left = new Set(after.map(({ id }) => id))
  const index = before.findIndex(({ id }) => id === position)
  return before.slice(0, index + 1).findLast(({ id }) => left.has(id))?.id
}

function take({ liveQueue, liveQueueVersion, cursor }: ListRecord): void {
  const { retryOutput } = state
  // A step that was held goes with its cue.
  const isLost = retryOutput?.queued && !liveQueue.some(({ id }) => id === retryOutput.item.id)
  change(state, {
    items: liveQueue,
    version: liveQueueVersion,
    lastPlayed: cursor,
    retryOutput: isLost ? undefined : retryOutput,
  })
}

/** The play order of a document is not among the flows. */
async function findList(id: string): Promise<Owner | undefined> {
  const flow = state.flows.find(flow => flow.id === id)
  if (flow || state.isLegacy || !id.startsWith(documentQueuePrefix)) return flow
  const deckId = id.slice(documentQueuePrefix.length)
  const deck = await readDetails(deckId)
  return deck && { id, name: deck.title, deckId }
}

async function findFirstList(keys: readonly (string | undefined)[]): Promise<Owner> {
  for (const id of keys) {
    const list = id === undefined ? undefined : await findList(id)
    if (list) return list
  }
  return defaultFlow()
}

async function loadFirstList(): Promise<void> {
  const keys = state.isLegacy ? undefined : listsAtStart()
  change(state, { owner: defaultFlow(), flows: [defaultFlow()] })
  const [storedIndex, shortcuts, lastRun] = await Promise.all([flowIndexKey, shortcutKey, lastRunKey].map(read))
  state.lastRunFlow = readLastRun(lastRun)
  state.shortcuts = readShortcuts(shortcuts)
  const index = readFlowIndex(storedIndex) ?? (await recoverDocumentFlows())
  if (index?.flows.length) state.flows = index.flows
  const list = await findFirstList(keys ?? [index?.activeId, state.flows[0]!.id])
  const record = readListRecord(await read(list.id))
  const isDocument = list.deckId !== undefined
  const { open, asFlow = false } = state.inUse
  const usingSavedFlow = !isDocument && (list.id !== defaultFlowKey || (open === list.id && asFlow))
  const owner = isDocument ? { ...list, revision: record.documentRevision } : list
  setFlow(owner, record, usingSavedFlow)
  // After a reload the last step may not have been stored any more, but the screens still show it, and have yet to say so.
  if (isReload && state.lastPlayed !== undefined && isPlayedLast(list.id)) state.observedFrame = undefined
}

let reading: Promise<void> | undefined

async function start(): Promise<void> {
  state.contextLoading = true
  try {
    await loadFirstList()
  } catch (error) {
    feedback(t('读取流程失败：{0}', [interfaceErrorMessage(error)]))
  }
  reading = undefined
  state.contextLoading = false
}

/** Stores the new list inside a transaction. */
async function write(liveQueue: Cue[], owner: string, writeAssets: WriteAssets | undefined): Promise<ListRecord> {
  const { version } = state
  const cursor = keptPosition(state.items, liveQueue, state.lastPlayed)
  return writeInTurn(async access => {
    const index = readFlowIndex(await access.get('preferences', flowIndexKey))
    const isListed = owner === defaultFlowKey || owner.startsWith(documentQueuePrefix)
    if (index && !isListed && !index.flows.some(({ id }) => id === owner)) throw new Error(t('找不到这份流程。'))
    const stored = readListRecord(await access.get('preferences', owner, withoutFiles))
    if (stored.liveQueueVersion !== version) throw storageConflict()
    await writeAssets?.(access)
    const record = withCursor({ ...stored, liveQueue, liveQueueVersion: version + 1 }, cursor)
    access.put('preferences', owner, record)
    return record
  })
}

/** Reads the first list. Ends when it is there or could not be read, and never fails: who needs it then reads it again. */
export async function initialize(): Promise<void> {
  if (!state.queueLoaded) reading ??= start()
  await reading
}

/** Makes the list the one that the assistant works on. What is on the screens already does not move it. */
export function setFlow(owner: Owner, record: unknown, usingSavedFlow = state.usingSavedFlow): void {
  state.usingSavedFlow = usingSavedFlow
  take(readListRecord(record))
  const last = state.items.find(({ id }) => id === state.lastPlayed)
  change(state, {
    owner,
    staleSavedFlow: false,
    selected: undefined,
    insertionAnchor: undefined,
    undoInsert: undefined,
    removed: undefined,
    retryOutput: undefined,
    playedCueIds: last ? { [last.kind]: last.id } : {},
    observedFrame: given.screens.sent(),
    queueLoaded: true,
  })
  noteOpen(owner.id)
  switchTab('queue')
  if (usingSavedFlow && !state.isLegacy) void checkSavedFlowDocuments()
}

/** The only way to change the list. `update` gets a copy and answers the new list; what it throws refuses. */
export async function mutate(
  update: (list: Cue[]) => Cue[],
  expectedOwner = state.owner.id,
  writeAssets?: WriteAssets,
): Promise<true> {
  const isCurrent = () => state.owner.id === expectedOwner
  if (!isCurrent()) throw new Error(t('文档已切换，请重新操作。'))
  if (state.contextLoading || !state.queueLoaded) throw new Error(t('清单正在读取，请稍候。'))
  if (state.saving || state.playing) throw new Error(t('正在执行，请稍候。'))
  const list = update(structuredClone([...state.items]))
  setBusy(true)
  try {
    const record = await write(list, expectedOwner, writeAssets)
    noteUse(expectedOwner)
    if (isCurrent()) take(record)
    return true
  } catch (error) {
    if (!isStorageConflict(error)) throw error
    const stored = readListRecord(await read(expectedOwner))
    if (isCurrent()) take(stored)
    throw new Error(t('清单已同步其他窗口的更改，请重试。'))
  } finally {
    setBusy(false)
  }
}
