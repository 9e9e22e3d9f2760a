// What the tests of the stage need of the program, as one module.
export { renderQuickPage } from '../stage/quick-page.ts'
export {
  fitStage,
  loadScore,
  outputCopy,
  readStageScroll,
  renderHymnStage,
  renderStage,
  saveStageScroll,
  stageViewport,
} from '../stage/stage.ts'
