// Live control of a song: screens, cue labels, credits and lyric style.

import type { HymnFrame } from '../common/frames/hymn.ts'
import type { Screens } from '../common/screens.ts'

export interface HymnLiveOptions {
  screens: Screens
  getBase(): HymnFrame | undefined
  active(): boolean
  change(): void
  send(): void
  canSend(): boolean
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
