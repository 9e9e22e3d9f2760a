// The stored form of a frame. Scripture has no kind there and is known by its passages; once read, every frame has one.

import type { LiveState } from './live-state.ts'
import type { Verse } from './scripture.ts'

/** Older form of a single passage. */
interface OlderPassage {
  verses?: Verse[]
}

type Stored = Omit<LiveState, 'kind'> &
  OlderPassage & {
    kind?: LiveState['kind']
    /** What lies under a black frame. */
    covered?: Stored
  }

export const readPassage = <Passage extends object>({ verses, ...passage }: Passage & OlderPassage) => ({
  ...(verses && { groups: [verses] }),
  ...passage,
})

export function readFrame({ covered, ...frame }: Stored): LiveState {
  return {
    kind: 'scripture',
    ...readPassage(frame),
    ...(covered && { covered: readFrame(covered) }),
  } as LiveState
}

export function writtenFrame({ kind, ...frame }: LiveState): Stored {
  if (kind === 'scripture') return frame
  const { covered } = frame as { covered?: LiveState }
  return { kind, ...frame, ...(covered && { covered: writtenFrame(covered) }) }
}
