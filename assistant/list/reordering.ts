// Moves a row of the list to another place: a cue, or a whole section.

import { moveCue } from './cues.ts'
import { overlaps, type Span } from './play-order.ts'
import { mutate } from './store.ts'

/** `from` and `target` are positions in the list: a section, or one cue. */
export async function reorderFlowSection(from: Span, target: Span | undefined, after: boolean): Promise<void> {
  if (!target || overlaps(from, target)) return
  await mutate(list => {
    const moved = list.slice(from.start, from.end + 1)
    const place = after ? target.end + 1 : target.start
    const index = place > from.start ? place - moved.length : place
    if (moved.length === 1) return moveCue(list, from.start, index)
    return list.toSpliced(from.start, moved.length).toSpliced(index, 0, ...moved)
  })
}
