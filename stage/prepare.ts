// What scenes of text begin with: an empty stage with its background, and the operator's colours and font.

import type { TextAppearance } from '../common/frames/text-appearance.ts'
import { projectionFont } from '../common/projection-text-style.ts'
import { createStagePattern, stagePatterns } from '../common/stage-patterns.ts'

/** True when content may follow: the stage is neither black nor empty. */
export function prepareStage(stage: HTMLElement, black: boolean, hasContent: boolean, pattern?: string): boolean {
  stage.replaceChildren()
  stage.classList.toggle('is-black', black)
  delete stage.dataset.pattern
  if (black || !hasContent) return false
  const names = Object.keys(stagePatterns)
  const name = names.find(known => known === pattern) ?? names[0]!
  stage.dataset.pattern = name
  stage.append(createStagePattern(name))
  return true
}

export function applyTextAppearance(frame: HTMLElement, appearance: TextAppearance): void {
  const { background, color, titleColor, sectionColor, font } = appearance
  frame.dataset.textAppearance = ''
  if (background) {
    frame.dataset.textBackground = ''
    frame.style.setProperty('--projection-text-bg', background)
  }
  frame.style.setProperty('--projection-text-title', titleColor)
  frame.style.setProperty('--projection-text-body', color)
  frame.style.setProperty('--projection-text-section', sectionColor ?? titleColor)
  frame.style.fontFamily = projectionFont(font)
}
