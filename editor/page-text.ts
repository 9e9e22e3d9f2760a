// The title and body that every page has: written on the canvas or in their fields, and formatted.

import { type Editor, later, type PageTextOperations } from './types.ts'

export { prepareSlideImage } from './page-text/picture-file.ts'

export function createPageText(_editor: Editor): PageTextOperations {
  return {
    richBody: { load: later, selectedRuns: later, styleSelection: later },
    selectBase: later,
    editBaseText: later,
    openBaseMenu: later,
    setFormatTarget: later,
    refreshFormatScope: later,
    syncTextFormat: later,
    formatFloatingText: later,
    usedSlideTextColors: () => [],
    syncPageFields: later,
  }
}
