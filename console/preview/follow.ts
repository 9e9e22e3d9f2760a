// Brings the live content back into the workspace that it came from.

import type { LiveState } from '../../common/frames/live-state.ts'
import { screens } from '../../output/screens.ts'
import { modes } from '../modes/index.ts'
import { setMode } from '../modes.ts'
import { clearSearch } from '../search-box.ts'
import type { ConsoleMode } from '../shell-state.ts'

const modeOfKind: Partial<Record<NonNullable<LiveState['kind']>, ConsoleMode>> = {
  scripture: 'bible',
  hymn: 'hymns',
  presentation: 'presentation',
  video: 'media',
  countdown: 'countdown',
}

/** Answers whether the workspace shows the live content now. */
export async function showLiveSelection({ restoreQueue = false } = {}): Promise<boolean> {
  const live = screens.sent()
  const mode = live && modeOfKind[live.kind ?? 'scripture']
  if (!mode) return false
  const enter = () => {
    setMode(mode)
    if (modes[mode].search) clearSearch()
  }
  const isShown = await modes[mode].restore(live, { enter, restoreQueue })
  // The search for it may have taken its time.
  return isShown && screens.sent()?.frameId === live.frameId
}
