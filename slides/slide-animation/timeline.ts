// In which step of its page each animation plays, and when.
import type { ElementAnimation } from '../animation-types.ts'
import { activeObjects } from '../slide-geometry.ts'
import type { Slide, SlideObject } from '../types.ts'
import { maxSlideAnimations, validElementAnimation } from './vocabulary.ts'

interface BaseTarget {
  id: string
  name: string
  base: true
}

export type AnimationTarget = BaseTarget | (SlideObject & { id: string })

interface TimedAnimation extends ElementAnimation {
  /** Counted from 1. */
  step: number
  /** Milliseconds from the beginning of the step, like `end`. */
  start: number
  end: number
}

export interface AnimationTimeline {
  entries: TimedAnimation[]
  steps: number
  /** Played by a click on an object; they open no step. */
  triggered?: ElementAnimation[]
}

/** What can be animated on a page: its own title, text and picture, then the visible objects. */
export function animationTargets(slide: Slide | undefined): AnimationTarget[] {
  if (!slide) return []
  const targets: AnimationTarget[] = []
  if (!slide.sourceMode) {
    if (slide.title.trim()) targets.push({ id: 'base:title', name: '标题', base: true })
    if (slide.body.trim()) targets.push({ id: 'base:body', name: '正文', base: true })
    if (slide.image) targets.push({ id: 'base:image', name: '页面图片', base: true })
  }
  for (const object of activeObjects(slide)) {
    if (typeof object.id === 'string' && object.hidden !== true) targets.push(object as SlideObject & { id: string })
  }
  return targets
}

/** The body's reveal lines take the first steps; every animation that waits for a click opens one more. */
export function animationTimeline(slide: Slide, revealLines = 1): AnimationTimeline {
  if (!slide.animations?.length) return { entries: [], steps: revealLines }
  const targets = new Set(animationTargets(slide).map(({ id }) => id))
  const entries: TimedAnimation[] = []
  const triggered: ElementAnimation[] = []
  let step = 1
  let nextClickStep = revealLines + 1
  let prior = { start: 0, end: 0 }
  for (const entry of slide.animations.slice(0, maxSlideAnimations)) {
    if (!validElementAnimation(entry) || !targets.has(entry.target)) continue
    if (entry.triggerObject !== undefined) {
      if (targets.has(entry.triggerObject)) triggered.push(entry)
      continue
    }
    if (entry.trigger === 'click') {
      step = nextClickStep++
      prior = { start: 0, end: 0 }
    }
    const start = (entry.trigger === 'with' ? prior.start : prior.end) + entry.delay
    prior = { start, end: entry.effect === 'appear' ? start : start + entry.duration }
    entries.push({ ...entry, step, ...prior })
  }
  return { entries, steps: Math.max(step, revealLines), ...(triggered.length && { triggered }) }
}

/** How long a step's animations run, in milliseconds. */
export function animationDuration({ entries }: AnimationTimeline, step: number): number {
  return Math.max(0, ...entries.filter(entry => entry.step === step).map(({ end }) => end))
}
