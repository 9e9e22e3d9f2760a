// What console and output pages say to each other, without the host.
import type { DisplayRole } from '../common/projection-status.ts'
import type { HeldPlace } from '../stage/stage.ts'

export const outputChannelName = 'hanxing-projection-v1'

/** Of the screens that the congregation reads; the others follow their scrolling. */
export interface PictureSize {
  width: number
  height: number
}

export type ConsoleMessage =
  /** The stored frame may have changed, or an answer is missing. */
  | { type: 'sync'; picture?: PictureSize }
  /** Every page that lives answers `hello`, also while it still draws. */
  | { type: 'ping' }
  /** This window scrolls its text on, or back. */
  | { type: 'turn'; windowId: string; direction: 1 | -1 }

export type OutputMessage =
  | { type: 'hello'; windowId: string }
  | { type: 'bye'; windowId: string }
  | {
      type: 'applied'
      windowId: string
      frameId: string | null
      fullscreen: boolean
      width: number
      height: number
      /** How far its text goes on above its upper edge, in heights of this screen. */
      screensAbove: number
      /** And below the lower one, in turns. */
      screensBelow: number
    }
  /** A notice has come or gone: where this window's text must stand to keep its verse. */
  | ({ type: 'held'; windowId: string; frameId: string; hasNotice: boolean } & HeldPlace)
  | { type: 'slide-step'; windowId: string; frameId: string; direction: 1 | -1 }
  | { type: 'slide-link'; windowId: string; frameId: string; target: string }
  | { type: 'slide-trigger'; windowId: string; frameId: string; id: string }
  | { type: 'slide-media-play'; windowId: string; frameId: string }

export type OutputRole = DisplayRole
