// Movement on slides: its vocabulary, the steps and times of a page's animations, what each moment looks
// like, and the players for canvases and page changes.
export {
  type AnimationState,
  type AnimationStates,
  elementAnimationFrame,
  elementTransform,
  transformAnimatedElement,
} from './slide-animation/frame.ts'
export {
  type CanvasAnimation,
  type CanvasPainter,
  createPictureCache,
  type PictureCache,
  type PictureDecoder,
  playCanvasAnimation,
} from './slide-animation/player.ts'
export * from './slide-animation/timeline.ts'
export { animatePageTransition } from './slide-animation/transitions.ts'
export {
  animationDirections,
  animationTriggers,
  directionalElementEffect,
  directionalPageEffect,
  elementEffects,
  maxSlideAnimations,
  pageEffects,
  validElementAnimation,
  validPageTransition,
} from './slide-animation/vocabulary.ts'
