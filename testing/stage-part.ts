// What the tests of the stage need of the program, as one module.
export {
  fitStage,
  hiddenText,
  loadScore,
  outputCopy,
  readStageScroll,
  renderHymnStage,
  renderQuickPage,
  renderStage,
  saveStageScroll,
  stageViewport,
} from '../stage/stage.ts'
