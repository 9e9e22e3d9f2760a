// Brings the section in line with the state.

import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { createBoothButtons } from './booth.ts'
import { createKeptFocus } from './kept-focus.ts'
import { createListView } from './list-view.ts'
import { createLiveStrip } from './live-strip.ts'
import type { RefreshOperations } from './operations.ts'
import { createPinnedBar } from './pinned-bar.ts'
import { createSourceMenu } from './source-menu.ts'

/**
 * Draws the whole section from the state in one pass. The drawing functions are created once, and
 * `draw` then calls them in a fixed order with the same `isBusy` and next cue, so that the parts
 * agree with each other. `render` only asks for a pass in a later task and merges requests, while
 * `renderNow` draws at once and settles a request that is still waiting. Both go through
 * `keepFocus`, which wraps the pass.
 */
export function createRefresh(assistant: Assistant): RefreshOperations {
  const { options, state, operations } = assistant
  const updateBoothFlowButton = createBoothButtons(assistant)
  const drawStrip = createLiveStrip(assistant)
  const drawSource = createSourceMenu(assistant)
  const drawPinnedBar = createPinnedBar(assistant)
  const drawList = createListView(assistant)
  const keepFocus = createKeptFocus({
    regions: ['#live-assistant', '#assistant-return-panel', '#assistant-return-quick', '#booth-play-next'].map(part =>
      $(part),
    ),
    list: $('#assistant-list'),
    isBusy: () => operations.controlsBusy(),
  })
  const lookupView = $<HTMLButtonElement>('#assistant-find-scripture')
  const add = $<HTMLButtonElement>('#assistant-add')
  const count = $('#assistant-queue-count')
  const undoRemove = $('#assistant-undo-remove')
  const undoInsert = $<HTMLButtonElement>('#assistant-undo-insert')
  const returnPanel = $('#assistant-return-panel')
  const returnButton = $<HTMLButtonElement>('#assistant-return')
  const quickReturn = $<HTMLButtonElement>('#assistant-return-quick')
  const resumeField = $('#assistant-resume-field')
  const resume = $<HTMLInputElement>('#assistant-resume-media')
  let isAsked = false

  /** What stands on something that has left the list goes with it. */
  function dropLost(): void {
    const { retryOutput, selected, tab, items, shortcuts } = state
    if (!shortcuts.length) state.managingShortcuts = false
    // Only a queued retry depends on the list; that of an interruption stays, though its cue was
    // never in there.
    if (retryOutput?.queued && !items.some(({ id }) => id === retryOutput.item.id)) state.retryOutput = undefined
    // In the scripture tab the selection is left alone, even if no cue is found for it.
    if (selected === undefined || tab === 'scripture' || operations.selectedCue()) return
    state.selected = undefined
    operations.closeCuePreview()
  }

  function drawUndo(isBusy: boolean): void {
    const { insertion, removal } = operations.undoState(isBusy)
    writeHidden(undoRemove, !removal)
    writeHidden(undoInsert, insertion === 'hidden')
    undoInsert.disabled = insertion === 'disabled'
  }

  function drawReturn(isBusy: boolean): void {
    const { returnState } = state
    writeHidden(returnPanel, !returnState)
    writeHidden(quickReturn, !returnState)
    // The labels below need the frame to return to, so without one hiding both controls is all
    // there is to do.
    if (!returnState) return
    const label = operations.returnLabel()
    returnButton.disabled = quickReturn.disabled = resume.disabled = isBusy
    writeTitle(returnButton, label)
    writeText(quickReturn, label)
    quickReturn.ariaLabel = label
    writeTitle(quickReturn, options.describe(returnState.original))
    writeHidden(resumeField, !operations.returnsToMedia())
  }

  function draw(): void {
    const isBusy = operations.controlsBusy()
    const now = { isBusy, next: operations.flowTarget(1) }
    operations.scheduleReadiness()
    // Comes before the parts are drawn, so that they don't show a retry or a selection whose cue
    // has gone.
    dropLost()
    operations.renderPreview(isBusy)
    updateBoothFlowButton(now)
    // Set ahead of the strip and the list, so that what reads it later in this pass gets the
    // current cues.
    state.activeCueIds = operations.cuesOnAir()
    drawStrip(now)
    lookupView.disabled = isBusy
    drawSource(now)
    drawPinnedBar(now)
    operations.renderLibrary()
    add.disabled = isBusy
    writeText(count, t('{0} 项', [state.items.length]))
    drawUndo(isBusy)
    drawReturn(isBusy)
    drawList(now)
    operations.renderAudio()
  }

  function renderNow(): void {
    // Reset before drawing: a `render` called during the pass then asks for another one instead of
    // being swallowed.
    isAsked = false
    keepFocus(draw)
  }

  return {
    render() {
      // Three calls in one turn lead to one drawing.
      if (isAsked) return
      isAsked = true
      // Not before a frame that is on its way has gone out.
      setTimeout(() => {
        // A `renderNow` in the meantime has done the work already, and the timer then finds
        // nothing to do.
        if (isAsked) renderNow()
      })
    },
    renderNow,
  }
}
