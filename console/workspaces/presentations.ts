// What the document library and the slide booth are given, and through them the slide editor.

import { sameDocument } from '../../common/deck-records.ts'
import type { LiveSlide, LiveState } from '../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { $ } from '../../common/ui-actions.ts'
import type { QuickAction, QuickFlow } from '../../editor/surroundings.ts'
import { isShownEverywhere } from '../../output/receipts.ts'
import { screens } from '../../output/screens.ts'
import { outputState } from '../../output/state.ts'
import { createPresentationControls, quickSlideSnapshot } from '../../presentations/console.ts'
import type { Slide } from '../../slides/types.ts'
import { coveredFrame } from '../blackout.ts'
import { preparedPage } from '../modes/presentation.ts'
import { project, turnPage } from '../project.ts'
import { forgetRecentDocument } from '../recent/store.ts'
import { type ConsoleState, consoleState } from '../state.ts'
import { setMonitorCollapsed, showLiveWorkbench, syncBoothLayout } from '../workbench.ts'
import { contentLibrary, findContent, searchScripture } from './slide-content.ts'

const slideOf = (frame: LiveState | undefined): LiveSlide | undefined =>
  frame?.kind === 'presentation' ? frame : undefined

/** After a reload the booth opens its document before there is a list. */
function tellList(opened?: PresentationFrame, isAutomatic?: boolean): void {
  const { liveAssistant }: Partial<ConsoleState> = consoleState
  liveAssistant?.context(opened, isAutomatic)
}

/** The selection has changed: the screens follow when asked to. */
function followSelection(state: PresentationFrame | undefined, advance: boolean): void {
  tellList()
  if (consoleState.mode !== 'presentation') return
  const isOnScreens = sameDocument(slideOf(screens.shown()), state)
  if (advance && state && isOnScreens) turnPage(state)
}

/** One page that needs no document: onto the screens now, or into the service. */
async function runQuickSlide(action: QuickAction, slide: Slide, title: string, flow?: QuickFlow): Promise<boolean> {
  const { cue, writeAssets } = quickSlideSnapshot(slide, title)
  // Without animations nobody waits for the lines to come one by one.
  const state =
    action === 'project' && !slide.animations?.length
      ? { ...cue.state, step: cue.state.revealCounts?.[0] ?? 1 }
      : cue.state
  const isApplied = await consoleState.liveAssistant.applyQuickSlide(action, { ...cue, state }, writeAssets, flow)
  if (isApplied && action !== 'project' && consoleState.monitorSettings.collapsed) setMonitorCollapsed(false)
  return isApplied
}

export function createPresentations(): void {
  consoleState.presentation = createPresentationControls({
    screens,
    change: (state, advance = false) => followSelection(state, advance),
    lastProjection: () => slideOf(screens.sent()) ?? slideOf(coveredFrame()),
    removed: forgetRecentDocument,
    onBoothVisibility(visible) {
      syncBoothLayout(visible)
      // The way back from what is shown for a moment is where the operator sits.
      $(visible ? '#booth-preview-actions' : '#preview-actions').append($('#assistant-return-quick'))
      tellList()
    },
    onOpenDocument: tellList,
    advanceDocument: (state, direction) => consoleState.liveAssistant.advanceDocument(state, direction),
    hasFlowUpdate: state => consoleState.liveAssistant.hasFlowUpdate(state),
    flowWith: async deckId => consoleState.liveAssistant.flowWith(deckId),
    sendLive: state => project(preparedPage(state)),
    outputComplete: isShownEverywhere,
    isActive: () => consoleState.mode === 'presentation',
    sessionActive: () => outputState.sceneActive,
    getScenePpt: () => outputState.sceneRecord.ppt ?? undefined,
    findContent,
    contentLibrary,
    searchScripture,
    quickActions: {
      project: (slide, title, flow) => runQuickSlide('project', slide, title, flow),
      queue: (slide, title, flow) => runQuickSlide('queue', slide, title, flow),
      selected: (slide, title, flow) => runQuickSlide('selected', slide, title, flow),
      returnToWorkbench() {
        showLiveWorkbench()
        // The editor was opened from there, or from a button that the drawer may lie over.
        if (!$('#live-assistant').contains(document.activeElement)) consoleState.liveAssistant.focusView()
      },
      chooseDisplay() {
        document.querySelector<HTMLElement>('#slide-quick-display')?.focus()
        $('#projection-settings-button').click()
      },
    },
  })
}
