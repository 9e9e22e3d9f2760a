// What a document and a page begin with: the templates, and the eight layouts.

import { createTemplateChooser } from './templates/chooser.ts'
import { createLayoutCard } from './templates/layout-card.ts'
import { createLayoutExamples } from './templates/layout-examples.ts'
import { createLayoutPicker } from './templates/layout-picker.ts'
import type { Editor, TemplateOperations } from './types.ts'

export function createTemplates(editor: Editor): TemplateOperations {
  const layoutsFor = createLayoutExamples()
  return {
    ...createTemplateChooser(editor),
    ...createLayoutPicker(editor, layoutsFor),
    ...createLayoutCard(editor, layoutsFor),
  }
}
