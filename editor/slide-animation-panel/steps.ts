// Tries the animations out: everything at once, or click by click.

import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, focusFirst } from '../../common/ui-actions.ts'
import { slideRevealCount } from '../../slides/sermon-outline.ts'
import type { AnimationPanelOptions } from '../types.ts'
import type { PageView, PanelState } from './panel.ts'

/**
 * The button and the row of steps are separate elements for the caller to place. After `stop` the
 * caller has to redraw, since that method only resets the state.
 */
export interface PreviewControl {
  button: HTMLButtonElement
  steps: HTMLElement
  sync(view: PageView): void
  stop(): void
}

export function createPreviewControl(
  { getSlide, play, stop: stopPlaying }: AnimationPanelOptions,
  state: PanelState,
  redraw: () => void,
): PreviewControl {
  let isPlaying = false
  /** Goes up with every start and stop: only the newest may say what the button reads. */
  let version = 0
  /** Counted from 1; 0 while no single step shows. */
  let step = 0

  // Counts the state before the first click too, so a page with three clicks has four steps.
  // Without a slide it is 0 and no step can be shown.
  const stepCount = () => {
    const slide = getSlide()
    return slide ? slideRevealCount(slide) : 0
  }

  function stop(): void {
    // Makes a `start` that is still waiting for its playback return without touching the state.
    version += 1
    isPlaying = false
    step = 0
    stopPlaying()
  }

  function showStep(next: number): void {
    // Also ends the chain of advance: after the last step the call does nothing.
    if (next < 1 || next > stepCount()) return
    // Must be read before step is overwritten. Going from 0 to 1 and from 3 to 2 shows the step at
    // once; only 1 to 2 and the like are animated.
    const animate = step > 0 && next > step
    step = next
    redraw()
    void play('elements', { step, animate, advance: () => showStep(next + 1) })
  }

  async function start(): Promise<void> {
    version += 1
    const own = version
    isPlaying = true
    // With clicks to go through, isPlaying stays true until `stop`; there is no playback to wait
    // for, and showStep does the redraw.
    if (state.mode === 'elements' && stepCount() > 1) return showStep(1)
    redraw()
    await play(state.mode)
    // A stop or a new start during the wait has raised the version, and the state now belongs to
    // that one.
    if (version !== own) return
    isPlaying = false
    redraw()
  }

  const toggle = button(
    t('预览'),
    () => {
      if (!isPlaying) return void start()
      stop()
      redraw()
    },
    'text',
  )
  const back = button(t('上一步'), () => {
    showStep(step - 1)
    focusFirst(back, next)
  })
  const next = button(t('下一步'), () => {
    showStep(step + 1)
    focusFirst(next, back)
  })
  const position = element('span')
  position.role = 'status'
  const steps = element('div', 'slide-animation-steps')
  steps.append(actionIcon(back, 'left', { compact: true }), position, actionIcon(next, 'right', { compact: true }))

  return {
    button: toggle,
    steps,
    stop,
    sync({ slide, sequence }) {
      toggle.textContent = isPlaying ? t('停止预览') : t('预览')
      actionIcon(toggle, isPlaying ? 'stop' : 'send')
      // While something plays the button must stay usable, as it is then the way to stop.
      toggle.disabled = !isPlaying && !(state.mode === 'elements' ? sequence.length : slide.transition)
      steps.hidden = !step
      if (!step) return
      const clicks = stepCount() - 1
      // With four steps there are three clicks: step 1 reads as before the click, step 2 as click
      // 1 of 3, and at step 4 the next button is disabled.
      position.textContent = step === 1 ? t('点击前') : t('第 {0} / {1} 次点击', [step - 1, clicks])
      back.disabled = step === 1
      next.disabled = step > clicks
    },
  }
}
