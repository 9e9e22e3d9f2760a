// What the parts of the assistant share. Each group has one owner that changes it; the others read.

import {
  type Cue,
  type CueKind,
  defaultFlowKey,
  type FlowEntry,
  legacyFlowKey,
  type Shortcut,
  type ShortcutKind,
} from '../../common/flow-records.ts'
import type { PresentationState } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import type { DeliveryResult } from '../../common/screens.ts'
import type { CapturedFrame } from './options.ts'

/** The list that the assistant works on. A document's play order also names the document and its version. */
export interface Owner extends FlowEntry {
  deckId?: string
  revision?: string
}

export type View = 'queue' | 'shortcuts' | 'scripture' | 'add'
/** Where one came from, and goes back to. */
export type Origin = 'queue' | 'shortcuts'

/** The way back from something that was shown for a moment. */
export interface ReturnState {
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

export interface AssistantState {
  /** The operator still works with flows alone, as earlier versions did. */
  readonly isLegacy: boolean

  // The list: `store`, `flows`, `adding`, `shortcuts`.
  owner: Owner
  items: Cue[]
  version: number
  flows: FlowEntry[]
  shortcuts: Shortcut[]
  lastRunFlow?: string
  usingSavedFlow: boolean
  /** The cue after which something new goes. */
  insertionAnchor?: string
  saving: boolean
  contextLoading: boolean
  queueLoaded: boolean

  // The documents: `documents`, `flow-updates`.
  /** What the booth has opened last, or the operator has chosen as the source. */
  requestedDocument?: PresentationState
  /** The saved flow holds pages of an older version of their document. */
  staleSavedFlow: boolean

  // What plays: `runner`, `follow`, `return`, `undo`.
  /** A cue is being started, or the way back is being taken. */
  playing: boolean
  /** The position in the list. */
  lastPlayed?: string
  playedCueIds: Partial<Record<CueKind, string>>
  /** The last frame that the position has followed. */
  observedFrame?: string
  returnState?: ReturnState
  retryOutput?: OutputRetry
  /** Displays that the operator goes on without, until they answer or other ones are chosen. */
  waivedScreens: ReadonlySet<number>
  undoInsert?: { id: string; owner: string }
  /** With `wasPosition` the list stood at it. */
  removed?: { item: Cue; index: number; owner: string; wasPosition: boolean }

  // The panel: `panel`, `views`, `preview`, `refresh`.
  tab: View
  /** The chosen entry of the view: a cue, a pinned item or a passage that was found. */
  selected?: string
  /** The cues that are on the screens, as the last redraw has marked them. */
  activeCueIds: Set<string>
  managingShortcuts: boolean
  shortcutFilter: 'all' | ShortcutKind
  /** By list, the sections that are open. */
  expandedFlowDecks: Map<string, Set<string>>

  // The passages that the lookup shows: `lookup`; `views` empties them, and `preview` moves their ends.
  results: Cue[]
  scriptureEmptyText: string
  scriptureOrigin: Origin

  // The library of contents: `library`.
  libraryOrigin: Origin
  importingLibrary: boolean

  // The saved flows: `flow-manager`.
  managerSelection?: string
}

export const defaultFlow = (): FlowEntry => ({ id: defaultFlowKey, name: t('本场流程') })

export function createState(): AssistantState {
  return {
    isLegacy: localStorage.getItem(legacyFlowKey) === 'true',
    owner: defaultFlow(),
    items: [],
    version: 0,
    flows: [defaultFlow()],
    shortcuts: [],
    usingSavedFlow: false,
    saving: false,
    contextLoading: false,
    queueLoaded: false,
    staleSavedFlow: false,
    playing: false,
    playedCueIds: {},
    waivedScreens: new Set(),
    tab: 'queue',
    activeCueIds: new Set(),
    managingShortcuts: false,
    shortcutFilter: 'all',
    expandedFlowDecks: new Map(),
    results: [],
    scriptureEmptyText: '',
    scriptureOrigin: 'queue',
    libraryOrigin: 'queue',
    importingLibrary: false,
  }
}
