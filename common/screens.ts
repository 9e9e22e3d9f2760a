// What every area may ask of the screens. The output answers it once; an area gets it when it is created.

import type { Frame, LiveState } from './frames/live-state.ts'

/** What a confirmed delivery and a recovery of screens answer. */
export interface DeliveryResult {
  confirmed: number
  expected: number
  message: string
  missing: string[]
  frameId: string
  retry?: () => Promise<DeliveryResult>
}

export interface Screens {
  /**
   * What people see: the frame that a screen has confirmed, until one confirms another or the windows are gone. During
   * a push it is still the one before; an edit in place counts at once.
   */
  shown(): LiveState | undefined
  /**
   * What the service is at, and what a press goes on from: it stays while the windows are closed, minimised or unplugged,
   * until the session is ended.
   */
  live(): LiveState | undefined
  /** The frame that was sent last, to be compared after a wait. It stays after the end of a session. */
  sent(): LiveState | undefined
  /** A delivery or the end of the session holds the screens; nothing else may change them. */
  isBusy(): boolean
  /** Changes the live frame in place. False when it was refused. */
  publish(frame: Frame): boolean
  /** Delivers a frame and waits for the screens. `onPublished` runs once, when the first one shows it. */
  send(frame: Frame, onPublished?: () => void): Promise<DeliveryResult>
  /** Brings the output windows to the front; a failure is shown under the push button. */
  show(): Promise<void>
}
