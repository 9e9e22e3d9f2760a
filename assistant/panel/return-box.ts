// The way back from what was shown for a moment, beside the preview and in the panel.

import { drawNow } from '../../common/signals.ts'
import { $, isFocusLost, rescueFocus, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { goBack, returnLabel, returnsToMedia } from '../play/return.ts'
import { focusView } from '../row-focus.ts'
import { state } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'
import { revealPlace } from './panel.ts'

/**
 * Offers the way back while state.returnState is set, with one button in the panel and a quick one
 * elsewhere. Both lead through leadBack, which awaits goBack, then redraws, scrolls to the place
 * in the list and looks after the focus. drawReturn shows, labels and disables the controls from
 * the state.
 */
const panel = $('#assistant-return-panel')
const button = $<HTMLButtonElement>('#assistant-return')
const quickButton = $<HTMLButtonElement>('#assistant-return-quick')
const resumeField = $('#assistant-resume-field')
const resume = $<HTMLInputElement>('#assistant-resume-media')

async function leadBack(): Promise<void> {
  // Read before the return, which hides both parts and with them whatever had the focus.
  const hadFocus = [panel, quickButton].some(part => part.contains(document.activeElement))
  const isLookup = state.tab === 'scripture'
  await goBack(resume.checked)
  // Still set means that the way back is still open, so the view and the focus stay.
  if (state.returnState) return
  drawNow()
  revealPlace()
  if (isLookup) $('#assistant-find-scripture').focus()
  else if (hadFocus && isFocusLost()) {
    focusView()
    // The drawer with the view may be closed.
    rescueFocus($('#show-live'))
  }
}

function drawReturn(): void {
  const { returnState } = state
  writeHidden(panel, !returnState)
  writeHidden(quickButton, !returnState)
  if (!returnState) return
  const label = returnLabel()
  button.disabled = quickButton.disabled = resume.disabled = controlsBusy()
  writeTitle(button, label)
  writeText(quickButton, label)
  quickButton.ariaLabel = label
  writeTitle(quickButton, given.describe(returnState.original))
  writeHidden(resumeField, !returnsToMedia())
}

export function setupReturnBox(): void {
  button.addEventListener('click', () => void leadBack())
  // Goes through the main button, so one listener serves both and a disabled main button stops
  // this one too.
  quickButton.addEventListener('click', () => button.click())
  drawnInPlace(drawReturn)
}
