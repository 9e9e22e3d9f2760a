// An empty list offers by name what was worked on last, to go on with in one press.

import {
  defaultFlowKey,
  documentQueuePrefix,
  flowIndexKey,
  readFlowIndex,
  readListRecord,
} from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { drawNow, whenChanged } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import { $, button, writeHidden } from '../../common/ui-actions.ts'
import { readDetails, recentDocumentIds } from '../../presentations/pages.ts'
import { guarded, isWorking } from '../busy.ts'
import { given } from '../given.ts'
import { chooseDocument } from '../list/documents.ts'
import { chooseFlow } from '../list/flows.ts'
import { focusView } from '../row-focus.ts'
import { type FormerList, state } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'

const host = $('#assistant-former-lists')

const countItems = async (key: string) =>
  readListRecord(await storage.get('preferences', key, { files: false })).liveQueue.length

async function findFlow(): Promise<FormerList | undefined> {
  const index = readFlowIndex(await storage.get('preferences', flowIndexKey))
  const flow = index?.flows.find(({ id }) => id === index.activeId)
  if (!flow || flow.id === defaultFlowKey) return undefined
  const { id, name } = flow
  return { id, name, count: await countItems(id), open: () => chooseFlow(id) }
}

async function findDocument(): Promise<FormerList | undefined> {
  for (const deckId of recentDocumentIds()) {
    const id = documentQueuePrefix + deckId
    const [count, deck] = await Promise.all([countItems(id), readDetails(deckId)])
    // It may only have been looked at.
    if (!count || !deck) continue
    const open = async () => {
      if (await chooseDocument(deck)) await given.selectPresentation(deck)
    }
    return { id, name: deck.title, count, open }
  }
  return undefined
}

async function findLists(): Promise<void> {
  const found = await Promise.all([findFlow(), findDocument()])
  state.formerLists = found.filter(list => list !== undefined && list.count > 0) as FormerList[]
}

async function offerLists(): Promise<void> {
  await guarded(findLists)
  state.formerLists ??= []
}

const isWanted = () => {
  const { isLegacy, tab, owner, items } = state
  return !isLegacy && tab === 'queue' && owner.id === defaultFlowKey && !items.length
}

/** The list is empty, and all that can be offered in its place is known: nobody is to think their order lost. */
export function isKnownEmpty(): boolean {
  const { items, queueLoaded, contextLoading, formerLists } = state
  const isFirstReading = contextLoading && !queueLoaded
  return !items.length && !isFirstReading && (formerLists !== undefined || !isWanted())
}

/** The one that was played last comes first. */
function listsInOrder(): readonly FormerList[] {
  const { formerLists = [], lastRunFlow } = state
  return formerLists.at(-1)?.id === lastRunFlow ? formerLists.toReversed() : formerLists
}

async function goOn(list: FormerList): Promise<void> {
  await guarded(list.open)
  drawNow()
  if (host.hidden) focusView()
}

export function setupFormerLists(): void {
  // At the start beside the reading of the list, so that both are seen together.
  if (isWanted()) void offerLists()
  whenChanged(isWanted, wanted => {
    if (wanted) void offerLists()
  })
  drawnInPlace(() => {
    const isBusy = isWorking()
    const buttons = listsInOrder().map(list => {
      const control = button(t('继续「{0}」 · {1} 项', [list.name, list.count]), () => void goOn(list))
      control.disabled = isBusy
      return control
    })
    host.replaceChildren(...buttons)
    writeHidden(host, !buttons.length || !isWanted() || !isKnownEmpty())
  })
}
