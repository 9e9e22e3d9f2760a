// The console page as one module for tests: it has started once this module has run, and its shared state
// is at hand.
import { initializeI18n } from '../common/i18n.ts'
import { localState, storage } from '../common/storage.ts'

export { scripturePreviewState, updatePreview } from '../console/modes/scripture.ts'
export { setMode } from '../console/modes.ts'
export { showLiveSelection } from '../console/preview/follow.ts'
export { matchesLive } from '../console/preview/status.ts'
export { renderPreview } from '../console/preview.ts'
export { forgetRecentDocument, recentEntries, rememberRecent, restoreRecent } from '../console/recent.ts'
export { shell } from '../console/shell-state.ts'
export { setMonitorCollapsed, syncBoothLayout } from '../console/workbench.ts'
export { findContent } from '../console/workspaces/slide-content.ts'
export { screens } from '../output/screens.ts'
export { outputState } from '../output/state.ts'
export { resolveScriptureSnapshot } from '../scripture/bible-versions.ts'
export { choose, initializeScripture, panelState } from '../scripture/console.ts'
export { localState, storage }

initializeI18n(localState)
await import('../console/app.ts')
