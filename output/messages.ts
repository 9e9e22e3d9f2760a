// What console and output pages say to each other, without the host.
import type { DisplayRole } from '../common/projection-status.ts'

export const outputChannelName = 'hanxing-projection-v1'

export type ConsoleMessage =
  /** The stored frame may have changed, or an answer is missing. */
  | { type: 'sync' }
  /** Every page that lives answers `hello`, also while it still draws. */
  | { type: 'ping' }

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
      /** Content height over viewport height. */
      textHeight: number
    }
  | { type: 'slide-step'; windowId: string; frameId: string; direction: 1 | -1 }
  | { type: 'slide-link'; windowId: string; frameId: string; target: string }
  | { type: 'slide-trigger'; windowId: string; frameId: string; id: string }
  | { type: 'slide-media-play'; windowId: string; frameId: string }

export type OutputRole = DisplayRole
