// The scripture panel of the console: what `console/app` calls at start-up, in its order, and the
// operations that the other areas call.

import { getLanguage } from '../common/i18n.ts'
import type { ConsoleOperations } from '../console/operations.ts'
import { shell } from '../console/shell-state.ts'
import { readScriptureDisplay, scriptureDisplay, setupScriptureAppearance } from './appearance.ts'
import { defaultBibleEdition, resolveScriptureSnapshot } from './bible-versions.ts'
import { renderLibrary, renderSearch, wireResultKeys } from './library-pane.ts'
import { choose, initializeScripture, openInitialScripture, restoreScriptureSelection } from './panel.ts'
import { setupPassageEdit } from './passage-edit.ts'
import { renderReading } from './reading-pane.ts'
import { keepSermonScroll, renderSermonShortcuts, setupSermonTopic } from './theme-passage.ts'
import { readComparisonChoice, scriptureComparisonFor, setupTranslations } from './translations.ts'

export { submitScriptureSearch } from './library-pane.ts'
export { initializeScripture } from './panel.ts'

export const scriptureOperations: Partial<ConsoleOperations> = {
  initializeScripture,
  choose,
  renderLibrary,
  renderReading,
  renderSearch,
  restoreScriptureSelection,
  openInitialScripture,
  renderSermonShortcuts,
  keepSermonScroll,
  scriptureComparisonFor,
  resolveScriptureSnapshot,
  scriptureDisplay,
}

/** Chooses the edition, reads the panel's preferences and wires the theme passage and the search's results. */
export function readScriptureState(): void {
  shell.bibleEdition = defaultBibleEdition(getLanguage())
  readScriptureDisplay()
  readComparisonChoice()
  setupSermonTopic()
  wireResultKeys()
}

/** The dialogs of the preview: edited copy, appearance and translations. */
export function wireScriptureDialogs(): void {
  setupPassageEdit()
  setupScriptureAppearance()
  setupTranslations()
}
