// The outcome of a push, in the line under its button.

import { $, createOutcome, type Outcome } from '../common/ui-actions.ts'
import { outcomeText } from '../output/confirmation.ts'
import { displayFeedback } from '../output/desktop-windows.ts'
import { intendedTargets, isShownEverywhere } from '../output/receipts.ts'
import { outputBusy } from '../output/state.ts'
import { shell } from './shell-state.ts'

let outcome: Outcome

function tellComplete(): void {
  const { length } = intendedTargets()
  outcome.tell(outcomeText(length, length), 'success')
}

export function setupPushOutcome(): void {
  outcome = createOutcome({
    button: $('#push'),
    line: $('#projection-display-feedback'),
    again: $('#push-retry'),
    write: displayFeedback,
    failure: '投影操作失败，请检查屏幕连接后重试。',
    isBusy: outputBusy,
    place: () => shell.mode,
    // A slow screen can follow after the push was reported as incomplete, or after its window was rebuilt.
    termOf: ({ confirmed, missing }) =>
      confirmed && missing.length ? { isOver: () => !outputBusy() && isShownEverywhere(), whenOver: tellComplete } : {},
  })
}

/** Forgets the outcome of the last push. */
export const setPreviewDeliveryFeedback = (): void => outcome.tell()

/** Runs one send with its feedback. */
export const sendPreview: Outcome['send'] = send => outcome.send(send)
