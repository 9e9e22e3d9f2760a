// The stored form of a frame. Scripture has no kind there and is known by its passages; once read, every frame has one.

import type { LiveState } from './live-state.ts'
import type { Verse } from './scripture.ts'

type Stored = Omit<LiveState, 'kind'> & {
  kind?: LiveState['kind']
  /** Older form of a single passage. */
  verses?: Verse[]
  /** What lies under a black frame. */
  covered?: Stored
}

export function readFrame({ verses, covered, ...frame }: Stored): LiveState {
  return {
    kind: 'scripture',
    ...(verses && { groups: [verses] }),
    ...frame,
    ...(covered && { covered: readFrame(covered) }),
  } as LiveState
}

export function writtenFrame({ kind, ...frame }: LiveState): Stored {
  if (kind === 'scripture') return frame
  const { covered } = frame as { covered?: LiveState }
  return { kind, ...frame, ...(covered && { covered: writtenFrame(covered) }) }
}
