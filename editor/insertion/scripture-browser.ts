// The books, chapters and verses of a passage that becomes a page.

import { renderRangeSelects } from '../../common/widgets/index.ts'
import type { Editor, InsertState, ScriptureChoice } from '../types.ts'

/** The answer draws the browser anew in the host. */
export function createScriptureBrowser(
  _editor: Editor,
  _state: InsertState,
  host: HTMLElement,
): (choice: ScriptureChoice) => void {
  return choice => renderRangeSelects(host, choice.fields, { compact: true })
}
