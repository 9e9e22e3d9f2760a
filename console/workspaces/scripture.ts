// What the scripture panel is given.

import { drawn } from '../../common/signals.ts'
import { enhanceTextColor } from '../../common/widgets/index.ts'
import { screens } from '../../output/screens.ts'
import { setupScripture } from '../../scripture/console.ts'
import { showLiveSelection } from '../preview/follow.ts'
import { project } from '../project.ts'
import { recentEntries, rememberQueue, rememberRecent } from '../recent/store.ts'
import { renderRecent } from '../recent.ts'
import { allowSearch, clearSearch } from '../search-box.ts'
import { consoleState } from '../state.ts'

/**
 * The callbacks read `consoleState` when they are called, not at setup, so they follow later
 * changes of mode and of the media workspace.
 */
export function createScripture(): void {
  setupScripture({
    screens,
    isShown: () => consoleState.mode === 'bible',
    showLive: showLiveSelection,
    clearSearch,
    enhanceTextColor,
    editionLoaded() {
      allowSearch()
      const sent = screens.sent()
      // Only an empty list is seeded with what was last sent. A list that has entries keeps them
      // and their order.
      if (sent && !recentEntries().length) rememberRecent(sent)
    },
    rememberQueue,
    // Handed over as a callback, so `project` decides when the audio pauses.
    project: frame => project(frame, { onAir: () => consoleState.mediaWorkspace.pauseAudio() }),
  })
  drawn(renderRecent)
}
