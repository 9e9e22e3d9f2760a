// The contract of the slide editor: the one record that every tool is given, and what each tool does for the others.

import type { SaveDocument, SlideEditorOptions } from './surroundings.ts'
import type {
  BackgroundOperations,
  DeckSettingsOperations,
  InsertionOperations,
  PictureOperations,
  TemplateOperations,
} from './types/content.ts'
import type { InspectorOperations, ObjectDialogOperations, PageTextOperations } from './types/inspector.ts'
import type { CanvasOperations, PageCommandOperations } from './types/pages.ts'
import type { EditorSession, OpeningOperations, SessionOperations } from './types/session.ts'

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

/** Whole by type: a tool that is missing is a type error in `setupSlideEditor`. */
export type EditorOperations = SessionOperations &
  OpeningOperations &
  PageCommandOperations &
  CanvasOperations &
  PageTextOperations &
  InspectorOperations &
  ObjectDialogOperations &
  TemplateOperations &
  DeckSettingsOperations &
  BackgroundOperations &
  PictureOperations &
  InsertionOperations

export interface Editor {
  readonly options: EditorOptions
  readonly session: EditorSession
  /** What the tools do for one another. Nobody may call one while the editor is being set up. */
  readonly operations: EditorOperations
}
