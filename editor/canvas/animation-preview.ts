// Plays the animations of the current page, or its transition, over the canvas.

import { t } from '../../common/i18n.ts'
import { element, reducedMotion } from '../../common/ui-actions.ts'
import { bodyRevealCount, slideAtStep, slideRevealCount } from '../../slides/sermon-outline.ts'
import {
  animatePageTransition,
  animationDuration,
  animationTimeline,
  type CanvasPainter,
  elementAnimationFrame,
  playCanvasAnimation,
} from '../../slides/slide-animation.ts'
import { drawAuthoredSlide, prepareSlideMorph } from '../../slides/slide-objects.ts'
import type { Slide, SteppedSlide } from '../../slides/types.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { canvasScale } from '../display-scale.ts'
import { session } from '../given.ts'
import type { PreviewOptions } from '../types.ts'
import { findCanvas } from './find-canvas.ts'

/**
 * Draws pictures of the page on canvases of their own and lays them in an overlay above the
 * editor's canvas. previewAnimations takes over the shared `running` state through begin, then
 * plays either the transition or the element steps. Both get one Showing, whose abort signal ends
 * the timed waits and turns show into a no-op. A newer preview can therefore start while an older
 * one still winds down.
 */
const restAfterPageMs = 240
const restAfterStepMs = 320

/**
 * The values for one run, read once at its start: a later change of zoom or of the motion setting
 * doesn't reach a run on its way.
 */
interface Showing {
  scale: number
  isStill: boolean
  signal: AbortSignal
  /** Lays the pictures over the canvas, the last one on top. Does nothing once the preview is cancelled. */
  show(...pictures: HTMLCanvasElement[]): void
}

const draw = async (slide: SteppedSlide, scale: number): Promise<HTMLCanvasElement> => {
  const picture = element('canvas')
  await drawAuthoredSlide(picture, slide, scale)
  return picture
}

/**
 * Takes the size of the other picture, so that both cover the same area.
 */
function blackPicture({ width, height }: HTMLCanvasElement): HTMLCanvasElement {
  const picture = Object.assign(element('canvas'), { width, height })
  const context = picture.getContext('2d')!
  context.fillStyle = '#000'
  context.fillRect(0, 0, width, height)
  return picture
}

/** Ends early when the preview is cancelled. */
function rest(milliseconds: number, signal: AbortSignal): Promise<void> {
  // A signal that is already aborted sends no further event, so without this check the full time
  // would pass.
  if (signal.aborted) return Promise.resolve()
  const { promise, resolve } = Promise.withResolvers<void>()
  setTimeout(resolve, milliseconds)
  signal.addEventListener('abort', () => resolve(), { once: true })
  return promise
}

async function play(canvas: HTMLCanvasElement, duration: number, paint: CanvasPainter, signal: AbortSignal) {
  if (signal.aborted) return
  const { completion, cancel } = playCanvasAnimation(canvas, { duration, paint })
  signal.addEventListener('abort', cancel, { once: true })
  await completion
}

async function playTransition(slide: Slide, before: Slide | undefined, showing: Showing): Promise<void> {
  const { transition } = slide
  if (!transition) return
  const { scale, isStill, signal, show } = showing
  // The page arrives at step 1, and the one before leaves at its last step: with a reveal count of
  // 4 it is drawn at step 4.
  const arriving = slideAtStep(slide, 1)
  const leaving = before && slideAtStep(before, slideRevealCount(before))
  const incoming = await draw(arriving, scale)

  const { type, milliseconds } = transition
  // Without a page before, with reduced motion, or when no morph could be prepared, the branch
  // below takes over.
  const morph = type === 'morph' && !isStill && leaving && (await prepareSlideMorph(leaving, arriving, incoming, scale))
  if (morph) {
    // `incoming` already holds the arriving page. Painting time 0 before it is shown keeps the end
    // from flashing up first.
    await morph(incoming, 0, milliseconds)
    show(incoming)
    await play(
      incoming,
      milliseconds,
      (buffer, elapsed, bitmap) => morph(buffer, elapsed, milliseconds, bitmap),
      signal,
    )
  } else {
    const outgoing = leaving ? await draw(leaving, scale) : blackPicture(incoming)
    outgoing.className = 'presentation-transition-out'
    show(incoming, outgoing)
    const animations = signal.aborted ? [] : animatePageTransition(outgoing, incoming, transition)
    const cancel = () => {
      for (const animation of animations) animation.cancel()
    }
    signal.addEventListener('abort', cancel, { once: true })
    // The `finished` promise of a cancelled animation rejects. Promise.all would pass that on as
    // an error; allSettled just waits for the end.
    await Promise.allSettled(animations.map(({ finished }) => finished))
    outgoing.remove()
    // Cancelling also lifts effects that finished animations still hold. The outgoing picture is
    // removed first, so that it can't reappear.
    cancel()
    incoming.style.zIndex = ''
  }
  await rest(restAfterPageMs, signal)
}

async function playElements(slide: Slide, { step, animate = true }: PreviewOptions, showing: Showing): Promise<void> {
  const { scale, isStill, signal, show } = showing
  const timeline = animationTimeline(slide, bodyRevealCount(slide))
  // The Set plays a step once even if several entries share it: entries with steps 1, 1, 2 give 1,
  // then 2.
  const steps = step === undefined ? new Set(timeline.entries.map(entry => entry.step)) : [step]
  for (const each of steps) {
    if (signal.aborted) return
    const duration = animate && !isStill ? animationDuration(timeline, each) : 0
    const stepped = slideAtStep(slide, each)
    const picture = element('canvas')
    const statesAt = (elapsed?: number) => elementAnimationFrame(timeline, each, elapsed)
    // When there is something to play, the first picture shows time 0. With a duration of 0 no
    // time is passed on, and this picture stays as it is.
    await drawAuthoredSlide(picture, stepped, scale, { animations: statesAt(duration ? 0 : undefined) })
    show(picture)
    const paint: CanvasPainter = (buffer, elapsed, bitmap) =>
      drawAuthoredSlide(buffer, stepped, scale, { bitmap, animations: statesAt(elapsed) })
    if (duration) await play(picture, duration, paint, signal)
    if (step === undefined) await rest(restAfterStepMs, signal)
  }
}

const findHost = () => findCanvas().parentElement!

let running: { controller: AbortController; overlay: HTMLElement } | undefined

export function stopAnimationPreview(): void {
  running?.controller.abort()
  running?.overlay.remove()
  running = undefined
  findHost().classList.remove('is-animation-preview')
}

/** The next step takes over what lies on the canvas, so that the page below never flashes up. */
function begin(isStep: boolean): NonNullable<typeof running> {
  // Only the old run is cancelled here; its overlay stays in place and is reused below.
  if (isStep) running?.controller.abort()
  else stopAnimationPreview()
  const overlay = running?.overlay ?? element('div')
  overlay.ariaHidden = 'true'
  running = { controller: new AbortController(), overlay }
  return running
}

export async function previewAnimations(mode: 'elements' | 'page', options: PreviewOptions = {}): Promise<void> {
  const slide = session.slide()
  if (!slide || session.busy || session.viewingGroupPages) return
  const { step, advance } = options
  const own = begin(step !== undefined)
  const { overlay, controller } = own
  const { signal } = controller
  finishCanvasText()
  const host = findHost()
  const showing: Showing = {
    scale: canvasScale(findCanvas()),
    isStill: reducedMotion().matches,
    signal,
    show(...pictures) {
      if (signal.aborted) return
      overlay.className = `slide-animation-overlay${advance ? ' is-step-preview' : ''}`
      overlay.onclick = advance ? () => advance() : null
      overlay.replaceChildren(...pictures)
      host.append(overlay)
      host.classList.add('is-animation-preview')
    },
  }
  try {
    // For the first page, index 0, this reads slides[-1], which is undefined, and the transition
    // starts from black.
    if (mode === 'page') await playTransition(slide, session.model?.slides[session.index - 1], showing)
    else await playElements(slide, options, showing)
  } catch {
    // An error after cancelling stays silent. Stopping here could end the newer run that now owns
    // the overlay.
    if (signal.aborted) return
    session.report(t('无法预览当前页，请检查图片。'))
    stopAnimationPreview()
  }
  // A single step leaves its picture lying until the next step or a stop. The comparison keeps an
  // older run from closing a newer one.
  if (step === undefined && running === own) stopAnimationPreview()
}
