// The chosen page of the chosen document: the console previews and pushes it, the library marks its card, the
// booth its page. Nothing else changes it.

import { samePage, sameRevision } from '../../common/deck-records.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { followed } from '../../common/signals.ts'
import { nextPresentationStep, presentationStep } from '../../slides/sermon-outline.ts'

interface SelectionChange {
  state: PresentationFrame | undefined
  previous: PresentationFrame | undefined
  /** Another document, or another revision of it. */
  isOtherDocument: boolean
}

export interface Selection {
  current(): PresentationFrame | undefined
  /** Of a frame only its place is taken. With `advance` the screens follow, if they show the document. */
  select(state?: PresentationFrame, advance?: boolean): void
  /** To the first step of another page. */
  move(page: number, advance?: boolean): void
  step(direction: 1 | -1): void
  /** Followers hear of every selection, in the order in which they came, and all before the console. */
  follow(follower: (change: SelectionChange) => void): void
}

export const samePlace = (one: PresentationFrame | undefined, other: PresentationFrame | undefined): boolean =>
  samePage(one, other) && (one?.step ?? 1) === (other?.step ?? 1)

/** A frame's place in its document. What plays on a page has a clock of its own, which must not go on on another. */
function placeOf(frame: PresentationFrame & Partial<LiveState>): PresentationFrame {
  const { frameId, mediaIndex, mediaTriggered, mediaPlaying, mediaTime, mediaStartedAt, ...place } = frame
  return place
}

export function createSelection(change: (state?: PresentationFrame, advance?: boolean) => void): Selection {
  const followers: ((change: SelectionChange) => void)[] = []
  const chosen = followed<{ state?: PresentationFrame }>({ state: undefined })

  function select(given?: PresentationFrame, advance = false): void {
    const place = given && placeOf(given)
    const state = place?.revealCounts ? { ...place, step: presentationStep(place).step } : place
    const previous = chosen.state
    chosen.state = state
    const isOtherDocument = !sameRevision(previous, state)
    for (const follow of followers) follow({ state, previous, isOtherDocument })
    if (state) change(state, advance)
    else change()
  }

  return {
    current: () => chosen.state,
    select,
    move(page, advance = true) {
      const selected = chosen.state
      if (!selected || !Number.isInteger(page) || page < 1 || page > selected.pages) return
      const { activeAnimationTriggers, showPosition: _position, ...kept } = selected
      const isSame = page === selected.page && (selected.step ?? 1) === 1 && !activeAnimationTriggers?.length
      if (!isSame) select({ ...kept, page, step: 1 }, advance)
    },
    step(direction) {
      const next = nextPresentationStep(chosen.state, direction)
      if (next) select(next, true)
    },
    follow: follower => void followers.push(follower),
  }
}
