// What the console does with one kind of content.

import type { Frame, LiveState } from '../../common/frames/live-state.ts'

/** Shows what was found in the workspace of its mode, once that is open; answers whether it stands there now. */
export type WayBack = () => boolean | Promise<boolean>

/** What a push sends, and what goes with it. */
export interface Push {
  frame: Frame
  /** What has to be done before it leaves. */
  prepare?(): Promise<Frame> | undefined
  /** The first screen shows the frame. */
  onAir?(): void
  /** The delivery has ended, and at least one screen shows the frame. */
  delivered?(): void
}

export interface Mode {
  icon: string
  /** Ids of the panes that only this mode shows. */
  panes: readonly string[]
  /** The heading of the reading column. */
  title: string
  pushLabel: string
  open(): void
  /** How the live content comes back into its workspace; with `restoreQueue` its passages also become the queue. */
  find(live: LiveState, restoreQueue: boolean): WayBack | undefined | Promise<WayBack | undefined>
  search?(text: string, submitted: boolean): void
  /** What stands under the preview. */
  caption(): string
  /** Draws the preview. */
  draw(stage: HTMLElement): void
  /** Writes the lines about it that no other part of the preview writes. */
  writeLines?(): void
  /** Another mode takes the stage. */
  release?(stage: HTMLElement): void
  /** Every second, for what moves on by itself. */
  tick?(stage: HTMLElement): void
  /** The preview shows what the service is at, whether people see it or not. */
  isLive(): boolean
  isReady(): boolean
  /** What the push button sends now. */
  push(): Push | undefined
}
