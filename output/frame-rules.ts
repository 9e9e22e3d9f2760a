// What a frame takes over from the frame before it, and when it starts: slide media, videos and countdowns.

import { samePage } from '../common/deck-records.ts'
import type { Frame, LiveSlide, LiveState } from '../common/frames/live-state.ts'
import type { PresentationState, SlideMediaState } from '../common/frames/presentation.ts'

/** The live frame, when the state only moves to another step of its page. */
function liveOfSamePage(state: PresentationState, live: LiveState | undefined): LiveSlide | undefined {
  if (live?.kind !== 'presentation') return undefined
  return samePage(live, state) && (live.step ?? 1) !== (state.step ?? 1) ? live : undefined
}

const playsSameMedium = (state: SlideMediaState, live: SlideMediaState): boolean =>
  (state.mediaIndex ?? 0) === (live.mediaIndex ?? 0)

/** Media plays on across the steps of a page and starts anew on another page. */
export function withSlideMedia(state: Frame, live: LiveState | undefined, now: number): Frame {
  if (state.kind !== 'presentation' || state.mediaStartedAt !== undefined) return state
  const before = liveOfSamePage(state, live)
  if (before && (state.mediaIndex === undefined || playsSameMedium(state, before))) {
    const { mediaIndex, mediaTriggered, mediaPlaying, mediaTime, mediaStartedAt } = before
    return { ...state, mediaIndex, mediaTriggered, mediaPlaying, mediaTime, mediaStartedAt }
  }
  return { ...state, mediaPlaying: true, mediaTime: 0, mediaStartedAt: now }
}

/**
 * What plays starts at the moment of its delivery, not when the operator prepared it. A film waits at its place until
 * a screen is ready for it.
 */
export function startingNow(state: Frame, live: LiveState | undefined, now: number): Frame {
  if (state.kind === 'video') return state.playing ? { ...state, startedAt: undefined } : state
  if (state.kind === 'countdown') return { ...state, endAt: state.endAt ?? now + state.seconds * 1000 }
  if (state.kind !== 'presentation' || !state.mediaPlaying || state.mediaStartedAt === undefined) return state
  const before = liveOfSamePage(state, live)
  return before && playsSameMedium(state, before) ? state : { ...state, mediaStartedAt: now }
}
