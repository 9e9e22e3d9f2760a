// What the parts of the assistant share. Each group has one owner that changes it; the others read. A field is replaced,
// never changed inside.

import {
  type Cue,
  type CueKind,
  defaultFlowKey,
  type FlowEntry,
  legacyFlowKey,
  type Shortcut,
  type ShortcutKind,
} from '../common/flow-records.ts'
import type { LiveState } from '../common/frames/live-state.ts'
import type { DeckDetails } from '../common/frames/presentation.ts'
import { t } from '../common/i18n.ts'
import type { DeliveryResult } from '../common/screens.ts'
import type { LongDay } from '../common/service-day.ts'
import { followed } from '../common/signals.ts'
import type { CapturedFrame } from './options.ts'

/** The list that the assistant works on. A document's play order also names the document and its version. */
export interface Owner extends FlowEntry {
  deckId?: string
  revision?: string
}

/** To the next one, or back. */
export type Direction = 1 | -1

export type View = 'queue' | 'shortcuts' | 'scripture' | 'add'
/** Where one came from, and goes back to. */
export type Origin = 'queue' | 'shortcuts'

/** The way back from something that was shown for a moment. */
interface ReturnState {
  original: CapturedFrame
  /** The mark of the frame that interrupts. */
  interruption: string
  itemId: string
  /** The frame that a return left behind which not every screen has confirmed. */
  retryFrame?: string
}

/** A cue that didn't reach every screen. */
export interface OutputRetry {
  item: Cue
  /** It stands in the list, so the list waits for it. */
  queued: boolean
  message: string
  /** Some screens show it. */
  partial: boolean
  frameId?: string
  retry?: () => Promise<DeliveryResult>
  interruption?: string
  original?: CapturedFrame
}

/** Asks for the name of a flow. */
export interface FlowForm {
  kind: 'new' | 'copy' | 'last' | 'rename' | 'document'
  source?: FlowEntry
  /** Those that a new flow can begin as. */
  documents?: readonly DeckDetails[]
}

/** A saved flow, or the play order of a document, that the empty list offers to go on with. */
export interface FormerList {
  /** The key of its list. */
  id: string
  name: string
  count: number
  open(): Promise<unknown>
}

/** What the next start goes on with. */
export interface InUse {
  /** The key of the open list, of any kind. */
  open?: string
  /** It is used as a saved flow: the list without a name too, once it was opened in the flow manager. */
  asFlow?: boolean
  /** What was changed, played or chosen, and on which day: the last one first. Documents belong to this service alone. */
  lists: readonly { id: string; day: number }[]
  /** The frame that a former service has left on the screens. */
  left?: string
  /** The service goes on over the end of its day. */
  longDay?: LongDay
}

interface AssistantState {
  /** The operator still works with flows alone, as earlier versions did. */
  readonly isLegacy: boolean

  // The list: `store`, `flows`, `adding`, `shortcuts`, `in-use`.
  owner: Owner
  items: readonly Cue[]
  version: number
  flows: readonly FlowEntry[]
  shortcuts: readonly Shortcut[]
  lastRunFlow?: string
  /** Nothing until they have been looked for. */
  formerLists?: readonly FormerList[]
  usingSavedFlow: boolean
  inUse: InUse
  /** The cue after which something new goes. */
  insertionAnchor?: string
  saving: boolean
  contextLoading: boolean
  queueLoaded: boolean

  // The documents: `documents`, `flow-updates`.
  /** What the booth has opened last, or the operator has chosen as the source. */
  requestedDocument?: DeckDetails
  /** Nobody has chosen it: the booth has opened it by itself, or shows it since yesterday. */
  isOpenedByBooth: boolean
  isBoothOpen: boolean
  /** The saved flow holds pages of an older version of their document. */
  staleSavedFlow: boolean

  // What plays: `runner`, `follow`, `return`, `undo`.
  /** A cue is being started, or the way back is being taken. */
  playing: boolean
  /** The position in the list. */
  lastPlayed?: string
  playedCueIds: Readonly<Partial<Record<CueKind, string>>>
  /** The countdown on the screens has come to its end. */
  hasRunOut: boolean
  /** The last frame that the position has followed. */
  observedFrame?: LiveState
  returnState?: ReturnState
  retryOutput?: OutputRetry
  /** Displays that the operator goes on without, until they answer or other ones are chosen. */
  waivedScreens: ReadonlySet<number>
  undoInsert?: { id: string; owner: string }
  /** With `wasPosition` the list stood at it. */
  removed?: { item: Cue; index: number; owner: string; wasPosition: boolean }

  // What is seen: `choice`.
  tab: View
  /** The text in the search of the pinned items, or of the lookup. */
  query: string
  /** The chosen entry of the view: a cue, a pinned item or a passage that was found. */
  selected?: string
  managingShortcuts: boolean
  shortcutFilter: 'all' | ShortcutKind
  /** By list, the sections that are open. */
  expandedFlowDecks: ReadonlyMap<string, ReadonlySet<string>>

  // The passages that the lookup shows: `lookup`; `choice` empties them, and `preview` moves their ends.
  results: readonly Cue[]
  scriptureEmptyText: string
  /** From the library it adds to the list. */
  scriptureOrigin: Exclude<View, 'scripture'>

  // The library of contents: `library`.
  libraryOrigin: Origin
  /** What it opens with. */
  libraryKind: ShortcutKind
  importingLibrary: boolean

  /** The booth's document is being put into the list: `booth`. */
  addingDocument: boolean

  // The room of the saved flows: `managing`, `bundles`.
  /** Another one with every visit. */
  managing?: {
    opener?: HTMLElement
    /** From a dialog over the room, where everything is still as it was. */
    isReturn: boolean
  }
  managerSelection?: string
  /** In place of the chosen flow. */
  managerForm?: FlowForm
  /** The line to show while a bundle is written or read; else empty. */
  carrying: string
}

export const defaultFlow = (): FlowEntry => ({ id: defaultFlowKey, name: t('本场流程') })

export const state = followed<AssistantState>({
  isLegacy: localStorage.getItem(legacyFlowKey) === 'true',
  // Its name is translated when the first list is read.
  owner: { id: defaultFlowKey, name: '' },
  items: [],
  version: 0,
  flows: [],
  shortcuts: [],
  lastRunFlow: undefined,
  formerLists: undefined,
  usingSavedFlow: false,
  inUse: { lists: [] },
  insertionAnchor: undefined,
  saving: false,
  contextLoading: false,
  queueLoaded: false,
  requestedDocument: undefined,
  isOpenedByBooth: false,
  isBoothOpen: false,
  staleSavedFlow: false,
  playing: false,
  lastPlayed: undefined,
  playedCueIds: {},
  hasRunOut: false,
  observedFrame: undefined,
  returnState: undefined,
  retryOutput: undefined,
  waivedScreens: new Set(),
  undoInsert: undefined,
  removed: undefined,
  tab: 'queue',
  query: '',
  selected: undefined,
  managingShortcuts: false,
  shortcutFilter: 'all',
  expandedFlowDecks: new Map(),
  results: [],
  scriptureEmptyText: '',
  scriptureOrigin: 'queue',
  libraryOrigin: 'queue',
  libraryKind: 'video',
  importingLibrary: false,
  addingDocument: false,
  managing: undefined,
  managerSelection: undefined,
  managerForm: undefined,
  carrying: '',
})
