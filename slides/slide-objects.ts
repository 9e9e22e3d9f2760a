// The drawing of slides: single objects, whole pages, and the morph between two pages. Also the check of whole
// documents.
export { copiedSlideObject, copySlideObject } from './slide-objects/clipboard.ts'
export type { DrawingContext } from './slide-objects/context.ts'
export { validateSlideDocument } from './slide-objects/document-check.ts'
export { drawConnectorEnds, linePattern, lineWithEnds, strokeTableEdge } from './slide-objects/lines.ts'
export { type MorphPainter, prepareSlideMorph } from './slide-objects/morph.ts'
export { fittedPath, hasRectangularPath, path, rectangleCornerRadius } from './slide-objects/outlines.ts'
export { type DrawOptions, drawAuthoredSlide } from './slide-objects/page.ts'
export { drawBackground, drawCover, drawImportedBackground } from './slide-objects/page-background.ts'
export type { DrawnPage, ImageRegion, SlideCanvas, TextRegion } from './slide-objects/page-regions.ts'
export { measureRichBody, measureText, wrapText } from './slide-objects/page-text.ts'
export { drawObjects } from './slide-objects/painter.ts'
export { fitImportedTableRows } from './slide-objects/table-rows.ts'
