// The records of the playback assistant in the space `preferences`: lists of cues, the index of the saved ones,
// and what is pinned. Pages write them, and so does the host for bundles.

import type { HymnFormat, HymnFrame } from './frames/hymn.ts'
import type { QuickPageFrame } from './frames/live-state.ts'
import type { CountdownTask } from './frames/media.ts'
import type { PresentationFrame } from './frames/presentation.ts'
import type { ScripturePassage } from './frames/scripture.ts'
import { readPassage } from './frames/stored.ts'
import { serviceDay } from './service-day.ts'
import type { AssetReference } from './storage-types.ts'
import { fieldsOf, isRecord } from './unchecked.ts'

export const flowIndexKey = 'hanxing-assistant-flows-v1'
export const lastRunKey = 'hanxing-assistant-last-run-v1'
export const inUseKey = 'hanxing-assistant-in-use-v1'
export const shortcutKey = 'hanxing-assistant-shortcuts-v1'

/** A saved flow, followed by a random UUID. */
export const savedFlowPrefix = 'hanxing-assistant-flow:'
/** The play order of a document, followed by the document's id. */
export const documentQueuePrefix = 'hanxing-assistant-document-v1:'
/** A flow that an earlier version kept for a document, followed by the document's id. */
export const oldFlowPrefix = 'hanxing-assistant-run-v2:'
export const defaultFlowKey = `${oldFlowPrefix}unbound`

/** A text of the window's own local storage. */
export const legacyFlowKey = 'hanxing-legacy-flow-management'

/** In the background a cue plays in the console, and the screens keep their frame. */
export type RunMode = 'background' | 'screen'

/** Marks the cues that came from one document into a saved flow together. */
export interface FlowDocument {
  /** Drawn anew for each run of cues. */
  id: string
  deckId: string
  title: string
}

export interface PresentationContent {
  kind: 'presentation'
  /** One page, with step 1. */
  state: PresentationFrame
  /** Stays with the page through all versions of its document. */
  pageKey?: string
  /** The page's slide group, in the play order of its own document. */
  documentGroup?: { id: string; name: string }
}

export interface QuickPageContent {
  kind: 'quick-page'
  state: Pick<QuickPageFrame, 'title' | 'text' | 'imageId' | 'label'>
  file?: AssetReference
}

export interface MediaContent {
  kind: 'video' | 'audio'
  /** Key of the file among the media files. */
  mediaId: string
  /** For the case that the media library has lost it. */
  file?: AssetReference
  runMode?: RunMode
}

export interface CountdownContent {
  kind: 'countdown'
  task: CountdownTask<AssetReference>
}

export interface ScriptureContent {
  kind: 'scripture'
  state: ScripturePassage
  /** What was searched for, as the search compares texts. Only results of a search have it. */
  highlights?: string[]
}

export interface HymnContent {
  kind: 'hymn'
  state: HymnFrame
}

export interface CueMarks {
  /** Put in during a service. See `isTemporary` for cues without the field. */
  temporary?: boolean
  /** The page that the cue followed is gone. Such a cue is passed over until it is moved. */
  missingPageAnchor?: string
  flowDocument?: FlowDocument
}

/** Something to play that stands in no list yet. */
export type CueContent = (
  | PresentationContent
  | QuickPageContent
  | MediaContent
  | CountdownContent
  | ScriptureContent
  | HymnContent
) & {
  title: string
  /** Seconds, of what has a length. */
  duration?: number
}

export type CueKind = CueContent['kind']
export type Cue = CueContent & CueMarks & { id: string }
export type CueOf<Kind extends CueKind> = Extract<Cue, { kind: Kind }>

export interface ListRecord {
  liveQueue: Cue[]
  /** Grows by one with every change of the list; 0 before the first. */
  liveQueueVersion: number
  /** The cue that was put on the screens last, and the day. On another day the list begins anew. */
  cursor?: string
  /** None where the list was written elsewhere: its position stands until the next step. */
  cursorDay?: number
  /** In the play order of a document: the version that its pages come from. */
  documentRevision?: string
}

export interface FlowEntry {
  /** The key of the flow's list. */
  id: string
  name: string
}

export interface FlowIndex {
  flows: FlowEntry[]
  activeId: string
}

export type ShortcutKind = 'video' | 'audio' | 'countdown' | 'hymn'
export type PinnableContent = Extract<CueContent, { kind: ShortcutKind }>
/** A pinned item; it plays like a cue that stands in no list. */
export type Shortcut = CueOf<ShortcutKind>

/** What each kind is called, to be translated. */
export const kinds: Readonly<Record<CueKind, string>> = {
  presentation: '幻灯片',
  'quick-page': '临时页',
  video: '视频',
  audio: '音频',
  countdown: '倒计时',
  scripture: '经文',
  hymn: '诗歌',
}

/** What can be pinned, in the order of its filters. */
export const shortcutKinds: Readonly<Record<ShortcutKind, string>> = {
  video: kinds.video,
  audio: kinds.audio,
  countdown: kinds.countdown,
  hymn: '曲目',
}

export const hymnFormats: Readonly<Record<HymnFormat, string>> = {
  lyrics: '歌词',
  numbered: '简谱',
  staff: '五线谱',
}

type Members = Record<string, unknown>

const isText = (value: unknown): value is string => typeof value === 'string'

const contentFields: Readonly<Record<CueKind, (cue: Members) => boolean>> = {
  presentation: ({ state }) => isRecord(state) && isText(state.deckId),
  'quick-page': ({ state }) => isRecord(state),
  video: ({ mediaId }) => isText(mediaId),
  audio: ({ mediaId }) => isText(mediaId),
  countdown: ({ task }) => isRecord(task) && isText(task.id),
  scripture: ({ state }) => isRecord(state),
  hymn: ({ state }) => isRecord(state) && isText(state.songId),
}

function isCue(value: unknown): value is Cue {
  if (!isRecord(value) || !isText(value.id) || !isText(value.title) || !isText(value.kind)) return false
  return Object.hasOwn(contentFields, value.kind) && contentFields[value.kind as CueKind](value)
}

const readCue = (cue: Cue): Cue => (cue.kind === 'scripture' ? { ...cue, state: readPassage(cue.state) } : cue)

/** The list with its position of today, or without one. */
export const withCursor = (record: ListRecord, cursor: string | undefined): ListRecord => ({
  ...record,
  cursor,
  cursorDay: cursor === undefined ? undefined : serviceDay(),
})

/** The stored list, empty and at version 0 when there is none. Members that are not known here stay. */
export function readListRecord(value: unknown): ListRecord {
  const { liveQueue, liveQueueVersion, cursor, cursorDay, ...others } = fieldsOf(value)
  return {
    ...others,
    liveQueue: Array.isArray(liveQueue) ? liveQueue.filter(isCue).map(readCue) : [],
    liveQueueVersion: Number.isSafeInteger(liveQueueVersion) ? (liveQueueVersion as number) : 0,
    ...(isText(cursor) && (cursorDay === undefined || cursorDay === serviceDay()) && { cursor, cursorDay }),
  }
}

export function readFlowIndex(value: unknown): FlowIndex | undefined {
  if (!isRecord(value) || !Array.isArray(value.flows)) return undefined
  const flows = value.flows.filter(
    (entry): entry is FlowEntry => isRecord(entry) && isText(entry.id) && isText(entry.name),
  )
  return { flows, activeId: isText(value.activeId) ? value.activeId : '' }
}

export function readShortcuts(value: unknown): Shortcut[] {
  const isShortcut = (item: unknown): item is Shortcut => isCue(item) && Object.hasOwn(shortcutKinds, item.kind)
  return Array.isArray(value) ? value.filter(isShortcut) : []
}

/** The key of the list whose position was saved last. */
export function readLastRun(value: unknown): string | undefined {
  return isRecord(value) && isText(value.id) ? value.id : undefined
}
