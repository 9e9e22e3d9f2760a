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
  oldFlowPrefix,
  readFlowIndex,
  readLastRun,
  readListRecord,
  savedFlowPrefix,
} from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { type StorageTransaction, storage } from '../../common/storage.ts'
import { $ } from '../../common/ui-actions.ts'
import { readDetails } from '../../presentations/presentations.ts'
import type { Assistant } from './assistant.ts'
import { copyDocumentOrder, isTemporary } from './cues.ts'
import type { FlowCreation, FlowOperations } from './operations.ts'
import { readDocumentOrder } from './play-order.ts'

/**
 * Keeps an index of the flows and one record for each under its own id in the preferences store,
 * and brings the assistant's state in line with them. Opening, making, renaming and deleting go
 * through writeIndex, which checks and writes in one transaction. State, dialog and workspace
 * change only after that has succeeded, so a refusal leaves them as they were. Recovery of old
 * flows writes an index only where none exists, and leaves the state to its caller.
 */
const withoutFiles = { files: false }

const notFound = () => new Error(t('找不到这份流程。'))
const nameTaken = () => new Error(t('已有同名流程，请换一个名称。'))

function copyCues(cues: readonly Cue[], includeTemporary: boolean): Cue[] {
  // Temporary cues are dropped unless asked for. Each copy gets an id of its own, so it can't be
  // mistaken for its source.
  return cues
    .filter(cue => includeTemporary || !isTemporary(cue))
    .map(cue => ({ ...cue, id: crypto.randomUUID(), temporary: isTemporary(cue) }))
}

/** A flow that the index doesn't list can be copied when it was played last, and so can a play order. */
async function readSource(
  access: StorageTransaction,
  { sourceId, fromLast }: FlowCreation,
  flows: readonly FlowEntry[],
): Promise<Cue[]> {
  if (sourceId === undefined) return []
  const stored = await access.get('preferences', sourceId, withoutFiles)
  if (!flows.some(({ id }) => id === sourceId)) {
    const wasLast = fromLast && readLastRun(await access.get('preferences', lastRunKey)) === sourceId
    // An unlisted source needs a stored record, and must also be the last run or have the prefix
    // of a play order.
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
  // A document takes precedence over `copy`; with neither, the new flow starts empty.
  if (document) return copyDocumentOrder(document, (await readDocumentOrder(access, document)).liveQueue)
  return copy ? copyCues(await readSource(access, creation, flows), includeTemporary) : []
}

async function readOldFlow(id: string): Promise<FlowEntry> {
  const deckId = id.slice(oldFlowPrefix.length)
  const details = await readDetails(deckId)
  return { id, name: t('文档 · {0}', [details?.title || deckId]) }
}

export function createFlows({ options, state, operations }: Assistant): FlowOperations {
  /** Changes the index in one transaction, during which the assistant rests. */
  async function writeIndex<T>(change: (access: StorageTransaction, index: FlowIndex) => Promise<T>): Promise<T> {
    operations.setBusy(true)
    try {
      return await storage.write(async access => {
        // Read again inside the transaction, so that changes made in another window are kept. The
        // state serves only when no index is stored yet.
        const stored = readFlowIndex(await access.get('preferences', flowIndexKey))
        return change(access, stored ?? { flows: state.flows, activeId: state.owner.id })
      })
    } finally {
      // Also runs after a failure; otherwise the controls would stay busy.
      operations.setBusy(false)
    }
  }

  function putIndex(access: StorageTransaction, index: FlowIndex): FlowIndex {
    access.put('preferences', flowIndexKey, index)
    return index
  }

  function refuseWhileBusy(): void {
    if (operations.controlsBusy()) throw new Error(t('正在执行，请稍候。'))
  }

  const closeDialog = () => $<HTMLDialogElement>('#assistant-dialog').close()

  return {
    async chooseFlow(id, creation) {
      // Answers undefined instead of throwing as the other changes do, so a caller can simply
      // stop.
      if (operations.controlsBusy()) return undefined
      const { flows, record } = await writeIndex(async (access, { flows }) => {
        // Without `creation` the id must be listed. With it, the id is the key under which the new
        // record is put.
        if (!creation) {
          if (!flows.some(entry => entry.id === id)) throw notFound()
          const record = await access.get('preferences', id, withoutFiles)
          return { ...putIndex(access, { flows, activeId: id }), record }
        }
        const { name } = creation
        if (flows.some(entry => entry.name === name)) throw nameTaken()
        const record = { liveQueue: await firstCues(access, creation, flows), liveQueueVersion: 1 }
        // Record and index are written in the same transaction, so the index doesn't list a flow
        // whose record failed.
        access.put('preferences', id, record)
        return { ...putIndex(access, { flows: [...flows, { id, name }], activeId: id }), record }
      })
      state.flows = flows
      state.usingSavedFlow = true
      // Must come before the feedback, which reads the name of the new owner.
      operations.setFlow(flows.find(entry => entry.id === id)!, record)
      closeDialog()
      operations.closeFlowWorkspace()
      operations.feedback(
        creation?.copy ? t('已复制流程，播放进度从头开始。') : t('已打开「{0}」。', [state.owner.name]),
      )
      return true
    },
    async renameFlow(id, name) {
      refuseWhileBusy()
      const { flows } = await writeIndex(async (access, { flows, activeId }) => {
        if (!flows.some(entry => entry.id === id)) throw notFound()
        // The flow itself is left out of the comparison, so saving its unchanged name is no
        // conflict.
        if (flows.some(entry => entry.id !== id && entry.name === name)) throw nameTaken()
        return putIndex(access, { flows: flows.map(entry => (entry.id === id ? { ...entry, name } : entry)), activeId })
      })
      state.flows = flows
      if (state.owner.id === id) state.owner = { ...state.owner, name }
      operations.render()
      operations.renderFlowWorkspace({ focus: true })
      operations.feedback(t('流程名称已更新。'))
    },
    async deleteFlow({ id, name }) {
      refuseWhileBusy()
      const { flows, activeId, record, selection, wasLastRun } = await writeIndex(async (access, index) => {
        // The name must match too: a flow renamed elsewhere since it was drawn is not deleted.
        const position = index.flows.findIndex(entry => entry.id === id && entry.name === name)
        if (position < 0) throw new Error(t('流程已更改，请重新打开流程管理。'))
        // Read, so that a change in another window stops the deletion.
        await access.get('preferences', id, withoutFiles)
        const flows = index.flows.toSpliced(position, 1)
        // Deleting the last flow puts an empty one in its place, so there is always one to select
        // and to open.
        const blank: ListRecord | undefined = flows.length ? undefined : { liveQueue: [], liveQueueVersion: 1 }
        if (blank) {
          flows.push({ id: savedFlowPrefix + crypto.randomUUID(), name: t('本场流程') })
          access.put('preferences', flows[0]!.id, blank)
        }
        // Selects the flow that moves up into the gap, or the last one. Of A, B and C, deleting B
        // selects C; deleting C gives min(2, 1) = 1, which is B.
        const selection = flows[Math.min(position, flows.length - 1)]!
        // The active flow stays active unless it is the deleted one; then the selection takes
        // over.
        const active = flows.find(entry => entry.id === index.activeId) ?? selection
        const record = blank ?? (await access.get('preferences', active.id, withoutFiles))
        const wasLastRun = readLastRun(await access.get('preferences', lastRunKey)) === id
        // The last run would otherwise point to a record that is gone.
        if (wasLastRun) access.delete('preferences', lastRunKey)
        access.delete('preferences', id)
        return { ...putIndex(access, { flows, activeId: active.id }), record, selection, wasLastRun }
      })
      state.flows = flows
      if (wasLastRun) state.lastRunFlow = undefined
      state.expandedFlowDecks.delete(id)
      const isListed = flows.some(entry => entry.id === state.owner.id)
      // A legacy flow that the index doesn't list is replaced as well, even when another flow was
      // deleted.
      const wasCurrent = state.owner.id === id || (state.isLegacy && !isListed)
      if (wasCurrent) operations.setFlow(flows.find(entry => entry.id === activeId)!, record)
      state.managerSelection = selection.id
      closeDialog()
      operations.render()
      operations.renderFlowWorkspace({ focus: true })
      operations.feedback(
        wasCurrent ? t('已删除「{0}」。当前流程为「{1}」。', [name, state.owner.name]) : t('已删除「{0}」。', [name]),
      )
    },
    async recoverDocumentFlows() {
      const keys = await storage.keys('preferences')
      const oldKeys = keys.filter(key => key.startsWith(oldFlowPrefix) && key !== defaultFlowKey)
      if (!oldKeys.length) return undefined
      // The titles are read before the write begins, so the transaction doesn't wait for them.
      const entries = await Promise.all(oldKeys.map(readOldFlow))
      const openKey = oldFlowPrefix + options.getPresentation()?.deckId
      // The old flow of the open presentation becomes active if it has one, otherwise the default
      // flow.
      const activeId = oldKeys.includes(openKey) ? openKey : defaultFlowKey
      return storage.write(async access => {
        const stored = readFlowIndex(await access.get('preferences', flowIndexKey))
        // An index stored in the meantime wins and is returned unchanged.
        return stored ?? putIndex(access, { flows: [...state.flows, ...entries], activeId })
      })
    },
  }
}
