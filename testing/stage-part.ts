// What the tests of the stage need of the program, as one module.
export { renderQuickPage } from '../stage/quick-page.ts'
export {
  fitStage,
  hiddenText,
  holdText,
  loadScore,
  outputCopy,
  readStageScroll,
  renderHymnStage,
  renderStage,
  saveStageScroll,
  stageViewport,
  turnsLeft,
  turnText,
} from '../stage/stage.ts'
