// What the inspector and the fields for a page's own text have in common.

import type { PageTextRun } from '../../slides/types.ts'

export type PageTextField = 'title' | 'body'
/** Whose style the format fields change: that of the page's own texts, or that of the selected object. */
export type FormatTarget = 'titleStyle' | 'bodyStyle' | 'elementStyle'
export type InspectorMode = 'text' | 'insert' | 'page' | 'object' | 'animation' | 'notes' | 'resource'
/** A place on the screen. */
export type ScreenPoint = Pick<MouseEvent, 'clientX' | 'clientY'>

/** The field for the page's body, with an undo of its own. */
export interface RichBody {
  load(runs: readonly PageTextRun[]): void
  selectedRuns(): PageTextRun[]
  /** False when no letters are selected there. */
  styleSelection(property: 'font' | 'color', value: string): boolean
}
