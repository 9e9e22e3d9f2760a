// What the tests of the stage need of the program, as one module.
export {
  fitStage,
  hiddenText,
  holdText,
  loadScore,
  outputCopy,
  readStageScroll,
  renderHymnStage,
  renderQuickPage,
  renderStage,
  saveStageScroll,
  stageViewport,
  turnsLeft,
  turnText,
} from '../stage/stage.ts'
