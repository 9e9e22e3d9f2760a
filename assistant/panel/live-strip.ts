// What is on the screens, what comes next, and the buttons that lead there.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { isBackground } from '../list/cues.ts'
import { flowTarget, matches } from '../list/position.ts'
import { state } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'
import { nextStep, previousHint } from './next-step.ts'
import { clickNext, clickPrevious, showsSteps } from './steps.ts'

const strip = $('#assistant-live-strip')
const onAir = $('#assistant-on-air')
const transport = $('#assistant-transport')
const target = $('#assistant-next-target')
const previous = $<HTMLButtonElement>('#assistant-previous')
const next = $<HTMLButtonElement>('#assistant-next')

/** Sounds and films in the background are not on the screens. */
function cueOnScreens(): Cue | undefined {
  const frame = given.screens.shown()
  if (!frame) return undefined
  const isShown = (cue: Cue) => !isBackground(cue) && matches(cue, frame)
  const current = state.items.find(({ id }) => id === state.lastPlayed)
  return current && isShown(current) ? current : state.items.find(isShown)
}

function drawSteps(): void {
  const [previousTarget, nextTarget] = [flowTarget(-1), flowTarget(1)]
  const isHeld = controlsBusy() || state.retryOutput?.queued === true || given.lostScreens() !== ''
  previous.disabled = isHeld || !previousTarget
  next.disabled = isHeld || !nextTarget
  writeTitle(previous, `${previousHint(previousTarget, state)} (Alt+Shift+←)`)

  const texts = nextStep(nextTarget, state)
  writeText(next, texts.label)
  next.ariaLabel = `${texts.label} · ${texts.hint}`
  writeTitle(next, `${texts.hint} (Alt+Shift+→)`)
  writeText(target, texts.target)
  writeTitle(target, texts.hint)
}

function liveText(): string {
  const cue = cueOnScreens()
  if (cue) return `${t('正在上屏')} · ${cue.title}`
  // The list waits for the way back.
  const shown = state.returnState && given.screens.shown()
  return shown && shown.kind !== 'black' ? t('临时 · {0}', [given.describe(shown)]) : ''
}

function drawLiveText(): void {
  const text = state.tab === 'queue' ? liveText() : ''
  writeHidden(onAir, !text)
  writeText(onAir, text)
  writeTitle(onAir, text)
}

function drawStrip(): void {
  const { tab, retryOutput } = state
  drawSteps()
  drawLiveText()
  const hasSteps = showsSteps()
  // Pinned items are put on the screens while the list waits: what it goes on with stays in sight.
  const hasTarget = hasSteps || (tab === 'shortcuts' && !state.isBoothOpen)
  writeHidden(transport, !hasTarget)
  for (const step of [previous, next]) writeHidden(step, !hasSteps)
  writeHidden(strip, !hasTarget && !retryOutput)
}

export function setupLiveStrip(): void {
  previous.addEventListener('click', clickPrevious)
  next.addEventListener('click', clickNext)
  drawnInPlace(drawStrip)
}

/**
 * The way on within a text that is longer than the screens. At its end the button rests in its place: a row of the list
 * would come under the hand, and one press more would send it.
 */
export function setupMoreBelow(): void {
  const button = $<HTMLButtonElement>('#assistant-more-below')
  button.addEventListener('click', () => given.showTextBelow())
  drawnInPlace(() => {
    writeHidden(button, !given.isTextLong())
    button.disabled = controlsBusy() || !given.goesOnBelow()
  })
}
