// Leads on within a text that is higher than the stage.

import { scoreTurn } from './score-turn.ts'
import { hiddenText, readStageScroll, scrollView, stageViewport } from './scroll-view.ts'
import { holdVerse, verseTurn } from './verse-turn.ts'

export function turnText(stage: HTMLElement, direction: 1 | -1): void {
  const viewport = stageViewport(stage)
  viewport?.scrollBy({ top: scoreTurn(viewport, direction) ?? verseTurn(viewport, direction) })
}

/** Fractions of the text's scroll range. */
export interface HeldPlace {
  from: number
  scroll: number
}

/**
 * Call it before the text is fitted to a place of another size, and what it answers afterwards: that tells where the
 * text stands then, if it is scrolled.
 */
export function holdText(stage: HTMLElement): () => HeldPlace | undefined {
  const view = scrollView(stage)
  const viewport = stageViewport(stage)
  const giveBack = viewport && !viewport.closest('.hymn-score') && holdVerse(viewport)
  if (!view || !giveBack) return () => undefined
  const from = view.progress
  return () => {
    giveBack()
    readStageScroll(stage, viewport)
    return viewport.scrollHeight > viewport.clientHeight ? { from, scroll: view.progress } : undefined
  }
}

/**
 * How many turns lead to the end of the text, if all are as long as the next one; 0 at the end. Of several screens the
 * one with the most can lead on without taking the others past lines that nobody has read there.
 */
export function turnsLeft(stage: HTMLElement): number {
  const viewport = stageViewport(stage)
  if (!viewport || hiddenText(stage).below <= 1) return 0
  const { scrollHeight, scrollTop, clientHeight } = viewport
  // Scores are alike on all screens: nobody has to look where they would be turned.
  return (
    (scrollHeight - scrollTop - clientHeight) /
    (viewport.closest('.hymn-score') ? clientHeight : verseTurn(viewport, 1))
  )
}
