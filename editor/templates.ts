// What a document and a page begin with: the templates, and the eight layouts.

import { setupTemplateChooser } from './templates/chooser.ts'
import { setupLayoutPicker } from './templates/layout-picker.ts'

export function setupTemplates(): void {
  setupTemplateChooser()
  setupLayoutPicker()
}
