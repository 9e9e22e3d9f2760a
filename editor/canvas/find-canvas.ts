// The canvas that shows the current page.

import { $ } from '../../common/ui-actions.ts'
import type { EditorCanvas } from '../types.ts'

export const findCanvas = (): EditorCanvas => $<EditorCanvas>('#slide-editor-preview')
