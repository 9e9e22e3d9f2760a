// The push button: what it says, when it rests, how it delivers what the preview of the current mode shows, and the
// outcome in the line under it.

import { t } from '../common/i18n.ts'
import { $, createOutcome, type Outcome, Overtaken, writeHidden, writeText } from '../common/ui-actions.ts'
import { outcomeText } from '../output/confirmation.ts'
import { displayFeedback } from '../output/desktop-windows.ts'
import { intendedTargets, isShownEverywhere } from '../output/receipts.ts'
import { outputBusy, outputState } from '../output/state.ts'
import { withAppliedEditions } from '../scripture/console.ts'
import { frameLabel } from '../stage/stage.ts'
import { modes } from './modes/index.ts'
import { scripturePreviewState } from './modes/scripture.ts'
import { forScreens, project } from './project.ts'
import { consoleState } from './state.ts'

export const canPush = (): boolean =>
  !outputBusy() && modes[consoleState.mode].isReady() && outputState.desktopState.targetIds.length > 0

export function renderPush(): void {
  const push = $<HTMLButtonElement>('#push')
  const mode = modes[consoleState.mode]
  const isUsable = canPush()
  push.disabled = !isUsable
  writeText(push, t(mode.pushLabel))
  const caption = mode.caption()
  push.title = isUsable ? t('{0}（{1}）', [caption, 'Alt + Enter']) : caption
  const temporary = $<HTMLButtonElement>('#scripture-push-temporary')
  writeHidden(temporary, consoleState.mode !== 'bible' || !outputState.sceneActive)
  temporary.disabled = !isUsable
}

let outcome: Outcome

function tellComplete(): void {
  const { length } = intendedTargets()
  outcome.tell(outcomeText(length, length), 'success')
}

export function setupPushOutcome(): void {
  outcome = createOutcome({
    fallback: $('#push'),
    line: $('#projection-display-feedback'),
    again: $('#push-retry'),
    write: displayFeedback,
    failure: '投影操作失败，请检查屏幕连接后重试。',
    isBusy: outputBusy,
    place: () => consoleState.mode,
    // A slow screen can follow after the push was reported as incomplete, or after its window was rebuilt.
    termOf: ({ confirmed, missing }) =>
      confirmed && missing.length ? { isOver: () => !outputBusy() && isShownEverywhere(), whenOver: tellComplete } : {},
  })
}

/** Forgets the outcome of the last push. */
export const setPreviewDeliveryFeedback = (): void => outcome.tell()

/** Runs one send with its feedback. */
export const sendPreview: Outcome['send'] = send => outcome.send(send)

export async function push(): Promise<void> {
  if (!canPush()) return
  const pushed = modes[consoleState.mode].push()
  if (pushed) await sendPreview(() => project(pushed.prepare?.() ?? pushed.frame, pushed))
}

/** Hands the previewed passage to the assistant, which shows it for a while over the live frame. */
export async function pushTemporary(): Promise<void> {
  const button = $<HTMLButtonElement>('#scripture-push-temporary')
  if (consoleState.mode !== 'bible' || button.hidden || button.disabled) return
  const passage = scripturePreviewState()
  try {
    const state = (await forScreens(Promise.resolve(withAppliedEditions(passage)))) ?? passage
    await consoleState.liveAssistant.projectScripture({ kind: 'scripture', title: frameLabel(state), state })
  } catch (error) {
    if (!(error instanceof Overtaken)) throw error
  }
}
