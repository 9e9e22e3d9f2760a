// Countdowns: the task library, the clock on a stage and its music.
import type { LiveState } from '../common/frames/live-state.ts'
import type { CountdownFrame, CountdownTask } from '../common/frames/media.ts'
import type { Screens } from '../common/screens.ts'

export interface CountdownWorkspace {
  open(): void
  current(): CountdownTask | undefined
  isEmpty(): boolean
  /** False when the task's version is gone. */
  selectLive(state: CountdownFrame): Promise<boolean>
}

export function createCountdownWorkspace(_options: { change(): void; screens: Screens }): CountdownWorkspace {
  return { open() {}, current: () => undefined, isEmpty: () => true, selectLive: async () => false }
}

export interface CountdownSound {
  arm(state: CountdownFrame, task: CountdownTask): void
  sync(state: LiveState | undefined, connected: boolean, beforePlay?: () => void): void
  stop(): void
  enabled(): boolean
}

export function createCountdownSound(_report: (message: string) => void): CountdownSound {
  return { arm() {}, sync() {}, stop() {}, enabled: () => false }
}

/** Answers whether the countdown stands on the stage. */
export async function renderCountdown(
  _stage: HTMLElement,
  _frame: CountdownFrame | undefined,
  _task?: CountdownTask,
): Promise<boolean> {
  return false
}

export function releaseCountdown(_stage: HTMLElement): void {}

export function countdownIsActive(frame: CountdownFrame, now = Date.now()): boolean {
  return (frame.pausedMs ?? 0) > 0 || (frame.endAt ?? 0) > now
}

export function countdownState(task: CountdownTask, _options?: { preview?: boolean }): CountdownFrame {
  return { kind: 'countdown', id: task.id, revision: task.revision, title: task.title, timing: task.timing }
}

export function countdownTarget(_frame: CountdownFrame): string {
  return ''
}
