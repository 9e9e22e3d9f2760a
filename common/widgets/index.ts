// The widgets that the console offers its workspaces. Those of the component kit come once it is loaded; who opens a
// place full of them loads `kit.ts` with it.

export { renderHymnAddActions } from './hymn-add-actions.ts'
export { renderHymnLibraryMenu } from './hymn-library-menu.ts'
export {
  enhanceSelect,
  enhanceTextColor,
  enhanceTimeInput,
  initializeSelects,
  renderRangeSelects,
  showConsoleSuccess,
} from './later.ts'
// The kit's widgets stand on these as well.
export * from './native.ts'
export { renderReminderBadge } from './reminder-badge.ts'
export { enhanceFileUpload } from './upload.ts'
export { initializeFileUploads } from './upload-scan.ts'
