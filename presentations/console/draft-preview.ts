// Plays the pages that are open in the slide editor as they would run on the screens, in a dialog.

import type { DraftPreview } from '../../editor/surroundings.ts'

export function setupDraftPreview(): DraftPreview {
  return { open() {}, close() {} }
}
