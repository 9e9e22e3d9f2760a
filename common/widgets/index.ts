// The console widgets that stand on the component kit: what the console page offers its workspaces.

export { renderConsoleButtons, renderConsoleInput, renderReminderBadge, showConsoleSuccess } from './buttons.tsx'
export { renderHymnLibraryMenu } from './hymn-library-menu.ts'
export { mountOutputTools } from './output-tools.tsx'
export { renderRangeSelects } from './range-selects.tsx'
export { controlIcon } from './roots.tsx'
export { enhanceSelect } from './select.tsx'
export { initializeSelects } from './select-scan.ts'
export { enhanceTextColor } from './text-color.tsx'
export { kitLocales, kitTheme, languageTags } from './theme.ts'
export { enhanceTimeInput } from './time-input.tsx'
export { enhanceFileUpload } from './upload.tsx'
export { initializeFileUploads } from './upload-scan.ts'
