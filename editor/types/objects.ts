// The object editor: what it is given, what it does, and what is selected in it.

import type { TextRegion } from '../../slides/slide-objects.ts'
import type { CatalogItem } from '../../slides/slide-shapes.ts'
import type { Slide, SlideObject, TableMerge } from '../../slides/types.ts'
import type { CanvasText, SelectedLetters, TextRange } from './canvas-text.ts'
import type { ScreenPoint } from './inspector.ts'

interface SelectionSource {
  /** The selection was made in the layer list. */
  fromLayers: boolean
  /** More than one object is selected. */
  multiple: boolean
}

export interface ObjectEditorOptions {
  /** The section of the inspector that the panel half fills. */
  container: HTMLElement
  canvas: HTMLCanvasElement
  getSlide(): Slide | undefined
  isBusy(): boolean
  /** At every step of a change. */
  changed(): void
  selected(element: SlideObject | undefined, source: SelectionSource): void
  /** A press that hits no object: the page text there, or nothing. */
  selectBase?(region?: TextRegion): void
  editBase?(region: TextRegion, event: ScreenPoint): void
  baseMenu?(region: TextRegion, event: ScreenPoint): void
  insertImage?(file: File): void
  setBackground?(element: SlideObject): void
  editData?(element: SlideObject): void
  chooseShape?(anchor: HTMLButtonElement, selected: string, choose: (shape: CatalogItem) => void): void
  tableColors?(): string[]
  tableSelectionChanged?(): void
  menuChanged?(open: boolean): void
  getLetters?(): SelectedLetters | undefined
  setLetters?(letters?: SelectedLetters): void
  /** Writes on the canvas, until `finishText` or the operator ends it. */
  openText?(text: CanvasText, place?: ScreenPoint | TextRange): void
  finishText?(): void
  report?(message: string): void
  reportText?(message: string): void
  /** Records a step. Rests while a pointer is held down, so a field may call it at every event of a drag. */
  beforeChange?(): void
}

export interface MenuEntry {
  label: string
  action(): void
  icon?: string
  disabled?: boolean
  /** An attached text field keeps the focus when the entry runs. */
  keepEditing?: boolean
}
export type MenuItem = MenuEntry | 'separator'

export interface MenuOptions {
  /** A text field that keeps the focus while the menu is open. */
  editor?: HTMLTextAreaElement
  name?: string
  /** Outlined on the canvas. */
  region?: TextRegion
  /** Takes the focus afterwards; the canvas without it. */
  anchor?: HTMLElement
  /** What lies under the pointer, front to back. */
  overlapping?: readonly SlideObject[]
}

export interface TableCellPoint {
  row: number
  column: number
}

export interface ObjectSelection {
  /** The selected ids, in the order in which they were added. */
  layers: Set<string>
  /** From here Shift selects a range in the layer list. */
  anchor: string | undefined
  multiSelect: boolean
  table: { anchor: TableCellPoint; point: TableCellPoint; range: TableMerge } | undefined
}

export type LayerAction = 'up' | 'down' | 'front' | 'back'
