// The title and body that every page has: written on the canvas or in their fields, and formatted.

import { setupCanvasEditing } from './page-text/canvas-editing.ts'
import { createFormatFields } from './page-text/format-fields.ts'
import { refreshFormatScope, setupFormatState } from './page-text/format-state.ts'
import { setupFormatting } from './page-text/formatting.ts'
import { setupPageFields } from './page-text/page-fields.ts'
import { setupPageBody } from './page-text/rich-body.ts'

export function setupPageText(): void {
  const fields = createFormatFields()
  setupFormatState(fields)
  setupPageBody(refreshFormatScope)
  setupCanvasEditing()
  setupFormatting(fields)
  // After the field for the body, which first keeps its own steps.
  setupPageFields()
}
