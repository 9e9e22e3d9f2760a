// What the tools of the slide editor share.

import type { SaveDocument, SlideEditorOptions } from './surroundings.ts'

export type * from './types/canvas-text.ts'
export type * from './types/content.ts'
export type * from './types/inspector.ts'
export type * from './types/objects.ts'
export type * from './types/pages.ts'
export type * from './types/session.ts'
export type * from './types/widgets.ts'

export interface EditorOptions extends SlideEditorOptions {
  save: SaveDocument
}
