// What a document and a page begin with: the templates, and the eight layouts.

import { type Editor, later, type TemplateOperations } from './types.ts'

export function createTemplates(_editor: Editor): TemplateOperations {
  return { choose: later, openLayoutPicker: later, closeLayoutPicker: later, syncLayoutCard: later }
}
