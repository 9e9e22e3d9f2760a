// Draws text scenes on a stage: scripture, lyrics, scores, quick pages and black. The front door of the
// lyric model, too, which console and output pages share.

export * from '../hymns/lyric-elements.ts'
export * from '../hymns/lyrics.ts'
export * from '../hymns/scores.ts'
export * from '../scripture/verse-elements.ts'
export { outputChannelName } from './messages.ts'
export { fitStage } from './stage/fit.ts'
export { largestFit } from './stage/fit-lines.ts'
export { renderHymnStage } from './stage/hymn.ts'
export {
  clampScoreWidth,
  clampTextZoom,
  scoreWidths,
  textZooms,
} from './stage/limits.ts'
export { saveStageScroll } from './stage/live-record.ts'
export { prepareStage } from './stage/prepare.ts'
export { renderQuickPage } from './stage/quick-page.ts'
export { loadScore, type ScoreLoadOptions } from './stage/score-cache.ts'
export { renderStage, type StageOptions } from './stage/scripture.ts'
export { hiddenText, readStageScroll, stageViewport } from './stage/scroll-view.ts'
export { turnText } from './stage/turn-text.ts'
