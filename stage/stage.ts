// Draws content on a stage, and knows each kind of it (`kinds/`). The front door of the lyric model, too, which console
// and output pages share.

export { randomStagePattern } from '../common/stage-patterns.ts'
export { liveKey, readLocal } from '../common/storage.ts'
export * from '../hymns/lyric-elements.ts'
export * from '../hymns/lyrics.ts'
export * from '../hymns/records.ts'
export * from '../hymns/same-song.ts'
export * from '../hymns/scores.ts'
export * from '../scripture/panel-state.ts'
export * from '../scripture/verse-elements.ts'
export { fitStage } from './fit.ts'
export { largestFit } from './fit-lines.ts'
export { renderHymnStage } from './hymn.ts'
export { checkScorePages } from './kinds/hymn.ts'
export {
  checkReadinessItem,
  drawFrame,
  frameLabel,
  isScrolled,
  outputCopy,
  releaseStage,
  standsOn,
  whenWordsChange,
} from './kinds/index.ts'
export type { RoleText } from './kinds/kind.ts'
export {
  clampScoreWidth,
  clampTextZoom,
  scoreWidths,
  textZooms,
} from './limits.ts'
export { readSpeakerNotes } from './page-words.ts'
export { prepareStage } from './prepare.ts'
export { renderQuickPage } from './quick-page.ts'
export { loadScore } from './score-cache.ts'
export { renderStage } from './scripture.ts'
export { hiddenText, readStageScroll, saveStageScroll, stageProgress, stageViewport } from './scroll-view.ts'
