// What the playback assistant is given.

import { setupLiveAssistant } from '../../assistant/live-assistant.ts'
import { $ } from '../../common/ui-actions.ts'
import { frameOnAir, isFullyConfirmed, showsContent } from '../../output/delivery.ts'
import { inspectOutputReadiness, runOutputCheck, stopOutputTest } from '../../output/output-check.ts'
import { openProjectionSettings } from '../../output/projection-settings.ts'
import { screens } from '../../output/screens.ts'
import { outputState } from '../../output/state.ts'
import { setMode } from '../modes.ts'
import { push } from '../push.ts'
import { checkReadinessItem, checkScorePages } from '../readiness.ts'
import { shell } from '../shell-state.ts'
import { setMonitorCollapsed } from '../workbench.ts'

export function createAssistant(): void {
  shell.liveAssistant = setupLiveAssistant({
    screens,
    onAir: frameOnAir,
    showsContent,
    isFullyConfirmed,
    inspect: inspectOutputReadiness,
    test: runOutputCheck,
    stopTest: stopOutputTest,
    chooseDisplay: openProjectionSettings,
    revision() {
      const { selection, targetIds, roles } = outputState.desktopState
      return JSON.stringify([selection, targetIds, roles])
    },
    container: $('#workbench-panels'),
    checkItem: checkReadinessItem,
    checkScorePages,
    pushPreview: () => void push(),
    searchPassages() {
      setMode('bible')
      if ($('#console-content').inert) setMonitorCollapsed(true)
      const search = $<HTMLInputElement>('#search')
      search.focus()
      search.select()
    },
  })
}
