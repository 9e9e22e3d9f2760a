// The box that names a step which didn't reach every screen, and offers a retry or the way on.

import { t } from '../../common/i18n.ts'
import {
  $,
  actionIcon,
  button,
  element,
  isFocusLost,
  rescueFocus,
  writeHidden,
  writeText,
} from '../../common/ui-actions.ts'
import { presentationStep } from '../../slides/sermon-outline.ts'
import { controlsBusy } from '../busy.ts'
import { goOn } from '../play/runner.ts'
import { focusNextStep } from '../row-focus.ts'
import { type OutputRetry, state } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'
import { playAndReveal } from './steps.ts'

/**
 * Draws the recovery box from state.retryOutput: the target with its message, a retry and, for a
 * queued item, the way on. setupRecovery builds the elements once, and the draw function then
 * fills, disables or hides them, keeping in two flags whether the retry has been offered and
 * whether the focus was inside. Pressing retry hands the same attempt to playAndReveal.
 */
function describeTarget({ item }: OutputRetry): string {
  if (item.kind !== 'presentation') return item.title
  const { step, count } = presentationStep(item.state)
  return count > 1 ? `${item.title} · ${t('本页第 {0} 步', [step])}` : item.title
}

async function tryAgain(): Promise<void> {
  const attempt = state.retryOutput
  // A queued item that has left the list meanwhile isn't retried; one that was not queued needs no
  // place there.
  if (!attempt || (attempt.queued && !state.items.some(({ id }) => id === attempt.item.id))) return
  await playAndReveal(attempt.item, attempt)
}

export function setupRecovery(): void {
  const host = $('#assistant-recovery')
  const status = element('p', 'recovery-text')
  status.role = 'status'
  const retry = actionIcon(
    button(t('重试本项'), () => void tryAgain()),
    'reset',
  )
  const proceed = button('', () => void goOn(), 'text')
  host.append(status, retry, proceed)
  let isOffered = false
  let hadFocus = false

  drawnInPlace(() => {
    const { retryOutput } = state
    const isBusy = controlsBusy()
    // Remembered across draws, because a button that gets disabled or hidden may lose the focus
    // before the box goes.
    hadFocus ||= host.contains(document.activeElement)
    writeHidden(host, !retryOutput)
    if (!retryOutput) {
      isOffered = false
      // While busy the flag is kept, so the focus moves on at the first draw after that.
      if (!hadFocus || isBusy) return
      hadFocus = false
      if (isFocusLost()) focusNextStep()
      return
    }
    const target = describeTarget(retryOutput)
    writeText(status, `${target} · ${retryOutput.message}`)
    retry.ariaLabel = `${t('重试本项')} ${target}`
    retry.disabled = proceed.disabled = isBusy
    writeText(proceed, retryOutput.partial ? t('仍然继续') : t('跳过本项'))
    writeHidden(proceed, !retryOutput.queued)
    // The step button rests until this is answered, and can't keep the focus.
    if (!isOffered && !retry.disabled) rescueFocus(retry)
    // Keeps later draws from fetching the focus again until the box has been gone once.
    isOffered ||= !retry.disabled
  })
}
