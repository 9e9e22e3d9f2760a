// Presentation documents for the console and for the screens: their records, and their pages on a stage.

export * from '../common/deck-records.ts'
export { sha256Hex as sourceHash } from '../common/ui-actions.ts'
export { checkPresentation } from './presentations/check.ts'
export { renderSlideLinks } from './presentations/hotspots.ts'
export type { PresentationRenderOptions } from './presentations/options.ts'
export { recentDocumentIds, rememberDocument } from './presentations/recent-documents.ts'
export { listDocuments, mediaAt, readDeckDetails, readDetails, resolveSlideLink } from './presentations/records.ts'
export { syncPresentationAudio } from './presentations/sound.ts'
export { readStoredPage } from './presentations/stored-page.ts'
export { findNewestPage, learnPages, type NewestPage, newestDetails, pageKeys } from './presentations/versions.ts'
export { releasePresentation, renderPresentation } from './presentations/view.ts'
export * from './web-address.ts'
