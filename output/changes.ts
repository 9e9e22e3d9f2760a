// Tells the console what has changed on the output, so that it redraws what depends on it.

import type { LiveState } from '../common/frames/live-state.ts'

export interface OutputFollower {
  /** Another live frame, or a changed one; `replaced` is the one before, where its screens have left it. */
  frameChanged(replaced?: LiveState): void
  /** Another status record of the host, or another answer to who shows the live frame. */
  statusChanged(): void
  /** A delivery, or the end of the session, has taken or released the screens. */
  lockChanged(): void
  sessionChanged(change: 'opened' | 'recovered' | 'closed'): void
  /** The host has ended PowerPoint's own show, if there was one: it can't share the screens. */
  nativeShowEnded(): void
}

const followers: Partial<OutputFollower>[] = []

export function followOutput(follower: Partial<OutputFollower>): void {
  followers.push(follower)
}

/** Runs what other parts of the console do at this moment. A fault of theirs must not turn a delivery into a failed one. */
export function aside(work: () => void): void {
  try {
    work()
  } catch (error) {
    console.error(error)
  }
}

function tell(change: (follower: Partial<OutputFollower>) => void): void {
  for (const follower of followers) aside(() => change(follower))
}

export const changes: OutputFollower = {
  frameChanged: replaced => tell(follower => follower.frameChanged?.(replaced)),
  statusChanged: () => tell(follower => follower.statusChanged?.()),
  lockChanged: () => tell(follower => follower.lockChanged?.()),
  sessionChanged: change => tell(follower => follower.sessionChanged?.(change)),
  nativeShowEnded: () => tell(follower => follower.nativeShowEnded?.()),
}
