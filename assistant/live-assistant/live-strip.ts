// What is on the screens, what comes next, and the buttons that lead there.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { isBackground } from './cues.ts'
import { nextStep, previousHint } from './next-step.ts'
import type { Draw } from './operations.ts'

/** Answers what redraws it. */
export function createLiveStrip({ options, state, operations }: Assistant): Draw {
  const strip = $('#assistant-live-strip')
  const onAir = $('#assistant-on-air')
  const transport = $('#assistant-transport')
  const target = $('#assistant-next-target')
  const previous = $<HTMLButtonElement>('#assistant-previous')
  const next = $<HTMLButtonElement>('#assistant-next')
  const booth = $('#presentation-booth')
  // Built at the first draw and kept, so the recovery box is set up once and then redrawn.
  let drawRecovery: Draw | undefined

  previous.addEventListener('click', () => void operations.moveFlow(-1))
  next.addEventListener('click', () => void operations.moveFlow(1))

  /** Sounds and films in the background are not on the screens. */
  function cueOnScreens(): Cue | undefined {
    const frame = options.getOnAir()
    if (!frame) return undefined
    const isShown = (cue: Cue) => !isBackground(cue) && operations.matches(cue, frame)
    // The same content can stand in the list more than once. The cue played last is tried first:
    // if positions 1 and 4 both match and 4 was played last, 4 is named. Without a match there,
    // the first shown cue of the list is taken.
    const current = state.items.find(({ id }) => id === state.lastPlayed)
    return current && isShown(current) ? current : state.items.find(isShown)
  }

  const drawSteps: Draw = ({ next: nextTarget, isBusy }) => {
    const previousTarget = operations.flowTarget(-1)
    // A queued retry holds both buttons just as a running action does, so no further step can
    // begin from here meanwhile.
    const isHeld = isBusy || state.retryOutput?.queued === true
    previous.disabled = isHeld || !previousTarget
    next.disabled = isHeld || !nextTarget
    writeTitle(previous, `${previousHint(previousTarget, state)} (Alt+Shift+←)`)

    const texts = nextStep(nextTarget, state)
    writeText(next, texts.label)
    // Label and hint are joined for screen readers, since the visible text of the button is the
    // label alone.
    next.ariaLabel = `${texts.label} · ${texts.hint}`
    writeTitle(next, `${texts.hint} (Alt+Shift+→)`)
    writeText(target, texts.target)
    writeTitle(target, texts.hint)
  }

  function drawOnAir(): void {
    // Outside the queue view no cue is looked for, which empties and hides the line.
    const cue = state.tab === 'queue' ? cueOnScreens() : undefined
    const text = cue ? `${t('正在上屏')} · ${cue.title}` : ''
    writeHidden(onAir, !cue)
    writeText(onAir, text)
    writeTitle(onAir, text)
  }

  return now => {
    const { tab, retryOutput, items } = state
    drawSteps(now)
    drawOnAir()
    drawRecovery ??= operations.outputRecovery($('#assistant-recovery'))
    drawRecovery(now)
    const hasSteps = tab === 'queue' && items.length > 0
    // Pinned items are put on the screens while the list waits: what it goes on with stays in sight.
    const hasTarget = hasSteps || (tab === 'shortcuts' && booth.hidden)
    writeHidden(transport, !hasTarget)
    // The buttons are hidden apart from `transport`: in the pinned view that box stays to show the
    // target, but offers no steps.
    for (const step of [previous, next]) writeHidden(step, !hasSteps)
    // A retry keeps the strip in sight even with an empty list or in another view, as the recovery
    // box needs its place.
    writeHidden(strip, !hasTarget && !retryOutput)
  }
}
