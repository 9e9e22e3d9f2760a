// The list that the assistant works on, and its one way to be changed. A change fails when another window has
// changed the list meanwhile, which then shows what is stored.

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
} from '../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { isStorageConflict, storage, storageConflict } from '../../common/storage.ts'
import type { Assistant } from './assistant.ts'
import type { StoreOperations } from './operations.ts'
import { defaultFlow } from './state.ts'

/** Films and pictures of the cues stay in the library. */
const withoutFiles = { files: false }

const read = (key: string): Promise<unknown> => storage.get('preferences', key, withoutFiles)

/** The position stays at its cue, or goes to the nearest one before it that is left. */
function keptPosition(before: readonly Cue[], after: readonly Cue[], position: string | undefined): string | undefined {
  // For the list a, b, c, d at c, of which a and d are left, the search goes back from c over b to
  // a. If nothing up to the position is left, or there was no position, the result is undefined.
  const left = new Set(after.map(({ id }) => id))
  const index = before.findIndex(({ id }) => id === position)
  return before.slice(0, index + 1).findLast(({ id }) => left.has(id))?.id
}

export function createStore({ options, state, operations }: Assistant): StoreOperations {
  // Kept so that later callers wait for the same first load and do not start another.
  let started: Promise<void> | undefined

  // Items and version come from one record and must change together: `write` takes the version to
  // tell which stored list the items were made from.
  function take({ liveQueue, liveQueueVersion, cursor }: ListRecord): void {
    state.items = liveQueue
    state.version = liveQueueVersion
    state.lastPlayed = cursor
  }

  async function loadFirstList(): Promise<void> {
    const [storedIndex, shortcuts, lastRun] = await Promise.all([flowIndexKey, shortcutKey, lastRunKey].map(read))
    state.lastRunFlow = readLastRun(lastRun)
    state.shortcuts = readShortcuts(shortcuts)
    const index = readFlowIndex(storedIndex) ?? (await operations.recoverDocumentFlows())
    if (index?.flows.length) state.flows = index.flows
    // Legacy mode takes the active flow, or else the first one. Otherwise the default flow is
    // wanted, and made anew if the index does not list it.
    const wanted = state.isLegacy ? index?.activeId : defaultFlowKey
    const fallback = state.isLegacy ? state.flows[0] : undefined
    const flow = state.flows.find(({ id }) => id === wanted) ?? fallback ?? defaultFlow()
    operations.setFlow(flow, await read(flow.id))
  }

  async function start(): Promise<void> {
    state.contextLoading = true
    try {
      await loadFirstList()
    } catch (error) {
      operations.feedback(t('读取流程失败：{0}', [interfaceErrorMessage(error)]))
    }
    // Lifted after a failure too. `queueLoaded` is still unset then, so `mutate` goes on refusing
    // until `setFlow` has taken in a list.
    state.contextLoading = false
    operations.render()
  }

  /** Stores the new list inside a transaction. */
  async function write(
    liveQueue: Cue[],
    owner: string,
    writeAssets?: Parameters<StoreOperations['mutate']>[2],
  ): Promise<ListRecord> {
    const { version } = state
    const cursor = keptPosition(state.items, liveQueue, state.lastPlayed)
    return storage.write(async access => {
      const index = readFlowIndex(await access.get('preferences', flowIndexKey))
      // The default flow and the lists of documents need no entry in the index. Another owner must
      // have one, or a flow deleted in another window would come back by this write.
      const isListed = owner === defaultFlowKey || owner.startsWith(documentQueuePrefix)
      if (index && !isListed && !index.flows.some(({ id }) => id === owner)) throw new Error(t('找不到这份流程。'))
      const stored = readListRecord(await access.get('preferences', owner, withoutFiles))
      // Version 4 in the state against 5 in the store means that another write came between. The
      // test stands before `writeAssets`, so no assets are written for a list that is refused.
      if (stored.liveQueueVersion !== version) throw storageConflict()
      await writeAssets?.(access)
      const record = { ...stored, liveQueue, cursor, liveQueueVersion: version + 1 }
      access.put('preferences', owner, record)
      return record
    })
  }

  return {
    initialize() {
      started ??= start()
      return started
    },
    setFlow(owner, record) {
      take(readListRecord(record))
      const last = state.items.find(({ id }) => id === state.lastPlayed)
      Object.assign(state, {
        owner,
        staleSavedFlow: false,
        selected: undefined,
        insertionAnchor: undefined,
        undoInsert: undefined,
        removed: undefined,
        retryOutput: undefined,
        playedCueIds: last ? { [last.kind]: last.id } : {},
        // What is on the screens already does not move the new list.
        observedFrame: options.screens.live()?.frameId,
        queueLoaded: true,
      } satisfies Partial<typeof state>)
      // Comes after the new owner is set, because the view looks up its scroll offset by the
      // owner's id.
      operations.switchTab('queue')
      if (state.usingSavedFlow && !state.isLegacy) void operations.checkSavedFlowDocuments()
    },
    async mutate(change, expectedOwner = state.owner.id, writeAssets) {
      // Asked again after each wait, as another list may have been opened meanwhile. The record is
      // stored all the same, but must not replace the items of that list.
      const isCurrent = () => state.owner.id === expectedOwner
      if (!isCurrent()) throw new Error(t('文档已切换，请重新操作。'))
      if (state.contextLoading || !state.queueLoaded) throw new Error(t('清单正在读取，请稍候。'))
      if (state.saving || state.playing) throw new Error(t('正在执行，请稍候。'))
      // `change` may alter its argument freely, since it works on a copy. The items in the state
      // give way to a stored record, not to an attempt.
      const list = change(structuredClone(state.items))
      operations.setBusy(true)
      try {
        const record = await write(list, expectedOwner, writeAssets)
        if (isCurrent()) take(record)
        return true
      } catch (error) {
        // Other errors pass through with the items untouched. A conflict takes in the stored list
        // and still throws, since the change was worked out from older items and has not been
        // made.
        if (!isStorageConflict(error)) throw error
        const stored = readListRecord(await read(expectedOwner))
        if (isCurrent()) take(stored)
        throw new Error(t('清单已同步其他窗口的更改，请重试。'))
      } finally {
        operations.setBusy(false)
      }
    },
  }
}
