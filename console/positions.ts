// How far a frame on the screens has come, so that it can be taken off for a while.

import type { LiveState } from '../common/frames/live-state.ts'
import { videoPosition } from '../media/clips.ts'
import { storedLive } from '../output/live-store.ts'
import { pageMediaPosition } from '../presentations/pages.ts'
import { isScrolled } from '../stage/stage.ts'
import { consoleState } from './state.ts'
import { playsAssistantVideo } from './workspaces/assistant/clips.ts'

/** What plays on a page runs by the clock from its start. */
function withMediaTime<T extends LiveState & { kind: 'presentation' }>(frame: T): T {
  if (!frame.mediaPlaying || frame.mediaStartedAt === undefined) return frame
  if (consoleState.presentation.pageHasMedia(frame) === false) return { ...frame, mediaPlaying: false }
  return { ...frame, mediaTime: pageMediaPosition(frame) }
}

/** Whoever starts music over a film knows that it has no words. */
const soundsBeside = (): boolean =>
  consoleState.mediaWorkspace.backgroundState()?.paused === false || playsAssistantVideo()

/** A copy that goes on from here when it is sent again. A countdown's clock doesn't wait. */
export function withPositions(live: LiveState): LiveState {
  const frame = structuredClone(live)
  if (frame.kind === 'video') return { ...frame, time: videoPosition(frame), isAccompanied: soundsBeside() }
  if (frame.kind === 'presentation') return withMediaTime(frame)
  if (!isScrolled(frame)) return frame
  // The output pages scroll the stored frame, not the console's copy.
  const stored = storedLive()
  return stored?.frameId === frame.frameId ? { ...frame, scroll: stored.scroll } : frame
}
