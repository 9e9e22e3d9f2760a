// Brings the live content back into the workspace that it came from.

import type { LiveState } from '../../common/frames/live-state.ts'
import { screens } from '../../output/screens.ts'
import { setMode } from '../mode-switch.ts'
import { modes } from '../modes/index.ts'
import { clearSearch } from '../search-box.ts'
import type { ConsoleMode } from '../state.ts'

const modeOfKind: Readonly<Record<LiveState['kind'], ConsoleMode | undefined>> = {
  scripture: 'bible',
  hymn: 'hymns',
  presentation: 'presentation',
  video: 'media',
  countdown: 'countdown',
  // Written for the moment, or nothing at all.
  'quick-page': undefined,
  black: undefined,
}

/** Answers whether the workspace shows the live content now. */
export async function showLiveSelection({ restoreQueue = false } = {}): Promise<boolean> {
  const live = screens.sent()
  const mode = live && modeOfKind[live.kind]
  if (!mode) return false
  const show = await modes[mode].find(live, restoreQueue)
  // The search for it may have taken its time.
  const isLive = () => screens.sent()?.frameId === live.frameId
  if (!show || !isLive()) return false
  setMode(mode)
  if (modes[mode].search) clearSearch()
  return (await show()) && isLive()
}
