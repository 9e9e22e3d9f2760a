// The play order of a document: its pages in their order, and between them what the operator has put in.

import { pageKeyOf } from '../../common/deck-records.ts'
import {
  type Cue,
  documentQueuePrefix,
  type FlowDocument,
  type ListRecord,
  oldFlowPrefix,
  readListRecord,
} from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import type { StorageClient } from '../../common/storage.ts'
import { revealMetadata } from '../../slides/sermon-outline.ts'
import { defaultSlideGroupId } from '../../slides/slide-groups.ts'
import { slideTitle } from '../../slides/slide-title.ts'
import type { PresentationDocument, Slide } from '../../slides/types.ts'
import { documentPage, isPageOf, type PageCue, pageKey } from './cues.ts'

/** Positions in a list, both inclusive. */
export interface Span {
  start: number
  end: number
}

export const overlaps = (one: Span, other: Span): boolean => one.start <= other.end && other.start <= one.end

/** Cues that are shown as one: the pages of a document or of one of its groups, with what stands between them. */
export interface FlowSection extends Span {
  /** Of the first cue. */
  id: string
  /** Only a section with a key can be opened and closed. */
  key?: string
  /** How many of its cues are pages of the document. */
  pages: number
  /** Of the document that the list belongs to. Such a section keeps its place. */
  documentGroup?: { id: string; name: string }
  title: string
}

/** As the library has it; one that is kept as a PDF file has no slides. */
export type StoredDocument = Partial<Pick<PresentationDocument, 'revision' | 'flowPageOriginRevision' | 'groups'>> & {
  slides?: Slide[]
}

type Reader = Pick<StorageClient, 'get'>

/** Fails when the library has another version by now. A PDF file has none. */
export async function readStoredVersion(reader: Reader, { deckId, revision }: DeckDetails): Promise<StoredDocument> {
  const document = (await reader.get('presentations', deckId, { files: false })) as StoredDocument | undefined
  if (!document || (document.slides && document.revision !== revision)) {
    throw new Error(t('找不到这版幻灯片，请重新选择文档。'))
  }
  return document
}

/** What the library knows of the document, without the step, the custom show and the media that the booth has. */
function detailsOf(deck: DeckDetails): Omit<DeckDetails, 'page'> {
  const { kind, deckId, revision, title, pages, sourceHash, imported, groups } = deck
  return { kind, deckId, revision, title, pages, sourceHash, imported, groups }
}

/** One cue for each page that the document shows. */
export function pagesFromDocument(deck: DeckDetails, { slides }: StoredDocument): PageCue[] {
  const metadata = slides ? revealMetadata({ slides }) : {}
  const state = { ...detailsOf(deck), ...metadata, step: 1 }
  const pages: Partial<Slide>[] = slides ?? Array.from({ length: deck.pages }, () => ({}))
  return pages.flatMap((slide, index) => {
    const page = index + 1
    if (metadata.hiddenPages?.includes(page)) return []
    return {
      kind: 'presentation',
      id: `slide:${deck.deckId}:${deck.revision}:${page}`,
      temporary: false,
      pageKey: slide.flowPageId ?? pageKeyOf(page),
      title: slideTitle(slide) || t('第 {0} 页', [page]),
      state: { ...state, page },
    }
  })
}

/** Puts what stood between the former pages to the new ones. What has lost its page stands at the end. */
export function reconcileDocumentQueue(previous: readonly Cue[], pages: readonly PageCue[], deckId: string): Cue[] {
  const front: Cue[] = []
  const lost: Cue[] = []
  const following = new Map(pages.map(page => [pageKey(page), [] as Cue[]]))
  let anchor: string | undefined
  for (const cue of previous) {
    if (isPageOf(cue, deckId)) {
      anchor = pageKey(cue)
      continue
    }
    const { missingPageAnchor = anchor, ...rest } = cue
    if (missingPageAnchor === undefined) front.push(cue)
    else {
      const place = following.get(missingPageAnchor)
      if (place) place.push(rest as Cue)
      else lost.push({ ...cue, missingPageAnchor })
    }
  }
  return [...front, ...pages.flatMap(page => [page, ...(following.get(pageKey(page)) ?? [])]), ...lost]
}

/**
 * The cue at the former position, a page being known again by its key. When its page is gone, the nearest one before
 * it: people still see it, and the next step leads on from there.
 */
function keptCursor({ liveQueue, cursor }: ListRecord, list: readonly Cue[], deckId: string): string | undefined {
  const nameOf = (cue: Cue) => (isPageOf(cue, deckId) ? `page:${pageKey(cue)}` : cue.id)
  const left = new Map(list.filter(cue => cue.missingPageAnchor === undefined).map(cue => [nameOf(cue), cue.id]))
  const index = liveQueue.findIndex(({ id }) => id === cursor)
  const kept = liveQueue.slice(0, index + 1).findLast(cue => left.has(nameOf(cue)))
  return kept && left.get(nameOf(kept))
}

/** The play order for this version of the document. Nothing is written here. */
export async function readDocumentOrder(reader: Reader, deck: DeckDetails): Promise<ListRecord> {
  const { deckId, revision } = deck
  const key = documentQueuePrefix + deckId
  const read = (name: string) => reader.get('preferences', name, { files: false })
  const [stored, oldFlow, document] = await Promise.all([
    read(key),
    read(oldFlowPrefix + deckId),
    readStoredVersion(reader, deck),
  ])
  const record = readListRecord(stored)
  // A document that is kept as a PDF file has no version, and neither has a missing record.
  if (stored !== undefined && record.documentRevision === revision) return record

  const previous = stored === undefined ? readListRecord(oldFlow) : record
  const groupOf = (id: string | undefined) => document.groups?.find(group => group.id === id)
  const pages = pagesFromDocument(deck, document).map(cue => {
    const { id, name } = groupOf(document.slides?.[cue.state.page - 1]?.groupId) ??
      groupOf(defaultSlideGroupId) ?? { id: defaultSlideGroupId, name: t('默认分组') }
    return { ...cue, id: `${key}:${pageKey(cue)}`, documentGroup: { id, name } }
  })
  const liveQueue = reconcileDocumentQueue(previous.liveQueue, pages, deckId)
  return {
    ...record,
    documentRevision: revision,
    liveQueue,
    cursor: keptCursor(previous, liveQueue, deckId),
    cursorDay: previous.cursorDay,
    liveQueueVersion: record.liveQueueVersion + 1,
  }
}

/** The last position of the document's pages that belong together, and how many they are. */
function pageRun(list: readonly Cue[], start: number, ownDeck: string | undefined): { end: number; pages: number } {
  const first = list[start] as PageCue
  const isOwn = first.state.deckId === ownDeck
  let end = start
  let pages = 1
  for (let index = start + 1; index < list.length; index++) {
    const cue = list[index]!
    if (cue.flowDocument) break
    if (!documentPage(cue)) continue
    if (cue.state.deckId !== first.state.deckId) {
      if (isOwn) continue
      break
    }
    if (isOwn && cue.documentGroup?.id !== first.documentGroup?.id) break
    end = index
    pages += 1
  }
  return { end, pages }
}

function copiedRun(list: readonly Cue[], start: number, { id, deckId }: FlowDocument): { end: number; pages: number } {
  const after = list.findIndex((cue, index) => index > start && cue.flowDocument?.id !== id)
  const end = (after < 0 ? list.length : after) - 1
  return { end, pages: list.slice(start, end + 1).filter(cue => isPageOf(cue, deckId)).length }
}

/** The list in sections. `deckId` is that of the document whose play order it is. */
export function flowSections(list: readonly Cue[], deckId?: string): FlowSection[] {
  const sections: FlowSection[] = []
  const runs = new Map<string, number>()
  for (let start = 0; start < list.length; start = sections.at(-1)!.end + 1) {
    const first = list[start]!
    const { id, flowDocument } = first
    const page = documentPage(first) ? first : undefined
    const isOwn = page !== undefined && page.state.deckId === deckId
    const documentGroup = isOwn && !flowDocument ? page.documentGroup : undefined
    let run = { end: start, pages: page ? 1 : 0 }
    if (flowDocument) run = copiedRun(list, start, flowDocument)
    else if (page && (!isOwn || documentGroup)) run = pageRun(list, start, deckId)

    let key = documentGroup?.id
    if (!key && (flowDocument || run.pages > 1)) {
      const source = flowDocument?.id ?? page!.state.deckId
      const count = (runs.get(source) ?? 0) + 1
      runs.set(source, count)
      key = JSON.stringify([source, count])
    }
    const title = flowDocument?.title ?? documentGroup?.name ?? (page?.state.title || first.title)
    sections.push({
      ...run,
      start,
      id,
      title,
      ...(key !== undefined && { key }),
      ...(documentGroup && { documentGroup }),
    })
  }
  return sections
}
