// What the page text, the inspector with its command bar, and the object dialogs do for the other tools.

import type { TextRegion } from '../../slides/slide-objects.ts'
import type { AspectRatio, PageTextRun, Slide, SlideObject } from '../../slides/types.ts'
import type { TextRange } from './canvas-text.ts'
import type { ObjectEditor } from './objects.ts'
import type { TextChanges, TextLook } from './widgets.ts'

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

export interface PageTextOperations {
  readonly richBody: RichBody
  /** Selects a text of the page on the canvas, or without one the page itself. */
  selectBase(region?: Pick<TextRegion, 'field'>): void
  editBaseText(field: PageTextField, place?: ScreenPoint | TextRange): void
  openBaseMenu(region: TextRegion, point: ScreenPoint, editor?: HTMLTextAreaElement): void
  setFormatTarget(target: FormatTarget): void
  refreshFormatScope(): void
  syncTextFormat(selectionOnly?: boolean, selection?: readonly PageTextRun[]): void
  formatFloatingText(changes: TextChanges, options?: { whole?: boolean }): void
  /** How the title or body looks, or the letters selected in it. */
  pageTextLook(field: PageTextField): TextLook
  /** At most 16, those of the current page first. */
  usedSlideTextColors(): string[]
  /** Fills the four fields for title, body, layout and theme. */
  syncPageFields(slide: Slide): void
}

export interface InspectorOperations {
  readonly objectEditor: ObjectEditor
  showTools(mode: InspectorMode, element?: SlideObject): void
  /** The same from their top, also when the inspector was hidden. */
  openTools(mode: InspectorMode, element?: SlideObject): void
  setInspectorVisible(visible: boolean): void
  isInspectorVisible(): boolean
  revealInspectorSection(section: HTMLElement): void
  syncInspectorCommands(): void
  arrangeInsertCommands(): void
  /** The shape picker, for a new shape. */
  openPalette(anchor: HTMLButtonElement): void
  syncSpeakerNotes(): void
  closeSpeakerNotes(): void
  syncFloatingTools(element?: SlideObject): void
  positionFloatingTools(): void
  /** Asks the chosen screen for the shape of new documents. */
  recommendRatio(): Promise<void>
  recommendedRatio(): AspectRatio
  /** The shape of the open document, in its settings. */
  syncPageRatio(): void
  syncSlideSourceControls(slide: Slide): void
  /** The editor closes, and with it menus, pickers, floating tools, object dialog and notes. */
  closeInspectorTools(): void
}

export interface ObjectDialogOperations {
  openSlideData(object: SlideObject, insert?: boolean): void
  openPictureCrop(object: SlideObject): void
}
