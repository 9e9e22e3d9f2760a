// Countdowns: the task library, the clock on a stage and its music.
import type { LiveState } from '../common/frames/live-state.ts'
import type { CountdownFrame, CountdownTask } from '../common/frames/media.ts'
import type { Screens } from '../common/screens.ts'
import { fillStage } from '../common/ui-actions.ts'

export interface CountdownWorkspaceOptions {
  /** Another selection, or a library that was read again. */
  change(): void
  /** Says which task's version the screens still need. */
  screens: Screens
}

export interface CountdownWorkspace {
  /** Reads the tasks once. */
  open(): Promise<void>
  select(task: CountdownTask | undefined): void
  /** Reads the tasks again after another part of the console has written them. */
  refreshLibrary(): Promise<void>
  /** The selected task, with its files. */
  current(): CountdownTask | undefined
  isEmpty(): boolean
  /** False when the task's version is gone. */
  selectLive(state: CountdownFrame): Promise<boolean>
}

export function createCountdownWorkspace(_options: CountdownWorkspaceOptions): CountdownWorkspace {
  return {
    async open() {},
    select() {},
    async refreshLibrary() {},
    current: () => undefined,
    isEmpty: () => true,
    selectLive: async () => false,
  }
}

export interface CountdownSound {
  /** The run of this frame may sound; the next `sync` starts it. */
  arm(state: CountdownFrame, task: CountdownTask): void
  sync(state: LiveState | undefined, connected: boolean, beforePlay?: () => void): void
  stop(): void
  enabled(): boolean
}

export function createCountdownSound(_report: (message: string) => void): CountdownSound {
  return { arm() {}, sync() {}, stop() {}, enabled: () => false }
}

/** Answers whether the countdown stands on the stage. Without a task the version that the frame names is read. */
export async function renderCountdown(
  stage: HTMLElement,
  _frame: CountdownFrame | undefined,
  _task?: Pick<CountdownTask, 'wallpaper'>,
  _options?: { draft?: boolean },
): Promise<boolean> {
  fillStage(stage)
  return false
}

export function releaseCountdown(_stage: HTMLElement): void {}

export function countdownIsActive(frame: CountdownFrame, now = Date.now()): boolean {
  return (frame.pausedMs ?? 0) > 0 || (frame.endAt ?? 0) > now
}

export function countdownState(
  task: CountdownTask,
  _options?: { preview?: boolean /** Milliseconds since the epoch. */; now?: number },
): CountdownFrame {
  const { updated: _updated, wallpaper, soundtrack, wallpaperName, soundtrackName, ...fields } = task
  return { kind: 'countdown', ...fields }
}

export function countdownTarget(_frame: CountdownFrame, _now = Date.now()): string {
  return ''
}

/** The version of a task that a frame shows, also after the task was saved anew or deleted. */
export async function getVersion(_frame: Pick<CountdownFrame, 'id' | 'revision'>): Promise<CountdownTask | undefined> {
  return undefined
}
