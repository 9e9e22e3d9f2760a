// The box that names a step which didn't reach every screen, and leads on.

import { t } from '../../common/i18n.ts'
import { $, actionIcon, button, element, writeHidden, writeText } from '../../common/ui-actions.ts'
import { presentationStep } from '../../slides/sermon-outline.ts'
import type { Assistant } from './assistant.ts'
import type { RecoveryOperations } from './operations.ts'
import { focusView, losesFocus } from './row-focus.ts'
import type { OutputRetry } from './state.ts'

/**
 * Shows a step from `state.retryOutput` that failed or stayed incomplete, and offers to repeat it
 * or to go on without it. `outputRecovery` fills its host once and answers a function that is
 * called for each drawing; that function reads the state afresh and words, shows or hides the box.
 * The buttons leave the box alone: they start an operation or change the state, and a later
 * drawing shows the outcome.
 */
function describeTarget({ item }: OutputRetry): string {
  if (item.kind !== 'presentation') return item.title
  const { step, count } = presentationStep(item.state)
  // Step 2 of 3 on a page is named with its step number; a page with a single step goes by its
  // title alone.
  return count > 1 ? `${item.title} · ${t('本页第 {0} 步', [step])}` : item.title
}

/** The service goes on from the keyboard where it was held. */
function focusNextStep(): void {
  const next = $<HTMLButtonElement>('#assistant-next')
  if (next.checkVisibility() && !next.disabled) next.focus({ preventScroll: true })
  else focusView()
}

export function createRecovery({ state, operations }: Assistant): RecoveryOperations {
  async function tryAgain(): Promise<void> {
    const attempt = state.retryOutput
    // A cue of the list is repeated only while it still stands there. An interruption has no row
    // to lose and passes.
    if (!attempt || (attempt.queued && !state.items.some(({ id }) => id === attempt.item.id))) return
    await operations.start(attempt.item, { follow: true, attempt })
  }

  async function goOn(): Promise<void> {
    const { retryOutput } = state
    if (!retryOutput || operations.controlsBusy()) return
    state.playing = true
    operations.render()
    operations.waiveMissing()
    const isSaved = await operations.saveCursor(retryOutput.item, operations.ownerId())
    // `saveCursor` has moved the position even when storing fails, so the retry ends either way;
    // only the success message depends on the result.
    state.retryOutput = undefined
    state.playing = false
    operations.render()
    if (isSaved) operations.feedback(t('已继续，可播放下一项。'))
  }

  return {
    outputRecovery(host) {
      const status = element('p', 'recovery-text')
      status.role = 'status'
      const retry = actionIcon(
        button(t('重试本项'), () => void tryAgain()),
        'reset',
      )
      const proceed = button(t('仍然继续'), () => void goOn(), 'text')
      host.append(status, retry, proceed)
      let isOffered = false
      let hadFocus = false
      return ({ isBusy }) => {
        const { retryOutput } = state
        // Kept across drawings, because hiding or disabling the buttons takes the focus away
        // before the box is done with.
        hadFocus ||= host.contains(document.activeElement)
        writeHidden(host, !retryOutput)
        if (!retryOutput) {
          isOffered = false
          if (!hadFocus || isBusy) return
          hadFocus = false
          if (losesFocus(host)) focusNextStep()
          return
        }
        const target = describeTarget(retryOutput)
        writeText(status, `${target} · ${retryOutput.message}`)
        retry.ariaLabel = `${t('重试本项')} ${target}`
        retry.disabled = proceed.disabled = isBusy
        // Going on needs a cue of the list and at least one confirmed screen: with 0 confirmed
        // only the retry is shown.
        writeHidden(proceed, !(retryOutput.queued && retryOutput.partial))
        // The step button rests until this is answered, and can't keep the focus.
        const isLost = document.activeElement?.matches('body, :disabled')
        // Takes the focus once per showing, and only if no usable control has it.
        if (isLost && !isOffered && !retry.disabled) retry.focus({ preventScroll: true })
        isOffered ||= !retry.disabled
      }
    },
  }
}
