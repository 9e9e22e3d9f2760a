// The settings of the whole document beside its name, and the clicks on the tool tabs.

import { type DeckSettingsOperations, type Editor, later } from './types.ts'

export function createDeckSettings(_editor: Editor): DeckSettingsOperations {
  return { syncDeckSettings: later, closeDeckSettings: later }
}
