// The fields of the selected object, the layer list, and the texts that don't fit their boxes.

import { later, type ObjectEditing, type ObjectPanel } from '../types.ts'

export function createObjectPanel(_editing: ObjectEditing): ObjectPanel {
  return { render: later, checkOverflow: later, syncTable: later }
}
