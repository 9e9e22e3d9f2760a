// Clears a stage and puts the background of the next scene on it.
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
