// Moving through a presentation: which step or page comes next, and what a page looks like at each step.
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { runsInSelection, validBodyRuns } from '../slide-text.ts'
import type { Slide, SteppedSlide } from '../types.ts'
import { bodyRevealCount } from './counts.ts'

/**
 * A greater count is not cut down to this: the page then counts as having one step.
 */
const maxSteps = 500

/**
 * A missing, fractional or NaN step becomes 1. With a count of 3, step 7 becomes 3 and step 0
 * becomes 1.
 */
function withinSteps(step: number | undefined, count: number): number {
  return Number.isSafeInteger(step) ? Math.min(Math.max(step!, 1), count) : 1
}

export function presentationStep(state: PresentationFrame): { step: number; count: number } {
  const known = state.revealCounts?.[state.page - 1]
  const count = known !== undefined && Number.isSafeInteger(known) && known >= 2 && known <= maxSteps ? known : 1
  return { step: withinSteps(state.step, count), count }
}

/** The next or previous step: within the page first, then on the neighbouring page that is not hidden. */
export function nextPresentationStep(
  state: PresentationFrame | undefined,
  direction: 1 | -1,
): PresentationFrame | undefined {
  if (!state || (direction !== 1 && direction !== -1)) return undefined
  const { step, count } = presentationStep(state)
  if (direction === 1 ? step < count : step > 1) return { ...state, step: step + direction }

  const { showPages, hiddenPages } = state
  const inShow = showPages?.includes(state.page) ? showPages : undefined
  // A show may hold a page twice, so the stored position counts as long as it points at the
  // current page; otherwise the first place of the page is taken. Outside a show, the position is
  // the page number itself.
  let position = inShow
    ? inShow[state.showPosition ?? -1] === state.page
      ? state.showPosition!
      : inShow.indexOf(state.page)
    : state.page
  let page: number | undefined
  do {
    // In a show, running past either end gives undefined and stops the search; page numbers are
    // checked against the range afterwards.
    position += direction
    page = inShow ? inShow[position] : position
  } while (page !== undefined && hiddenPages?.includes(page))
  if (page === undefined || !Number.isInteger(page) || page < 1 || page > state.pages) return undefined

  // These fields belong to the page that is left.
  const {
    mediaIndex: _index,
    mediaPlaying: _playing,
    mediaTriggered: _triggered,
    mediaTime: _time,
    mediaStartedAt: _startedAt,
    activeAnimationTriggers: _triggers,
    ...kept
  } = state
  const next: PresentationFrame = { ...kept, page, step: 1, ...(inShow && { showPosition: position }) }
  // Going back lands on the last step, counted for the new page.
  return direction === 1 ? next : { ...next, step: presentationStep(next).count }
}

/** The slide as it is shown at a step; the slide itself when nothing on it changes. */
export function slideAtStep(
  slide: Slide,
  step: number | undefined,
  activeAnimationTriggers?: readonly string[],
): SteppedSlide {
  // Not capped by the body's lines, because clicked animations go on after the last of them.
  const animationStep = Number.isSafeInteger(step) ? Math.max(1, step!) : 1
  const stepped = slide.animations?.length ? { ...slide, animationStep, activeAnimationTriggers } : slide
  const count = bodyRevealCount(slide)
  if (count < 2) return stepped

  const lines = slide.body.split('\n')
  let left = withinSteps(step, count)
  // Only lines with text use up a step. For 一, an empty line and 二, step 2 stops at index 2 and
  // keeps the empty line.
  const last = lines.findIndex(line => line.trim() && --left === 0)
  const visibleBody = lines.slice(0, last + 1).join('\n')
  const runs = validBodyRuns(slide)
  if (!runs) return { ...stepped, visibleBody }
  return { ...stepped, visibleBody, visibleBodyRuns: runsInSelection(runs, { start: 0, end: visibleBody.length }) }
}
