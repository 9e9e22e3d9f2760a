// What the tests of presentation pages need of the program, as one module.
export { storage } from '../common/storage.ts'
export { setupDraftPreview } from '../presentations/console/draft-preview.ts'
export {
  checkPresentation,
  findNewestPage,
  releasePresentation,
  renderPresentation,
  syncPresentationAudio,
} from '../presentations/pages.ts'
