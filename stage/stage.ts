// Draws text scenes on a stage: scripture, lyrics, scores, quick pages and black. The front door of the
// lyric model, too, which console and output pages share.

export * from '../hymns/lyric-elements.ts'
export * from '../hymns/lyrics.ts'
export * from '../hymns/scores.ts'
export * from '../scripture/verse-elements.ts'
export { fitStage } from './fit.ts'
export { largestFit } from './fit-lines.ts'
export { renderHymnStage } from './hymn.ts'
export {
  clampScoreWidth,
  clampTextZoom,
  scoreWidths,
  textZooms,
} from './limits.ts'
export { saveStageScroll } from './live-record.ts'
export { prepareStage } from './prepare.ts'
export { renderQuickPage } from './quick-page.ts'
export { loadScore, type ScoreLoadOptions } from './score-cache.ts'
export { renderStage, type StageOptions } from './scripture.ts'
export { hiddenText, readStageScroll, stageViewport } from './scroll-view.ts'
export { turnText } from './turn-text.ts'
