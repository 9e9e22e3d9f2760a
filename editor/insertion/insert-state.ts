// What the pickers of content share.

import type { InsertState } from '../types.ts'
import { startingSelection } from './insert-choice.ts'

export const insertState: InsertState = {
  insertSelection: startingSelection(),
  insertLibrary: undefined,
  insertToCanvas: false,
}
