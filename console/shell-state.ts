// The state that the parts of the console share. It lives once and has its defaults from the first
// line, so that a part which runs early reads a whole record.
import type { LiveAssistant } from '../assistant/live-assistant.ts'
import type { LiveState } from '../common/frames/live-state.ts'
import type { CountdownFrame, VideoFrame } from '../common/frames/media.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import type { BibleEdition, ScriptureFrame, Verse, VerseRange } from '../common/frames/scripture.ts'
import type { ProjectionStatus } from '../common/projection-status.ts'
import type { HymnLiveControls } from '../hymns/hymn-live.ts'
import type { HymnWorkspace } from '../hymns/hymns.ts'
import type { CountdownSound, CountdownWorkspace } from '../media/countdown.ts'
import type { MediaWorkspace } from '../media/media.ts'
import type { PresentationControls } from '../presentations/presentations.ts'

export const consoleModes = ['bible', 'hymns', 'presentation', 'media', 'countdown'] as const
export type ConsoleMode = (typeof consoleModes)[number]

/** What the console knows of one output window from its latest answer. */
export interface Receipt {
  frameId: string | null
  fullscreen: boolean
  width: number
  height: number
  /** Milliseconds since the epoch. */
  seen: number
}

/** What a confirmed delivery and a recovery of screens answer. */
export interface DeliveryResult {
  confirmed: number
  expected: number
  message: string
  missing: string[]
  frameId: string
  retry?: () => Promise<DeliveryResult>
}

export interface SceneRecord {
  active: boolean
  ppt: PresentationState | null
  ended?: boolean
}

export interface ConfirmedPassage {
  kind: 'scripture'
  title: string
  state: ScriptureFrame
}

export type DrawerDensity = 'comfortable' | 'compact'

/** The layout of the workbench drawer; a width that is absent is the density's default. */
export interface MonitorSettings {
  collapsed: boolean
  mode: DrawerDensity
  layouts: Record<DrawerDensity, { width?: number }>
}

export interface PreviewState {
  ranges: VerseRange[]
  groups: Verse[][]
  queue: boolean
  pattern: string
  /** A passage of another edition, or one with its own text, shown in place of the selection. */
  snapshot?: ScriptureFrame
  scriptureZoom: number
  preferredScriptureZoom?: number
  textZoom: number
  preferredHymnTextZoom?: number
  scoreWidth: number
  hymnStatus?: 'loading' | 'ready' | 'failed'
  video?: VideoFrame
  videoReady: boolean
  videoProjecting: boolean
  presentationReady: boolean
  countdown?: CountdownFrame
}

export interface ShellState {
  mode: ConsoleMode
  live: LiveState | undefined
  desktopState: ProjectionStatus
  /** By the output window's id. */
  projectorReceipts: Map<string, Receipt>
  pendingDelivery: Promise<DeliveryResult> | undefined
  endingScene: boolean
  sceneActive: boolean
  sceneRecord: SceneRecord
  sceneScripture: Map<string, ConfirmedPassage>
  bibleEdition: BibleEdition | undefined
  verses: Verse[]
  selection: { start: Verse; end: Verse } | undefined
  currentBook: string
  chapter: number
  queuedRanges: VerseRange[]
  sameScreenDraft: VerseRange[] | undefined
  monitorSettings: MonitorSettings
  preview: PreviewState
  // The workspaces, from the moment at which the start-up has created them.
  hymnWorkspace?: HymnWorkspace
  hymnLive?: HymnLiveControls
  presentation?: PresentationControls
  mediaWorkspace?: MediaWorkspace
  countdownWorkspace?: CountdownWorkspace
  countdownSound?: CountdownSound
  liveAssistant?: LiveAssistant
}

export const shell: ShellState = {
  mode: 'bible',
  live: undefined,
  desktopState: { status: 'closed', displays: [], targetIds: [], visible: [], selection: null },
  projectorReceipts: new Map(),
  pendingDelivery: undefined,
  endingScene: false,
  sceneActive: false,
  sceneRecord: { active: false, ppt: null },
  sceneScripture: new Map(),
  bibleEdition: undefined,
  verses: [],
  selection: undefined,
  currentBook: 'JOH',
  chapter: 3,
  queuedRanges: [],
  sameScreenDraft: undefined,
  monitorSettings: { collapsed: false, mode: 'comfortable', layouts: { compact: {}, comfortable: {} } },
  preview: {
    ranges: [],
    groups: [],
    queue: false,
    pattern: 'prism',
    scriptureZoom: 100,
    textZoom: 100,
    scoreWidth: 86,
    videoReady: false,
    videoProjecting: false,
    presentationReady: false,
  },
}

/** A delivery or the end of the session holds the screens; nothing else may change them. */
export const outputBusy = (): boolean => shell.pendingDelivery !== undefined || shell.endingScene

/** The output windows show something. */
export const isProjectorOpen = (): boolean => shell.desktopState.status === 'visible'

export const projectionInProgress = (): boolean =>
  shell.sceneActive && (isProjectorOpen() || shell.desktopState.status === 'minimized')
