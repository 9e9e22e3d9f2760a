// The dialogs for the numbers of a table or chart, and for the crop of a picture.

import { type Editor, later, type ObjectDialogOperations } from './types.ts'

export function createObjectDialogs(_editor: Editor): ObjectDialogOperations {
  return { showObjectDialog: later, openSlideData: later, openPictureCrop: later }
}
