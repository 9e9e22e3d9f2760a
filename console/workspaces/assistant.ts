// What the playback assistant is given.

import { setupLiveAssistant } from '../../assistant/live-assistant.ts'
import { goesOnBelow, isTextLong, showTextBelow } from '../../output/long-text.ts'
import { lostScreens } from '../../output/lost-screens.ts'
import { inspectOutputReadiness, runOutputCheck, stopOutputTest } from '../../output/output-check.ts'
import { openProjectionSettings } from '../../output/projection-settings.ts'
import { intendedTargets, screenHasFrame } from '../../output/receipts.ts'
import { screens } from '../../output/screens.ts'
import { outputState } from '../../output/state.ts'
import { checkReadinessItem, frameLabel, releaseStage } from '../../stage/stage.ts'
import { forScreens } from '../project.ts'
import { recentEntries } from '../recent/store.ts'
import { consoleState } from '../state.ts'
import { showLiveWorkbench } from '../workbench.ts'
import { followEdits, previewCue } from './assistant/cue-preview.ts'
import { currentCue } from './assistant/current-cue.ts'
import { provePagesAhead } from './assistant/page-proofs.ts'
import { passages } from './assistant/passages.ts'
import { playCue } from './assistant/play.ts'
import { captureLive, restoreFrame } from './assistant/return-frame.ts'

/**
 * Reads the workspaces from consoleState and picks methods off them at once, so hymnWorkspace,
 * presentation, mediaWorkspace and countdownWorkspace must be in place before this runs. Output
 * state is read inside closures instead, so each call sees the values of that moment.
 */
export function createAssistant(): void {
  const { hymnWorkspace, presentation, mediaWorkspace, countdownWorkspace } = consoleState
  consoleState.liveAssistant = setupLiveAssistant({
    screens,
    outputChecks: {
      inspect: inspectOutputReadiness,
      // Text compares by value: a new desktopState with the same contents in the same order gives
      // the same revision, where comparing the objects would report a change.
      revision() {
        const { selection, targetIds, roles } = outputState.desktopState
        return JSON.stringify([selection, targetIds, roles])
      },
      // Returns no result, so a failed check reaches the caller only as a rejection, which may
      // also come from currentCue.
      async checkItem(cue, ...how) {
        // A page that was corrected plays all the same, but a service that still lists the old one can't be exported.
        await checkReadinessItem(cue.kind === 'presentation' ? cue : await currentCue(cue), ...how)
      },
      test: runOutputCheck,
      stopTest: stopOutputTest,
      chooseDisplay: openProjectionSettings,
    },
    // With targets a, b and c and the frame only on b, this gives a and c. No intended targets
    // gives an empty list, the same as when none is missing.
    missingScreens: ({ frameId }) => intendedTargets().filter(id => !screenHasFrame(id, frameId)),
    isTextLong,
    goesOnBelow,
    showTextBelow,
    lostScreens,
    lastPage: () => outputState.sceneRecord.ppt ?? undefined,
    sessionActive: () => outputState.sceneActive,
    // The strict comparison makes an unset flag count as not ended.
    hasEnded: () => outputState.sceneRecord.ended === true,
    describe: frameLabel,
    ...passages,
    searchHymns: hymnWorkspace.assistantSearch,
    play: playCue,
    restore: restoreFrame,
    captureLive: () => forScreens(captureLive()),
    preview: previewCue,
    releasePreview: releaseStage,
    getPresentation: presentation.current,
    // The page is selected before the booth opens. A hidden booth stays closed, and a missing one
    // gives undefined rather than false, so it is skipped too.
    async selectPresentation(page) {
      presentation.select(page)
      const booth = document.querySelector<HTMLElement>('#presentation-booth')
      if (booth?.hidden === false) await presentation.openBooth({ requireActive: true })
    },
    importPresentation: presentation.importForFlow,
    openQuickPage: (opener, flow) => presentation.openQuick(opener, { flow }),
    projectedDocuments: () => recentEntries().flatMap(entry => (entry.kind === 'presentation' ? entry.deckId : [])),
    audio: {
      state: mediaWorkspace.backgroundState,
      toggle: mediaWorkspace.toggleBackground,
      stop: mediaWorkspace.stopBackground,
      mute: mediaWorkspace.muteBackground,
      volume: mediaWorkspace.backgroundVolume,
    },
    openWorkbench: showLiveWorkbench,
    refreshMediaLibrary: mediaWorkspace.refreshLibrary,
    // The three refreshes run side by side. The first failure rejects the whole call, but the
    // others still run on.
    async refreshLibraries() {
      await Promise.all([
        presentation.refreshLibrary(),
        mediaWorkspace.refreshLibrary(),
        countdownWorkspace.refreshLibrary(),
      ])
    },
  })
  // Both calls come after the assignment above, so consoleState.liveAssistant is already set when
  // they start.
  provePagesAhead()
  followEdits()
}
