// The way on within a text that is longer than the screens, where no list leads on.

import { whenChanged } from '../../../common/signals.ts'
import { $, pressWhenFree, restSending, writeHidden } from '../../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { focusNextStep } from '../row-focus.ts'
import { drawnInPlace } from './kept-focus.ts'
import { showsSteps, turnText } from './steps.ts'

export function setupMoreBelow(): void {
  const button = $('#assistant-more-below')
  button.addEventListener('click', () => pressWhenFree(controlsBusy, () => void turnText(1)))
  // It takes its room from the list, where a row may just have been pressed twice.
  const isNeeded = () => given.moreText(1) !== undefined && !showsSteps()
  whenChanged(isNeeded, needed => {
    if (needed && $('#assistant-viewport').matches(':hover')) restSending()
  })
  drawnInPlace(() => {
    const hadFocus = document.activeElement === button
    writeHidden(button, !isNeeded())
    if (hadFocus && button.hidden) focusNextStep()
  })
}
