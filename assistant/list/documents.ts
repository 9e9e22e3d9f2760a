// Ties the list to the document that is open: its play order becomes the list, or waits until the operator chooses it.
// A corrected document renews its own list.
//
//   opened by       the list is      this service shows             the document
//   anybody         a flow in use    anything                       waits
//   the operator    an older list    nothing                        becomes the list
//   the operator    an older list    something                      waits
//   the operator    empty            nothing; it; a song after it   becomes the list
//   the operator    empty            something else                 waits
//   the booth       an older list    anything                       waits
//   the booth       empty            it                             becomes the list
//   the booth       empty            nothing; something else        waits
//
// An older list is another document's, or one that nobody has used for a week. Who sends a page has opened its document.
// What a former service has left on the screens counts only for a document that the booth opens by itself.

import { sameDocument, samePageByKey, sameRevision } from '../../common/deck-records.ts'
import {
  type Cue,
  documentQueuePrefix,
  type ListRecord,
  readListRecord,
  withCursor,
} from '../../common/flow-records.ts'
import { uncovered } from '../../common/frames/live-state.ts'
import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { change, whenChanged } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import { $, Refusal } from '../../common/ui-actions.ts'
import { inListOrder, learnPages, listDocuments, pageKeys, rememberDocument } from '../../presentations/pages.ts'
import { controlsBusy, controlsFree, feedback, guarded, isWorking } from '../busy.ts'
import { given } from '../given.ts'
import { state } from '../state.ts'
import { copyDocumentOrder, documentPage, isPageOf, queuedPages } from './cues.ts'
import { isPlayedLast, ownPicture, takeUp, usesFlow } from './in-use.ts'
import { type DeckVersion, hasFlowUpdate } from './outdated.ts'
import { pagesFromDocument, readDocumentOrder, readStoredVersion } from './play-order.ts'
import { learnPlayedPages } from './played-pages.ts'
import { holdsScreens, leaveEnd, matches, standAtShown } from './position.ts'
import { initialize, mutate, setFlow, writeInTurn } from './store.ts'
import { forgetInsertion } from './undo.ts'

const withoutFiles = { files: false }

const booth = $('#presentation-booth')
let running: Promise<unknown> | undefined

/** As the table says. While the saved flows are managed, every document waits. */
function becomesList(deck: DeckVersion | undefined): boolean {
  if (usesFlow() || state.managing !== undefined) return false
  // A corrected document renews its own list.
  if (sameDocument(state.owner, deck)) return true
  const isEmpty = !state.items.length
  const picture = uncovered(given.screens.live())
  const isOnScreens = picture?.kind === 'presentation' && sameDocument(picture, deck)
  if (state.isOpenedByBooth) return isEmpty && isOnScreens
  return !holdsScreens() || (isEmpty && sameDocument(given.lastPage(), deck))
}

/** The play order of this version of the document is the list. */
export function isPlayOrderOf(deck: DeckVersion | undefined): boolean {
  const { deckId, revision } = state.owner
  return deckId !== undefined && deck?.deckId === deckId && deck.revision === revision
}

/** A document goes on behind what this service shows of it, or if it was played last. Else it begins at its first page. */
function positionOf({ liveQueue, cursor }: ListRecord, deckId: string): string | undefined {
  const key = documentQueuePrefix + deckId
  if (state.owner.id === key) return cursor
  const picture = ownPicture()
  const shown = picture ? liveQueue.filter(cue => matches(cue, picture)) : []
  const found = shown.find(({ id }) => id === cursor) ?? shown.find(cue => isPageOf(cue, deckId))
  return found?.id ?? (isPlayedLast(key) ? cursor : undefined)
}

function showPlayOrder({ deckId, revision, title }: DeckDetails, record: ListRecord): void {
  setFlow({ id: documentQueuePrefix + deckId, name: title, deckId, revision }, record, false)
  if (record.liveQueue.some(cue => cue.missingPageAnchor !== undefined)) {
    feedback(t('有插入内容的原页面已移除，请重新选择位置。'))
  }
}

/** Answers whether the play order is the list now. It is stored when the document has another version. */
async function openPlayOrder(deck: DeckDetails, explicit: boolean): Promise<boolean> {
  const { owner, items, version, lastPlayed, usingSavedFlow, queueLoaded } = state
  const key = documentQueuePrefix + deck.deckId
  let isShown = false
  await learnPlayedPages(deck)
  try {
    await writeInTurn(async access => {
      const order = await readDocumentOrder(access, deck)
      const stored = readListRecord(await access.get('preferences', key, withoutFiles))
      isShown = deck === state.requestedDocument && (explicit || becomesList(deck))
      const record = isShown ? withCursor(order, positionOf(order, deck.deckId)) : order
      const isStored = record.liveQueueVersion === stored.liveQueueVersion && record.cursor === stored.cursor
      if (!isStored) access.put('preferences', key, record)
      // Storing takes longer than all the rest: the pages stand in the list meanwhile.
      if (isShown) showPlayOrder(deck, record)
    })
  } catch (error) {
    if (isShown) {
      setFlow(owner, withCursor({ liveQueue: [...items], liveQueueVersion: version }, lastPlayed), usingSavedFlow)
      state.queueLoaded = queueLoaded
    }
    throw error
  }
  if (isShown) {
    rememberDocument(deck.deckId)
    if (owner.id !== key) await leaveEnd()
  }
  return isShown
}

export async function activateDocument(deck?: DeckDetails, { explicit = false } = {}): Promise<boolean> {
  const isRequested = () => deck !== undefined && deck === state.requestedDocument
  if (state.isLegacy || !deck || !isRequested()) return false
  await initialize()
  if (isPlayOrderOf(deck)) {
    if (explicit) rememberDocument(deck.deckId)
    return true
  }
  if (running) {
    await running.catch(() => {})
    return activateDocument(deck, { explicit })
  }
  if (!isRequested() || (explicit ? isWorking() : controlsBusy() || !becomesList(deck))) return false
  state.contextLoading = true
  const opening = openPlayOrder(deck, explicit)
  running = opening
  try {
    return await opening
  } catch (error) {
    if (isRequested()) state.requestedDocument = undefined
    throw error
  } finally {
    running = undefined
    state.contextLoading = false
  }
}

/** The list goes through the document, in whatever version. */
export const isPlayed = (deck: Pick<DeckVersion, 'deckId'> | undefined): boolean =>
  sameDocument(state.owner, deck) || (state.usingSavedFlow && state.items.some(cue => isPageOf(cue, deck?.deckId)))

/** The booth has opened the document; without one it may itself have been opened or closed. */
export function documentContext(deck?: DeckDetails, isOpenedByBooth = false): void {
  if (deck?.deckId && !deck.quickUse && !state.isLegacy) {
    change(state, { requestedDocument: deck, isOpenedByBooth })
    if (!state.usingSavedFlow) void guarded(() => activateDocument(deck))
    else if (hasFlowUpdate(deck)) {
      state.staleSavedFlow = true
      void guarded(() => learnPages(deck))
    }
  }
  state.isBoothOpen = !booth.hidden
}

/** The operator has chosen the document as the source; what is on the screens stays. */
export function chooseDocument(deck: DeckDetails): Promise<boolean> {
  state.requestedDocument = deck
  return activateDocument(deck, { explicit: true })
}

/** Begins what `documentContext` had to put off. */
function activateRequested(): void {
  const { requestedDocument } = state
  if (!requestedDocument || running || isPlayOrderOf(requestedDocument)) return
  void guarded(() => activateDocument(requestedDocument))
}

/** The page stands in the list, if only as it was before a correction. */
const holdsPage = (page: PresentationFrame): boolean =>
  state.items.some(cue => documentPage(cue) && samePageByKey(cue, page, pageKeys()))

const isRefused = (page: PresentationFrame) =>
  !isPlayOrderOf(page) && !becomesList(page) && !(usesFlow() && holdsPage(page))

const placeOf = ({ deckId, revision, page, step }: Partial<PresentationFrame> = {}) =>
  JSON.stringify([deckId, revision, page, step])

/** The message stands only beside the page that was refused: its button would bring one that nobody sees any more. */
function refusalOf(page: PresentationFrame): Refusal {
  const chosen = placeOf(given.getPresentation())
  return new Refusal(t('请先切换播放文档。'), t('切换播放文档并上屏'), {
    lift: () => openDocument(page, { explicit: true }),
    isOver: () => !isRefused(page) || placeOf(given.getPresentation()) !== chosen,
  })
}

/** Answers whether the page belongs to the list now, or stands in it. */
async function openDocument(page: PresentationFrame, { explicit = false } = {}): Promise<boolean> {
  await running?.catch(() => {})
  if (isPlayOrderOf(page)) return true
  if (!page.deckId) throw new Error(t('请先打开要加入流程的文档。'))
  await initialize()
  // Without a list no page could belong to another one.
  if (!state.queueLoaded) return true
  if (usesFlow()) {
    if (hasFlowUpdate(page)) await learnPages(page)
    if (holdsPage(page)) return true
  }
  if (!sameRevision(state.requestedDocument, page)) state.requestedDocument = page
  // Who sends a page has chosen its document by hand.
  state.isOpenedByBooth = false
  // Who sends a page has done with the list that was emptied by hand.
  if (!state.items.length && !state.usingSavedFlow && !holdsScreens()) state.removed = undefined
  // What is on its way to the screens stays so when the page is refused.
  if (!explicit && !becomesList(page)) return false
  // A step of the speaker may just be under way, which is no reason to refuse the page.
  await controlsFree()
  return activateDocument(state.requestedDocument, { explicit })
}

/** Before a page goes onto the screens. The list that is being used gives way only when the operator says so. */
export async function prepareDocument(page: PresentationFrame): Promise<void> {
  if (!state.isLegacy && !(await openDocument(page))) throw refusalOf(page)
  takeUp(page)
}

/** `mayWrite` is asked when the pages have been read, and may wait. Without its consent nothing is added. */
export async function addDocumentToFlow(
  deck: DeckDetails,
  expectedOwner: string,
  anchorId?: string,
  mayWrite?: () => Promise<boolean>,
): Promise<Cue[]> {
  const { deckId, revision } = deck
  const isCopy = state.usingSavedFlow && !state.isLegacy
  const cues = isCopy
    ? copyDocumentOrder(deck, (await readDocumentOrder(storage, deck)).liveQueue)
    : pagesFromDocument(deck, await readStoredVersion(storage, deck))
  let added: Cue[] = []
  if (mayWrite && !(await mayWrite())) return added
  await mutate(list => {
    if (isCopy && list.some(cue => isPageOf(cue, deckId) && cue.state.revision !== revision)) {
      throw new Error(t('这份文档有待更新的页面，请先更新待播页。'))
    }
    const pages = queuedPages(list, deck)
    added = pages.size ? cues.filter(cue => isPageOf(cue, deckId) && !pages.has(cue.state.page)) : cues
    if (!added.length) throw new Error(t('这份文档的页面已经在本场流程中。'))
    const anchor = list.findIndex(({ id }) => id === anchorId)
    return list.toSpliced(anchor < 0 ? list.length : anchor + 1, 0, ...added)
  }, expectedOwner)
  forgetInsertion()
  await standAtShown(added)
  return added
}

export function documentAddedMessage({ deckId, title }: DeckDetails, cues: readonly Cue[]): string {
  const pages = cues.filter(cue => isPageOf(cue, deckId)).length
  const others = cues.length - pages
  return others
    ? t('已将「{0}」的 {1} 页和 {2} 个插入项加入本场流程。', [title, pages, others])
    : t('已将「{0}」的 {1} 页加入本场流程。', [title, pages])
}

/** Every stored document that can be played from, in the order of their own room. */
export const listLocalDocuments = async (): Promise<DeckDetails[]> => inListOrder((await listDocuments()).documents)

export function setupDocuments(): void {
  whenChanged(
    () => !controlsBusy() && becomesList(state.requestedDocument),
    isFree => {
      if (isFree) activateRequested()
    },
  )
}
