// The element animations of a slide: which click step plays them, and what is visible after each step.
import type { Slide, SlideAnimation } from './slide.ts'

const maxSlideAnimations = 100
const maxAnimationMs = 5000

const elementEffects: Readonly<Record<string, readonly string[]>> = {
  enter: ['appear', 'fade', 'fly', 'float', 'zoom', 'wipe', 'spin'],
  emphasis: ['pulse', 'zoom', 'spin', 'fade', 'sway'],
  exit: ['appear', 'fade', 'fly', 'float', 'zoom', 'wipe', 'spin'],
}

export interface TimedAnimation extends SlideAnimation {
  /** Counted from 1. */
  step: number
  /** Milliseconds from the beginning of the step. */
  start: number
  end: number
}

export interface AnimationTimeline {
  entries: TimedAnimation[]
  steps: number
  /** Played by a click on an object; they open no step. */
  triggered?: SlideAnimation[]
}

export interface AnimationState {
  /** 0 hides the target. */
  opacity?: number
}

function validTime(value: unknown): boolean {
  return typeof value === 'number' && value >= 0 && value <= maxAnimationMs
}

export function validElementAnimation(entry: unknown): entry is SlideAnimation {
  if (typeof entry !== 'object' || entry === null) return false
  const { id, target, phase, effect, trigger, direction, duration, delay, triggerObject } =
    entry as Partial<SlideAnimation>
  const effects = phase && Object.hasOwn(elementEffects, phase) ? elementEffects[phase] : undefined
  if (typeof id !== 'string' || typeof target !== 'string' || !effects?.includes(effect ?? '')) return false
  if (!['click', 'with', 'after'].includes(trigger ?? '') || !['r', 'l', 'u', 'd'].includes(direction ?? ''))
    return false
  if (!validTime(duration) || !validTime(delay)) return false
  if (triggerObject === undefined) return true
  const named = typeof triggerObject === 'string' && triggerObject.length >= 1 && triggerObject.length <= 200
  return named && effect === 'appear' && trigger === 'click' && phase !== 'emphasis' && delay === 0
}

function targetIds(slide: Slide): Set<string> {
  const ids = new Set<string>()
  if (!slide.sourceMode) {
    if (slide.title.trim()) ids.add('base:title')
    if (slide.body.trim()) ids.add('base:body')
    if (slide.image) ids.add('base:image')
  }
  const objects = [...(slide.sourceMode === 'elements' ? (slide.elements ?? []) : []), ...(slide.overlays ?? [])]
  for (const object of objects) if (typeof object.id === 'string' && !object.hidden) ids.add(object.id)
  return ids
}

export function animationTimeline(slide: Slide, revealLines = 1): AnimationTimeline {
  const targets = targetIds(slide)
  const entries: TimedAnimation[] = []
  const triggered: SlideAnimation[] = []
  let step = 1
  let clicked = false
  let priorStart = 0
  let priorEnd = 0
  for (const entry of (slide.animations ?? []).slice(0, maxSlideAnimations)) {
    if (!validElementAnimation(entry) || !targets.has(entry.target)) continue
    if (entry.triggerObject !== undefined) {
      if (targets.has(entry.triggerObject)) triggered.push(entry)
      continue
    }
    if (entry.trigger === 'click') {
      step = clicked ? step + 1 : revealLines + 1
      clicked = true
      priorStart = 0
      priorEnd = 0
    }
    const start = (entry.trigger === 'with' ? priorStart : priorEnd) + entry.delay
    const end = entry.effect === 'appear' ? start : start + entry.duration
    entries.push({ ...entry, step, start, end })
    priorStart = start
    priorEnd = end
  }
  return { entries, steps: Math.max(step, revealLines), ...(triggered.length && { triggered }) }
}

/** What is visible at the end of a step, with no trigger object clicked; a target without a state is shown as it is. */
export function elementAnimationFrame(timeline: AnimationTimeline, step: number): Map<string, AnimationState> {
  const states = new Map<string, AnimationState>()
  const begun = new Set<string>()
  for (const { target, phase } of timeline.entries) {
    if (phase === 'emphasis' || begun.has(target)) continue
    begun.add(target)
    if (phase === 'enter') states.set(target, { opacity: 0 })
  }
  for (const { target, phase, step: played } of timeline.entries) {
    if (phase !== 'emphasis' && played <= step) states.set(target, { opacity: phase === 'enter' ? 1 : 0 })
  }
  for (const { target, phase } of timeline.triggered ?? []) {
    if (phase === 'enter' && !states.has(target)) states.set(target, { opacity: 0 })
  }
  return states
}
