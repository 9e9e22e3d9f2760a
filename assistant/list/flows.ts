// The saved flows: opens, makes, renames and deletes them.

import {
  type Cue,
  defaultFlowKey,
  documentQueuePrefix,
  type FlowEntry,
  type FlowIndex,
  flowIndexKey,
  type ListRecord,
  lastRunKey,
  readFlowIndex,
  readLastRun,
  readListRecord,
  savedFlowPrefix,
} from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { type StorageTransaction, storage } from '../../common/storage.ts'
import { controlsBusy, feedback, isWorking, setBusy } from '../busy.ts'
import { defaultFlow, state } from '../state.ts'
import { copyDocumentOrder, isPageOf, isTemporary } from './cues.ts'
import { noteSubstitute, noteUse } from './in-use.ts'
import { putIndex } from './old-flows.ts'
import { readDocumentOrder } from './play-order.ts'
import { leaveEnd } from './position.ts'
import { setFlow, writeInTurn } from './store.ts'

const withoutFiles = { files: false }

const notFound = () => new Error(t('找不到这份流程。'))
const nameTaken = () => new Error(t('已有同名流程，请换一个名称。'))

/**
 * Copies get new ids, so a cue in the copy never shares an id with its source. `temporary` is
 * written out as a plain boolean, also for cues that had no such field.
 */
function copyCues(cues: readonly Cue[], includeTemporary: boolean): Cue[] {
  return cues
    .filter(cue => includeTemporary || !isTemporary(cue))
    .map(cue => ({ ...cue, id: crypto.randomUUID(), temporary: isTemporary(cue) }))
}

/**
 * `document` wins over `copy`, and `sourceId` and `includeTemporary` count only when cues are
 * copied from another flow. With the name alone the new flow starts empty.
 */
export interface FlowCreation {
  name: string
  copy?: boolean
  sourceId?: string
  /** The source was played last, and may be missing in the index. */
  fromLast?: boolean
  includeTemporary?: boolean
  document?: DeckDetails
}

/** A flow that the index doesn't list can be copied when it was played last, and so can a play order. */
async function readSource(
  access: StorageTransaction,
  { sourceId, fromLast }: FlowCreation,
  flows: readonly FlowEntry[],
): Promise<Cue[]> {
  // A copy without a source is an empty list, not an error.
  if (sourceId === undefined) return []
  const stored = await access.get('preferences', sourceId, withoutFiles)
  // A listed source passes even if nothing is stored under its key. An unlisted one must be
  // stored, and must also be the last run or have a play order's key.
  if (!flows.some(({ id }) => id === sourceId)) {
    const wasLast = fromLast && readLastRun(await access.get('preferences', lastRunKey)) === sourceId
    if (stored === undefined || !(wasLast || sourceId.startsWith(documentQueuePrefix))) throw notFound()
  }
  return readListRecord(stored).liveQueue
}

async function firstCues(
  access: StorageTransaction,
  creation: FlowCreation,
  flows: readonly FlowEntry[],
): Promise<Cue[]> {
  const { document, copy, includeTemporary = false } = creation
  if (document) return copyDocumentOrder(document, (await readDocumentOrder(access, document)).liveQueue)
  return copy ? copyCues(await readSource(access, creation, flows), includeTemporary) : []
}

/** Changes the index in one transaction, during which the assistant rests. */
async function writeIndex<T>(update: (access: StorageTransaction, index: FlowIndex) => Promise<T>): Promise<T> {
  // The busy mark is set before the write waits its turn, and `finally` takes it away again when
  // `update` throws, as it does for a name already taken.
  setBusy(true)
  try {
    return await writeInTurn(async access => {
      // The index is read inside the transaction, so the checks in `update` see what is stored now
      // rather than this window's copy. Until one is stored, the flows in `state` stand in for it,
      // as a copy that `update` may change freely.
      const stored = readFlowIndex(await access.get('preferences', flowIndexKey))
      return update(access, stored ?? { flows: [...state.flows], activeId: state.owner.id })
    })
  } finally {
    setBusy(false)
  }
}

function refuseWhileBusy(): void {
  // Renaming and deleting throw here, so the operator gets a message, while `chooseFlow` quietly
  // returns undefined.
  if (controlsBusy()) throw new Error(t('正在执行，请稍候。'))
}

/** The newest one that plays pages of the document. The list without a name is the oldest, and may be in no index. */
export async function flowWith(deckId: string): Promise<string | undefined> {
  const { flows = [] } = readFlowIndex(await storage.get('preferences', flowIndexKey)) ?? {}
  // The list without a name goes to the front, because the loop runs backwards: with A and B in
  // the index the order is B, A, then that list.
  const lists = flows.some(({ id }) => id === defaultFlowKey) ? flows : [defaultFlow(), ...flows]
  for (const { id, name } of lists.toReversed()) {
    const { liveQueue } = readListRecord(await storage.get('preferences', id, withoutFiles))
    if (liveQueue.some(cue => isPageOf(cue, deckId))) return name
  }
  return undefined
}

async function use(flow: FlowEntry, record: unknown): Promise<void> {
  setFlow(flow, record, true)
  await leaveEnd()
}

/** Opens the flow, or makes a new one under this key. Nothing while the assistant is busy. */
export async function chooseFlow(id: string, creation?: FlowCreation): Promise<true | undefined> {
  if (isWorking()) return undefined
  const { flows, record } = await writeIndex(async (access, { flows }) => {
    if (!creation) {
      // Throwing before the first `put` leaves both the index and the open flow as they were.
      if (!flows.some(entry => entry.id === id)) throw notFound()
      const record = await access.get('preferences', id, withoutFiles)
      return { ...putIndex(access, { flows, activeId: id }), record }
    }
    const { name } = creation
    if (flows.some(entry => entry.name === name)) throw nameTaken()
    // The cues are gathered before anything is put, so a missing source refuses the whole
    // creation. The key itself is not compared with the listed ones, so the caller has to bring a
    // new one.
    const record = { liveQueue: await firstCues(access, creation, flows), liveQueueVersion: 1 }
    access.put('preferences', id, record)
    return { ...putIndex(access, { flows: [...flows, { id, name }], activeId: id }), record }
  })
  // `state` changes only once the transaction has succeeded.
  state.flows = flows
  noteUse(id)
  await use(flows.find(entry => entry.id === id)!, record)
  // `state.owner` is the chosen flow by now, because `use` has set it. Reading the name earlier
  // would give the flow that was left.
  feedback(creation?.copy ? t('已复制流程，播放进度从头开始。') : t('已打开「{0}」。', [state.owner.name]))
  return true
}

export async function renameFlow(id: string, name: string): Promise<void> {
  refuseWhileBusy()
  const { flows } = await writeIndex(async (access, { flows, activeId }) => {
    if (!flows.some(entry => entry.id === id)) throw notFound()
    // The flow's own entry is passed over, so saving an unchanged name is no clash.
    if (flows.some(entry => entry.id !== id && entry.name === name)) throw nameTaken()
    return putIndex(access, { flows: flows.map(entry => (entry.id === id ? { ...entry, name } : entry)), activeId })
  })
  const { owner } = state
  // The open flow's name is held in `owner` as well as in the list, so both change together.
  change(state, { flows, owner: owner.id === id ? { ...owner, name } : owner })
}

/** Takes the entry as the operator has confirmed it. Answers whether another flow has taken its place in the list. */
export async function deleteFlow({ id, name }: FlowEntry): Promise<boolean> {
  refuseWhileBusy()
  const { flows, activeId, record, selection, wasLastRun } = await writeIndex(async (access, index) => {
    // Id and name must both match: a flow renamed since the operator confirmed is no longer the
    // one that was agreed to.
    const position = index.flows.findIndex(entry => entry.id === id && entry.name === name)
    if (position < 0) throw new Error(t('流程已更改，请重新打开流程管理。'))
    // Read, so that a change in another window stops the deletion.
    await access.get('preferences', id, withoutFiles)
    const flows = index.flows.toSpliced(position, 1)
    // The list never becomes empty: deleting the last flow puts a new blank one in its place, in
    // the same transaction.
    const blank: ListRecord | undefined = flows.length ? undefined : { liveQueue: [], liveQueueVersion: 1 }
    if (blank) {
      flows.push({ id: savedFlowPrefix + crypto.randomUUID(), name: t('本场流程') })
      access.put('preferences', flows[0]!.id, blank)
    }
    // The next flow moves up into the gap, or the previous one is taken at the end. From A, B, C,
    // deleting B selects C at position 1, and deleting C gives min(2, 1) and selects B.
    const selection = flows[Math.min(position, flows.length - 1)]!
    // The active flow stays active unless it is the one deleted.
    const active = flows.find(entry => entry.id === index.activeId) ?? selection
    const record = blank ?? (await access.get('preferences', active.id, withoutFiles))
    const wasLastRun = readLastRun(await access.get('preferences', lastRunKey)) === id
    // The mark of the last run goes together with its flow, so it can't name a record that is
    // gone.
    if (wasLastRun) access.delete('preferences', lastRunKey)
    access.delete('preferences', id)
    return { ...putIndex(access, { flows, activeId: active.id }), record, selection, wasLastRun }
  })
  const expandedFlowDecks = new Map(state.expandedFlowDecks)
  expandedFlowDecks.delete(id)
  change(state, { flows, expandedFlowDecks, lastRunFlow: wasLastRun ? undefined : state.lastRunFlow })
  const isListed = flows.some(entry => entry.id === state.owner.id)
  // Worked out before `use` changes the owner. The index may name another active flow than the one
  // open in this window, so the window's own owner decides whether it has to switch.
  const wasCurrent = state.owner.id === id || (state.isLegacy && !isListed)
  if (wasCurrent) {
    noteSubstitute(activeId)
    await use(flows.find(entry => entry.id === activeId)!, record)
  }
  // The manager selects the neighbour of the deleted flow, which need not be the flow that is
  // open.
  state.managerSelection = selection.id
  return wasCurrent
}
