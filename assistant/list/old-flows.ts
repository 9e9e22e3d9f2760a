// What earlier versions kept for single documents.

import {
  defaultFlowKey,
  type FlowEntry,
  type FlowIndex,
  flowIndexKey,
  oldFlowPrefix,
  readFlowIndex,
} from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { type StorageTransaction, storage } from '../../common/storage.ts'
import { readDetails } from '../../presentations/pages.ts'
import { given } from '../given.ts'
import { state } from '../state.ts'

/**
 * Answers the index it was given, so a transaction can end with it as its result.
 */
export function putIndex(access: StorageTransaction, index: FlowIndex): FlowIndex {
  access.put('preferences', flowIndexKey, index)
  return index
}

async function readOldFlow(id: string): Promise<FlowEntry> {
  const deckId = id.slice(oldFlowPrefix.length)
  // Details without a title, or none at all, still give a name: the document id stands in.
  const details = await readDetails(deckId)
  return { id, name: t('文档 · {0}', [details?.title || deckId]) }
}

/** The first index: what earlier versions kept for documents comes into it. Nothing when there is nothing. */
export async function recoverDocumentFlows(): Promise<FlowIndex | undefined> {
  const keys = await storage.keys('preferences')
  const oldKeys = keys.filter(key => key.startsWith(oldFlowPrefix) && key !== defaultFlowKey)
  if (!oldKeys.length) return undefined
  const entries = await Promise.all(oldKeys.map(readOldFlow))
  const openKey = oldFlowPrefix + given.getPresentation()?.deckId
  // With no presentation open, `openKey` ends in `undefined`; unless an old key matches it, the
  // default list becomes the active one.
  const activeId = oldKeys.includes(openKey) ? openKey : defaultFlowKey
  return storage.write(async access => {
    const stored = readFlowIndex(await access.get('preferences', flowIndexKey))
    // The names were read before this transaction, and another window may have stored an index
    // since. That one wins and is returned unchanged.
    return stored ?? putIndex(access, { flows: [...state.flows, ...entries], activeId })
  })
}
