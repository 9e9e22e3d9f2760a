// What the page rail, the page commands and the canvas do for the other tools.

import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import type { PageTextField } from './inspector.ts'
import type { AnimationPanel, PreviewOptions } from './widgets.ts'

export interface RemovedPage {
  slide: Slide
  /** Counted from 0. */
  position: number
}

export interface GroupQuestion {
  title: string
  /** Of the button that answers. */
  action: string
  /** Of the field; without it the question asks for a confirmation. */
  label?: string
  value?: string
  /** Makes the field a choice. */
  options?: readonly (readonly [id: string, name: string])[]
  message?: string
  /** Takes the focus afterwards, if it can be seen. */
  anchor?: HTMLElement | null
}

export interface PageOperations {
  /** Shows the current page in every tool. */
  renderPage(focusPage?: boolean): void
  renderPageNavigation(focusPage?: boolean): void
  selectPage(position: number, focus?: boolean): void
  selectGroup(id: string): void
  /** Leaves the group's pages for the canvas. */
  editGroupPage(position?: number): void
  /** The page that was last chosen in the group, else its first. */
  storedGroupPage(id: string): Slide | undefined
  /**
   * Puts copies of the pages into the selected group, and makes the first of them current. Without a position they go
   * where the next ones belong. Fails with a message for the operator, and then nothing has changed.
   */
  insertPages(pages: readonly Slide[], after?: number): void
  /** The position of the page that the next one follows: the current one, or the last of those that came in with it. */
  pageBeforeNext(): number
  reorderGroup(group: SlideGroup, target: number): void
  canMovePage(offset: 1 | -1): boolean
  /** Settles document and view after any change of the groups. */
  finishGroupChange(current?: Slide): void
  movePageToGroup(page: Slide, groupId: string): void
  /** The selected group's button takes the focus. */
  focusGroup(): void
  /** Scrolls to the selected group and to the current page. */
  revealGroup(): void
  /** The typed name, the chosen id, true for a confirmation, or null. */
  askGroup(question: GroupQuestion): Promise<string | true | null>
  updatePageActions(): void
  updateRail(): void
  /** The title of the current page has changed. */
  syncPageLabel(): void
  /** The document goes: so do cards and rows, with the pictures of up to 500 pages. */
  forgetPageChoices(): void
  /** The card of the current page, if the cards show. */
  currentCard(): HTMLElement | undefined
}

export interface PageCommandOperations {
  createBlankPage(layout?: string): void
  /** The switch for lines one by one, and the buttons for the page's style. */
  syncPageCommands(slide: Slide): void
}

/** The small picture of a page. */
export interface PageThumbnail {
  readonly slide: Slide
  readonly canvas: HTMLCanvasElement
  /** Shows the page as it is now. */
  ready: boolean
  loading: boolean
  /** Goes up with every change of the page: a drawing begun before is then out of date. */
  version: number
}

/** The canvas of the editor, with the places of what was drawn on it. */
export type EditorCanvas = SlideCanvas & {
  /** The page that these places belong to: the current one may still be on its way. */
  slotsFor?: Slide
}

export interface CanvasOperations {
  /** After every change of the current page. */
  refreshPreview(): void
  pageThumbnail(slide: Slide): PageThumbnail
  /** Draws the page's thumbnail once it can be seen, if it is out of date. */
  watchThumbnail(slide: Slide): void
  /** The small picture of a group shows this page, its first. The element around it is marked `data-ready`. */
  showGroupPreview(slide: Slide, canvas: HTMLCanvasElement): void
  /** The cards and group rows are about to be made anew. */
  forgetThumbnails(): void
  /** The page looks different now: its thumbnail is drawn again. For other pages than the current one. */
  invalidateStyleThumbnail(slide: Slide): void
  /** The outline of the selected page text. */
  syncBaseSelection(): void
  syncEmptyPlaceholders(slide: Slide): void
  /** Shows the field for the title or the body in the inspector. */
  revealPageText(field: PageTextField): void
  /** The page's shape, and the players of its sound and films. */
  syncPageMedia(slide: Slide): void
  releaseEditorMedia(): void
  /** The cards take the place of the canvas: a drawing on the way is dropped, moving backgrounds stop. */
  hideCanvas(): void
  /** The editor closes: zoom, players, drawings and thumbnails end. */
  closeCanvas(): void
  previewAnimations(mode: 'elements' | 'page', options?: PreviewOptions): Promise<void>
  stopAnimationPreview(): void
  readonly animationPanel: AnimationPanel
}
