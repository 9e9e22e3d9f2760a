// What the animated parts of a page look like at one moment, and how that is applied while drawing.
import type { AnimationDirection, ElementAnimation } from '../animation-types.ts'
import type { AnimationTimeline } from './timeline.ts'
import { shifts } from './vocabulary.ts'

export interface AnimationState {
  /** 0 hides the target. */
  opacity?: number
  /** Page units, like `y`. */
  x?: number
  y?: number
  /** About the centre of the target's box, like `rotate`. */
  scale?: number
  /** Radians, clockwise. */
  rotate?: number
  /** The part of the box that is shown, from 0 to 1 along `direction`. */
  clip?: number
  direction?: AnimationDirection
}

/** By target id; a target without a state is drawn as it is. */
export type AnimationStates = Map<string, AnimationState>

const flyDistance = { x: 460, y: 290 }
const floatDistance = 100
const opposite: Readonly<Record<AnimationDirection, AnimationDirection>> = { l: 'r', r: 'l', u: 'd', d: 'u' }

function emphasisState(effect: ElementAnimation['effect'], progress: number): AnimationState {
  const bump = Math.sin(progress * Math.PI)
  switch (effect) {
    case 'spin':
      return { rotate: progress * 2 * Math.PI }
    case 'fade':
      return { opacity: 1 - 0.58 * bump }
    case 'sway':
      return { rotate: Math.sin(4 * Math.PI * progress) * bump * 0.15 }
    case 'zoom':
      return { scale: 1 + 0.25 * bump }
    default:
      return { scale: 1 + 0.12 * Math.sin(2 * Math.PI * progress) ** 2 }
  }
}

/** The state of one running entry at a progress from 0 to 1. */
export function elementTransform(
  { phase, effect, direction }: Pick<ElementAnimation, 'phase' | 'effect' | 'direction'>,
  progress: number,
): AnimationState {
  if (phase === 'emphasis') return emphasisState(effect, progress)
  const enters = phase === 'enter'
  const ease = 1 - (1 - progress) ** 3
  const visible = enters ? ease : 1 - ease
  const travel = (1 - visible) * (enters ? -1 : 1)
  const [dx, dy] = shifts[direction]
  switch (effect) {
    case 'fly':
      return { opacity: visible, x: dx * travel * flyDistance.x, y: dy * travel * flyDistance.y }
    case 'float':
      return { opacity: visible, x: dx * travel * floatDistance, y: dy * travel * floatDistance }
    case 'zoom':
      return { opacity: visible, scale: 0.35 + 0.65 * visible }
    case 'spin':
      return { opacity: visible, scale: 0.64 + 0.36 * visible, rotate: travel * Math.PI }
    case 'wipe':
      return { opacity: visible > 0 ? 1 : 0, clip: visible, direction: enters ? direction : opposite[direction] }
    default:
      return { opacity: visible }
  }
}

/** An emphasis on a target that already has a state, for example a finished entrance. */
function combined(state: AnimationState, { opacity, scale, rotate }: AnimationState): AnimationState {
  return {
    ...state,
    ...(opacity !== undefined && { opacity: (state.opacity ?? 1) * opacity }),
    ...(scale !== undefined && { scale: (state.scale ?? 1) * scale }),
    ...(rotate !== undefined && { rotate: (state.rotate ?? 0) + rotate }),
  }
}

/** The states at `elapsed` milliseconds into a step; without a limit, at its end. */
export function elementAnimationFrame(
  { entries, triggered = [] }: AnimationTimeline,
  step: number,
  elapsed = Infinity,
  activeTriggers: readonly string[] = [],
): AnimationStates {
  const states: AnimationStates = new Map()
  const decided = new Set<string>()
  for (const { target, phase } of entries) {
    if (phase === 'emphasis' || decided.has(target)) continue
    decided.add(target)
    if (phase === 'enter') states.set(target, { opacity: 0 })
  }

  for (const entry of entries) {
    const { target, phase, start, end } = entry
    if (entry.step > step || (entry.step === step && elapsed < start)) continue
    if (entry.step < step || elapsed >= end) {
      if (phase !== 'emphasis') states.set(target, { opacity: phase === 'enter' ? 1 : 0 })
      continue
    }
    const current = states.get(target)
    if (phase !== 'enter' && current?.opacity === 0) continue
    const state = elementTransform(entry, Math.min(1, (elapsed - start) / (end - start)))
    states.set(target, phase === 'emphasis' && current ? combined(current, state) : state)
  }

  for (const { target, phase, triggerObject } of triggered) {
    if (activeTriggers.includes(triggerObject!)) states.set(target, { opacity: phase === 'enter' ? 1 : 0 })
    else if (phase === 'enter' && !states.has(target)) states.set(target, { opacity: 0 })
  }
  return states
}

/** Applies a state for the target's box in the context's units; the caller saves and restores the context. */
export function transformAnimatedElement(
  context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
  state: AnimationState | undefined,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  if (!state) return
  const { opacity = 1, clip, direction } = state
  context.globalAlpha *= opacity
  context.translate(x + width / 2 + (state.x ?? 0), y + height / 2 + (state.y ?? 0))
  if (state.rotate) context.rotate(state.rotate)
  if (state.scale) context.scale(state.scale, state.scale)
  context.translate(-x - width / 2, -y - height / 2)
  if (clip === undefined) return
  const isUpright = direction === 'u' || direction === 'd'
  const shown = { width: isUpright ? width : width * clip, height: isUpright ? height * clip : height }
  context.beginPath()
  context.rect(
    direction === 'l' ? x + width - shown.width : x,
    direction === 'u' ? y + height - shown.height : y,
    shown.width,
    shown.height,
  )
  context.clip()
}
