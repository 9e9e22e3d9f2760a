// Leads on within a text that is higher than the stage.

import { scoreTurn } from './score-turn.ts'
import { stageViewport } from './scroll-view.ts'
import { verseTurn } from './verse-turn.ts'

export function turnText(stage: HTMLElement, direction: 1 | -1): void {
  const viewport = stageViewport(stage)
  viewport?.scrollBy({ top: scoreTurn(viewport, direction) ?? verseTurn(viewport, direction) })
}
