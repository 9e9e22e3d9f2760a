// What the console does with one kind of content.

import type { Frame, LiveState } from '../../common/frames/live-state.ts'

export interface RestoreOptions {
  /** Changes to the mode, with an empty search. */
  enter(): void
  /** The passages that are live also become the queue. */
  restoreQueue: boolean
}

export interface Mode {
  icon: string
  /** Ids of the panes that only this mode shows. */
  panes: readonly string[]
  /** The heading of the reading column. */
  title: string
  pushLabel: string
  /** Opens the workspace. True when that has drawn the preview already. */
  open(): boolean
  /** Brings the live content back into its workspace; answers whether that shows it now. */
  restore(live: LiveState, options: RestoreOptions): boolean | Promise<boolean>
  search?(text: string, submitted: boolean): void
  /** Draws the preview and writes the lines about it. `retry` reads again what could not be shown. */
  draw(stage: HTMLElement, retry: boolean): void
  /** Another mode takes the stage. */
  release?(stage: HTMLElement): void
  /** Every second, for what moves on by itself. */
  tick?(stage: HTMLElement): void
  /** The preview shows what is live. */
  isLive(): boolean
  isReady(): boolean
  /** What a push sends. */
  frame(): Frame | undefined
  /** What has to be done before it leaves. */
  prepare?(frame: Frame): Promise<Frame>
  /** The first screen shows the frame. */
  onAir?(frame: Frame): void
  /** The delivery has ended, and at least one screen shows the frame. */
  delivered?(frame: Frame): void
}
