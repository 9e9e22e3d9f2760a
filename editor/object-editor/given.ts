// What the object editor is given, and what is selected in it.

import type { ObjectEditorOptions, ObjectSelection } from '../types.ts'

/**
 * Holds the options and the selection as state that the editor's modules share. The options are
 * undefined until giveObjectEditor has run, so no module may read them while it loads.
 */
export let options: Required<ObjectEditorOptions>

export const selection: ObjectSelection = { layers: new Set(), anchor: undefined, multiSelect: false, table: undefined }

export function giveObjectEditor(given: ObjectEditorOptions): void {
  const nothing = () => {}
  // Taken out first, because reportText falls back to it as well.
  const { report = nothing } = given
  options = {
    selectBase: nothing,
    editBase: nothing,
    baseMenu: nothing,
    insertImage: nothing,
    setBackground: nothing,
    editData: nothing,
    chooseShape: nothing,
    tableColors: () => [],
    tableSelectionChanged: nothing,
    menuChanged: nothing,
    // No letters count as selected unless the host remembers them.
    getLetters: () => undefined,
    setLetters: nothing,
    openText: nothing,
    finishText: nothing,
    report,
    reportText: report,
    beforeChange: nothing,
    ...given,
  }
}
