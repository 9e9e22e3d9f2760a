// The way on within a text that is longer than the screens.

import { $, writeHidden } from '../../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { focusNextStep } from '../row-focus.ts'
import { drawnInPlace } from './kept-focus.ts'

/**
 * Offers a button that shows the text below, and with each redraw hides it when nothing follows
 * and disables it while the controls are busy.
 */
export function setupMoreBelow(): void {
  const button = $<HTMLButtonElement>('#assistant-more-below')
  button.addEventListener('click', () => given.showTextBelow())
  drawnInPlace(() => {
    // Noted before the button is hidden, which can take the focus away from it.
    const hadFocus = document.activeElement === button
    writeHidden(button, !given.goesOnBelow())
    button.disabled = controlsBusy()
    if (hadFocus && button.hidden) focusNextStep()
  })
}
