// The console page as one module for tests: it has started once this module has run, and its shared state
// is at hand.
import { initializeI18n } from '../common/i18n.ts'
import { localState } from '../common/storage.ts'

export { operations } from '../console/operations.ts'
export { shell } from '../console/shell-state.ts'
export { localState }

initializeI18n(localState)
await import('../console/app.ts')
