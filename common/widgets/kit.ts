// The widgets that stand on the component kit. It is big: the console starts without it, and what is first seen after a
// press loads it then.

export { renderConsoleInput, showConsoleSuccess } from './fields.tsx'
export { mountHymnCueFields } from './hymn-cue-fields.tsx'
export { mountOutputTools } from './output-tools.tsx'
export { renderRangeSelects } from './range-selects.tsx'
export { controlIcon } from './roots.tsx'
export { enhanceSelect } from './select.tsx'
export { initializeSelects } from './select-scan.ts'
export { enhanceTextColor } from './text-color.tsx'
export { kitLocales, kitTheme, languageTags } from './theme.ts'
export { enhanceTimeInput } from './time-input.tsx'
