// A button in the top bar and Alt+B take everything off the screens at once, and bring it back.

import type { Frame, LiveState } from '../common/frames/live-state.ts'
import { t } from '../common/i18n.ts'
import { drawn } from '../common/signals.ts'
import { $, answerKey, writeHidden, writeTitle } from '../common/ui-actions.ts'
import { deliveryEnd } from '../output/confirmation.ts'
import { startingNow } from '../output/delivery.ts'
import { lostScreens } from '../output/lost-screens.ts'
import { screens } from '../output/screens.ts'
import { outputState, projectionInProgress } from '../output/state.ts'
import { withPositions } from './positions.ts'
import { project } from './project.ts'
import { sendPreview } from './push.ts'

/** The frame that Alt+B has covered. It lies in the black one, so that it outlives a reload and no other frame. */
export function coveredFrame(): LiveState | undefined {
  const sent = screens.sent()
  return sent?.kind === 'black' ? sent.covered : undefined
}

/** What plays goes on from there, and what it interrupts can still be returned to. */
function cover(live: LiveState): Frame {
  const { assistantInterruption } = live
  return { kind: 'black', covered: withPositions(live), ...(assistantInterruption && { assistantInterruption }) }
}

/** Black that no screen shows yet is still on its way. */
const isBlack = (): boolean =>
  screens.sent()?.kind === 'black' && (!screens.isBusy() || screens.shown()?.kind === 'black')

/** Also true while all screens are unplugged: they are then black when they come back. */
const canCover = (): boolean => projectionInProgress() || lostScreens() !== ''

let isWaiting = false

async function toggleBlackout(): Promise<void> {
  // Whoever sees nothing happen presses again, and does not want the picture back.
  if (isWaiting) return
  const bringsBack = isBlack()
  isWaiting = true
  await deliveryEnd()
  isWaiting = false
  const live = screens.sent()
  // A delivery that failed has put back what was there before it.
  if (!live || bringsBack !== (live.kind === 'black') || !canCover()) return
  const next = bringsBack ? coveredFrame() : cover(live)
  // Nobody sees a film while the screens are away: it goes on from here when they are back.
  if (next && lostScreens()) screens.publish(startingNow(next, live, Date.now()))
  else if (next) await sendPreview(() => project(next))
}

function drawBlackout(): void {
  const button = $<HTMLButtonElement>('#blackout')
  const bringsBack = isBlack() && coveredFrame() !== undefined
  button.classList.toggle('primary', bringsBack)
  // A black frame that covers no other has nothing to bring back.
  button.disabled = !canCover() || (isBlack() && !bringsBack)
  const name = t(bringsBack ? '恢复画面' : '黑屏')
  button.setAttribute('aria-label', name)
  writeTitle(button, `${name} (Alt+B)`)
  writeHidden(button, !outputState.sceneActive)
}

export function setupBlackout(): void {
  drawn(drawBlackout)
  $('#blackout').addEventListener('click', event => {
    // Whoever clicks twice wants one thing.
    if (event.detail <= 1) void toggleBlackout()
  })
  // Keeps the focus where it was: the next Enter is not meant for this button.
  $('#blackout').addEventListener('mousedown', event => event.preventDefault())
  answerKey('black', () => void toggleBlackout())
}
