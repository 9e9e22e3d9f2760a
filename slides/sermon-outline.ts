// The order of a presentation: its steps and pages, and the pages that are made of a sermon's outline.
export * from './sermon-outline/counts.ts'
export { createSermonPages, parseSermonPoints } from './sermon-outline/outline.ts'
export { nextPresentationStep, presentationStep, slideAtStep } from './sermon-outline/steps.ts'
