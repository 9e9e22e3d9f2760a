// Text on slides: its runs, its layout in lines, and whether and how it fits its box.
export { characterEnds, startsRightToLeft } from './slide-text/characters.ts'
export { coversWords, importedLineBoxes, importedTextCollisions } from './slide-text/collisions.ts'
export { fitImportedTextAbove, fittedObjectText, objectTextOverflow } from './slide-text/fitting.ts'
export { drawLetters } from './slide-text/letters.ts'
export { createLineFlow, type LineRun, type TextLine } from './slide-text/line-flow.ts'
export { textLines } from './slide-text/lines.ts'
export { type LinkContext, recordTextLink, type SlideLinkRegion } from './slide-text/links.ts'
export { isVerticalLayout, measureObjectText } from './slide-text/measure.ts'
export { createTextMemory } from './slide-text/memory.ts'
export {
  clearImportedListMarkers,
  listMarker,
  objectListStyle,
  objectTextRuns,
  writeObjectRuns,
  writeObjectText,
} from './slide-text/object-runs.ts'
export { cleanRun, richFont, validBodyRuns, validTextRuns } from './slide-text/page-runs.ts'
export { type PlacedLine, positionedTextLines, rotatedTextFrame, shareBefore } from './slide-text/place.ts'
export { formatTextRange, joinRuns, replaceTextRuns, runsInSelection } from './slide-text/runs.ts'
export { scaleObjectText } from './slide-text/scale.ts'
export { defaultTextStyle, raisedMiddle, type TextBox, type TextContext } from './slide-text/text-style.ts'
export { drawVerticalText, type VerticalLayout, verticalTextColumns } from './slide-text/vertical.ts'
