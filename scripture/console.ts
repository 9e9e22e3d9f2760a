// The scripture panel of the console: what the start-up calls, in its order, and what the console's scripture
// mode is built from.

import { getLanguage } from '../common/i18n.ts'
import { readScriptureDisplay, setupScriptureAppearance } from './appearance.ts'
import { defaultBibleEdition } from './bible-versions.ts'
import { setupLibraryPane } from './library-pane.ts'
import { panelState } from './panel-state.ts'
import { setupPassageEdit } from './passage-edit.ts'
import { setupReadingPane } from './reading-pane.ts'
import { connectScripture, type ScriptureSurroundings } from './surroundings.ts'
import { setupSermonTopic } from './theme-passage.ts'
import { readComparisonChoice, setupTranslations } from './translations.ts'

export { openScriptureAppearance, scriptureDisplay } from './appearance.ts'
export { searchScripture, submitScriptureSearch } from './library-pane.ts'
export {
  choose,
  initializeScripture,
  openInitialScripture,
  restoreScriptureSelection,
  translationsRead,
} from './panel.ts'
export { panelState } from './panel-state.ts'
export { currentScreenRanges, saveDraftQueue, saveSameScreenDraft, setupPassageQueue } from './passage-queue.ts'
export { scriptureComparisonFor, withAppliedEditions } from './translations.ts'

/** Chooses the edition, reads the panel's preferences and wires the theme passage and the search's results. */
export function setupScripture(surroundings: ScriptureSurroundings): void {
  connectScripture(surroundings)
  panelState.bibleEdition = defaultBibleEdition(getLanguage())
  readScriptureDisplay()
  readComparisonChoice()
  setupSermonTopic()
  setupLibraryPane()
  setupReadingPane()
}

/** The dialogs of the preview: edited copy, appearance and translations. */
export function wireScriptureDialogs(): void {
  setupPassageEdit()
  setupScriptureAppearance()
  setupTranslations()
}
