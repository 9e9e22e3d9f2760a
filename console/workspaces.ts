// Creates the areas of content in their order and ties them to the output. What each is given stands in its
// file in `workspaces/`.

import { postponeSaves } from '../common/storage.ts'
import { afterAnswers } from '../output/answers.ts'
import { followOutput, type OutputFollower } from '../output/changes.ts'
import { outputState } from '../output/state.ts'
import { keepSermonScroll } from '../scripture/console.ts'
import { renderConnection, renderLiveStatus } from './live-status.ts'
import { syncVideoPreview } from './modes/media.ts'
import { updatePushAvailability } from './preview/status.ts'
import { renderPreview } from './preview.ts'
import { tieRedraws } from './redraw.ts'
import { shell } from './shell-state.ts'
import { createAssistant } from './workspaces/assistant.ts'
import { createCountdowns } from './workspaces/countdowns.ts'
import { createHymns } from './workspaces/hymns.ts'
import { createMedia } from './workspaces/media.ts'
import { createPresentations } from './workspaces/presentations.ts'

function syncSongControls(): void {
  shell.hymnLive?.sync()
  shell.hymnLive?.syncProjection()
}

/** What the console redraws when something has changed on the output. */
const outputFollower: OutputFollower = {
  frameChanged(replaced) {
    if (replaced && outputState.live) keepSermonScroll(replaced, outputState.live)
    if (outputState.pendingDelivery) afterAnswers(renderPreview)
    else renderPreview()
  },
  statusChanged() {
    updatePushAvailability()
    renderConnection()
    syncVideoPreview()
  },
  lockChanged() {
    if (outputState.pendingDelivery) {
      postponeSaves()
      // They refuse a press by themselves. Most deliveries are over before that would have to be seen.
      afterAnswers(syncSongControls)
    } else syncSongControls()
    updatePushAvailability()
    shell.liveAssistant?.sync()
    renderLiveStatus()
  },
  sessionChanged(change) {
    const { presentation } = shell
    updatePushAvailability()
    if (change === 'recovered') {
      if (shell.mode === 'presentation') presentation?.enter()
      return
    }
    presentation?.resetScene()
    if (change === 'closed') presentation?.leave()
  },
  nativeShowEnded: () => shell.presentation?.nativeStopped(),
}

/** Ties the preview to the modes that it is built from, and to the output. */
export function connectOutput(): void {
  tieRedraws({
    preview: renderPreview,
    status() {
      updatePushAvailability()
      renderLiveStatus()
    },
  })
  followOutput(outputFollower)
}

/** The scripture panel and the state of the output come first: the others ask for both. */
export function createWorkspaces(): void {
  createHymns()
  createPresentations()
  createMedia()
  createCountdowns()
  createAssistant()
}
