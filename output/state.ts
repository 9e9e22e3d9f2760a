// The state of the output: the live frame, the host's status record, what the output windows have answered,
// the delivery that holds the screens, and the session.

import type { LiveSlide, LiveState } from '../common/frames/live-state.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type { ScripturePassage } from '../common/frames/scripture.ts'
import type { ProjectionStatus } from '../common/projection-status.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { followed } from '../common/signals.ts'

/** What the console knows of one output window from its latest answer. */
export interface Receipt {
  readonly frameId: string | null
  readonly fullscreen: boolean
  readonly width: number
  readonly height: number
  /** Content height over viewport height. */
  readonly textHeight: number
  /** Milliseconds since the epoch. No drawing depends on it: a window that says the same again tells nobody. */
  seen: number
}

/** What somebody does on a slide of an output window. */
export type SlideRequest =
  | { type: 'slide-step'; direction: 1 | -1 }
  | { type: 'slide-link'; target: string }
  | { type: 'slide-trigger'; id: string }
  | { type: 'slide-media-play' }

export interface SceneRecord {
  active: boolean
  ppt: PresentationFrame | null
  /** On which the screens were used last. */
  day?: string
  ended?: boolean
  /** On which people were shown a picture last. */
  pictureDay?: string
  /**
   * The notice and the message to the speaker that people have read, and the day on which they first did. `lookedAt`: only
   * on the operator's own display.
   */
  left?: { day: number; words: readonly (string | null)[]; lookedAt?: boolean }
}

export interface ConfirmedPassage {
  kind: 'scripture'
  title: string
  state: ScripturePassage
}

export interface OutputState {
  /** The frame that was sent last. */
  sent: LiveState | undefined
  /** What the screens show. */
  shown: LiveState | undefined
  desktopState: ProjectionStatus
  /** By the output window's id. */
  projectorReceipts: ReadonlyMap<string, Receipt>
  /** The last one, about the slide that was live then. */
  slideRequest: { live: LiveSlide; request: SlideRequest } | undefined
  pendingDelivery: Promise<DeliveryResult> | undefined
  endingScene: boolean
  sceneActive: boolean
  /** The session was found again after a reload of the console. */
  sceneRecovered: boolean
  sceneRecord: SceneRecord
  sceneScripture: ReadonlyMap<string, ConfirmedPassage>
}

export const outputState = followed<OutputState>({
  sent: undefined,
  shown: undefined,
  desktopState: { status: 'closed', displays: [], targetIds: [], visible: [], selection: null },
  projectorReceipts: new Map(),
  slideRequest: undefined,
  pendingDelivery: undefined,
  endingScene: false,
  sceneActive: false,
  sceneRecovered: false,
  sceneRecord: { active: false, ppt: null },
  sceneScripture: new Map(),
})

/** A delivery or the end of the session holds the screens; nothing else may change them. */
export const outputBusy = (): boolean => outputState.pendingDelivery !== undefined || outputState.endingScene

/** The output windows show something. */
export const isProjectorOpen = (): boolean => outputState.desktopState.status === 'visible'

export const projectionInProgress = (): boolean =>
  outputState.sceneActive && (isProjectorOpen() || outputState.desktopState.status === 'minimized')
