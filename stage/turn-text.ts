// Leads on within a text that is higher than the stage.

import { scoreTurn } from './score-turn.ts'
import { stageViewport } from './scroll-view.ts'

/** What stood at the edge stays in sight. */
const turnShare = 0.72

export function turnText(stage: HTMLElement, direction: 1 | -1): void {
  const viewport = stageViewport(stage)
  viewport?.scrollBy({ top: scoreTurn(viewport, direction) ?? direction * turnShare * viewport.clientHeight })
}
