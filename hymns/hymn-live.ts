// Live control of a song: screens, cue labels, credits and lyric style.

import type { HymnFrame } from '../common/frames/hymn.ts'
import type { LiveState } from '../common/frames/live-state.ts'

export interface HymnLiveOptions {
  getBase(): HymnFrame | undefined
  getLive(): LiveState | undefined
  active(): boolean
  change(): void
  send(): void
  canSend(): boolean
  busy(): boolean
}

export interface HymnLiveControls {
  /** The frame that the live controls would send; anything but a lyric song passes unchanged. */
  decorate<T extends HymnFrame | undefined>(song: T): T
  sync(): void
  syncProjection(state?: { rendered: boolean; onAir: boolean }): void
  reset(): void
  /** The dialog of the song's lyric style; nothing without a song. */
  openAppearance(): void
}

export function createHymnLiveControls(_options: HymnLiveOptions): HymnLiveControls {
  return { decorate: song => song, sync() {}, syncProjection() {}, reset() {}, openAppearance() {} }
}
