// What a document and a page begin with: the templates, and the eight layouts.

import { createTemplateChooser } from './templates/chooser.ts'
import { type Editor, later, type TemplateOperations } from './types.ts'

export function createTemplates(editor: Editor): TemplateOperations {
  return {
    ...createTemplateChooser(editor),
    openLayoutPicker: later,
    closeLayoutPicker: later,
    syncLayoutCard: later,
  }
}
