// The order of a presentation: its steps and pages, and the pages that are made of a sermon's outline.
export { createSermonPages, parseSermonPoints, type SermonOutline } from './sermon-outline/outline.ts'
export {
  bodyRevealCount,
  nextPresentationStep,
  presentationStep,
  type RevealMetadata,
  revealMetadata,
  slideAtStep,
  slideRevealCount,
} from './sermon-outline/steps.ts'
