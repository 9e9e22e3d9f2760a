// The title and body that every page has: written on the canvas or in their fields, and formatted.

import { $ } from '../common/ui-actions.ts'
import { createBaseSelection } from './page-text/base-selection.ts'
import { createCanvasEditing } from './page-text/canvas-editing.ts'
import { createFormatFields } from './page-text/format-fields.ts'
import { createFormatState } from './page-text/format-state.ts'
import { createFormatting } from './page-text/formatting.ts'
import { createPageFields } from './page-text/page-fields.ts'
import { setupRichBody } from './page-text/rich-body.ts'
import { createTextMenu } from './page-text/text-menu.ts'
import { usedColors } from './page-text/used-colors.ts'
import type { Editor, PageTextOperations } from './types.ts'

export { fullColor } from './page-text/body-runs.ts'
export { includeSlideFont, populateSlideFonts } from './page-text/fonts.ts'

export function createPageText(editor: Editor): PageTextOperations {
  const { session } = editor
  const fields = createFormatFields()
  const richBody = setupRichBody($('#slide-body'), $('#slide-rich-inline'), $('#slide-inspector-text-status'), () =>
    editor.operations.refreshFormatScope(),
  )
  return {
    richBody,
    ...createBaseSelection(editor),
    ...createCanvasEditing(editor),
    ...createTextMenu(editor),
    ...createFormatState(editor, fields),
    ...createFormatting(editor, fields),
    // After the field for the body, which first keeps its own steps.
    ...createPageFields(editor),
    usedSlideTextColors: () => (session.model ? usedColors(session.model, session.slide()) : []),
  }
}
