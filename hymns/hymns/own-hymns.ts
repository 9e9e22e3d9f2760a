// The dialogs of personal hymns: adding, renaming and deleting one.
import type { HymnArea, HymnCalls } from './area.ts'

export function setupOwnHymns(_area: HymnArea): Pick<HymnCalls, 'showCustomForm' | 'confirmDeletion'> {
  return { showCustomForm() {}, confirmDeletion() {} }
}
