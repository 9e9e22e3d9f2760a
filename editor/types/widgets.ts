// The self-contained tools: they know only these callbacks, never the session.

import type { CatalogItem } from '../../slides/slide-shapes.ts'
import type { Slide, TableData, TableMerge, TextFields, TextStyle } from '../../slides/types.ts'

type VerticalAlign = NonNullable<TextFields['verticalAlign']>

/** An empty text removes the property. */
export type TextChanges = { [Key in keyof TextStyle]?: TextStyle[Key] | '' } & { verticalAlign?: VerticalAlign | '' }

/** How the selected text looks, whatever sets it. */
export interface TextLook extends TextStyle {
  verticalAlign?: VerticalAlign
  /** The title or body of the page, whose limits differ. */
  isPageText?: boolean
}

/** A bar among the floating tools. */
interface FloatingBar {
  readonly bar: HTMLElement
  /** Closes its popovers. */
  close(): void
  /** Places its open popovers again. */
  reposition(): void
}

export interface FormatToolbarOptions {
  /** `whole` asks for the whole text even when letters are selected. */
  apply(changes: TextChanges, options?: { whole?: boolean }): void
  populateFonts(select: HTMLSelectElement): void
  includeFont(select: HTMLSelectElement, value: string): void
  getColors(): string[]
}

export interface FormatToolbar extends FloatingBar {
  sync(look: TextLook): void
}

export interface ShapeLibrary {
  readonly panel: HTMLElement
  open(source: HTMLButtonElement, options: { selected?: string; choose(shape: CatalogItem): void }): void
}

export interface TableSizePicker {
  readonly menu: HTMLElement
  open(source: HTMLButtonElement, insertTable: (rows: number, columns: number) => void): void
}

/** Both are missing unless a single table is selected; without chosen cells there is no range. */
export interface TableReading {
  data?: TableData
  range?: TableMerge
}
export type TableChange = (data: TableData, range?: TableMerge) => void

export interface TableToolOptions {
  read(): TableReading
  /** Runs the change as one step; nothing happens on a locked table or while the editor is busy. */
  mutate(change: TableChange): void
  getColors(): string[]
}

export interface TableInspector {
  readonly section: HTMLElement
  sync(): void
}

export interface TableToolbarOptions extends TableToolOptions {
  edit(): void
  showInspector(): void
}

export interface TableToolbar extends FloatingBar {
  sync(): void
}

export interface PreviewOptions {
  /** Shows this step alone. */
  step?: number
  /** False shows where the step ends. */
  animate?: boolean
  /** Called when the picture is clicked. */
  advance?(): void
}

export interface AnimationPanelOptions {
  getSlide(): Slide | undefined
  getSlides(): readonly Slide[]
  /** An object's id, or `base:` and the selected page text. */
  getSelection(): string | undefined
  /** One step; nothing happens while the editor is busy. */
  mutate(change: () => void): void
  /** Ends with the preview. */
  play(mode: 'elements' | 'page', options?: PreviewOptions): Promise<void>
  stop(): void
}

export interface AnimationPanel {
  refresh(): void
  stopPreview(): void
  dismiss(): void
}
