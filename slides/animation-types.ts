// The two records of movement that a page stores.

export type AnimationPhase = 'enter' | 'emphasis' | 'exit'
export type AnimationTrigger = 'click' | 'with' | 'after'
export type AnimationDirection = 'r' | 'l' | 'u' | 'd'
export type ElementEffect = 'appear' | 'fade' | 'fly' | 'float' | 'zoom' | 'wipe' | 'spin' | 'pulse' | 'sway'

export interface ElementAnimation {
  id: string
  /** An object's id, or `base:title`, `base:body` or `base:image`. */
  target: string
  phase: AnimationPhase
  effect: ElementEffect
  trigger: AnimationTrigger
  direction: AnimationDirection
  /** Milliseconds, like `delay`. */
  duration: number
  delay: number
  /** The object whose click plays this entry. */
  triggerObject?: string
}

export type PageEffect = 'fade' | 'black' | 'wipe' | 'cover' | 'push' | 'reveal' | 'zoom' | 'morph'

export interface PageTransition {
  type: PageEffect
  milliseconds: number
  /** Absent counts as `l`. */
  direction?: AnimationDirection
}
