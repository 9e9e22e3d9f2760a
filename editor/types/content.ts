// What templates, settings, backgrounds, pictures and inserted content do for the other tools.

import type { RangeSelectField } from '../../common/widgets/range-selects.tsx'
import type { SongCatalog, SongMaterial } from '../../hymns/hymns.ts'
import type { backgroundKeys, SlideStyle } from '../../slides/slide-style.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'
import type { Content } from '../surroundings.ts'

export type { BookContent, ContentKind, ContentMatch, PassageMatch } from '../surroundings.ts'

/** Files in it are those of the page. */
export type PageBackground = Partial<Pick<Slide, (typeof backgroundKeys)[number]>>

export interface BackgroundChange {
  slide: Slide
  before: PageBackground
  after: PageBackground
}

export interface StyleChange {
  slide: Slide
  before: SlideStyle
  after: SlideStyle
}

export interface TemplateOperations {
  /** Opens the templates for a new document. */
  choose(): void
  closeLayoutPicker(): void
  syncLayoutCard(slide: Slide): void
}

export interface DeckSettingsOperations {
  /** The way to the speaker's name shows on the first page of a document, and only where the page shows the name. */
  syncDeckSettings(slide: Slide): void
  closeDeckSettings(): void
}

export type BackgroundTab = 'solid' | 'image' | 'motion'

export interface BackgroundOperations {
  syncBackground(): void
  showBackgroundTab(tab: BackgroundTab): void
  backgroundTabFor(slide: Slide): BackgroundTab
  /** A document opens: the tab for its page, no search, no messages. */
  resetBackgroundPanel(slide: Slide): void
  /** The background is chosen in another way: what still loads is dropped, and its message goes. */
  supersedeBackground(): void
  /** Only when the panel shows them. */
  loadMotionList(): void
  /** The temporary address of the picture in the summary; without a picture the last one is released. */
  backgroundPreviewSource(picture?: Blob): string | undefined
}

/** A picture object on the canvas, the picture of the layout, or the background. */
export type PictureRole = 'image' | 'layoutImage' | 'backgroundImage'

export interface PictureOperations {
  importSlideAsset(file: File | undefined, role: PictureRole, focusTarget?: HTMLElement): Promise<void>
  /** Makes a picture object the page's background. */
  setBackground(element: SlideObject): void
  /** The commands for the page's own picture. */
  syncPagePicture(slide: Slide): void
}

/** The passage and the song that were chosen last. */
export interface InsertSelection {
  book: string | undefined
  chapter: number | undefined
  verse: number | undefined
  endChapter: number | undefined
  endVerse: number | undefined
  hymnBook: string | undefined
  song: string | undefined
}

export type ContentLibrary =
  ({ kind: 'scripture' } & Content['scripture']['library']) | ({ kind: SongMaterial } & SongCatalog)

interface Choice {
  title: string
  /** How many pages it makes. */
  pages: number
  fields: RangeSelectField[]
}
export interface ScriptureChoice extends Choice {
  kind: 'scripture'
  query: Content['scripture']['query']
  verseCount: number
  excerpt: string
}
export interface SongChoice extends Choice {
  kind: SongMaterial
  query: Content[SongMaterial]['query']
}
export type InsertChoice = ScriptureChoice | SongChoice

/** What the pickers of content share. Whoever changes the selection calls `renderInsertPicker` afterwards. */
export interface InsertState {
  /** Outlives the document. `insertChoice` fills its gaps with the first value that there is. */
  insertSelection: InsertSelection
  /** What can be chosen; nothing while it loads. */
  insertLibrary: ContentLibrary | undefined
  /** The content becomes text on the current page, and is chosen in the inspector. */
  insertToCanvas: boolean
}

/** Finds a passage for the canvas: nothing is chosen until the operator has picked one there. */
export interface CanvasScripturePicker {
  readonly search: HTMLInputElement
  hasSelection(): boolean
  update(choice: ScriptureChoice | undefined): void
  dispose(): void
}

/** A page that is to be inserted: it takes the rest from the current page. */
export type IncomingPage = Pick<Slide, 'title' | 'body'> & Partial<Slide>
/** Tells the operator how far a long insertion is. */
type InsertProgress = (done: number, all: number) => void
/** Pages, or how to get them. */
export type IncomingPages = readonly IncomingPage[] | ((progress: InsertProgress) => Promise<readonly IncomingPage[]>)

export interface InsertionOperations {
  showDeckAdd(): void
  closeDeckAdd(focus?: boolean): void
  /** Scripture or lyrics for the canvas, in the inspector. */
  openResource(kind: 'scripture' | 'lyrics'): void
  /** Gives the focus to what opened the panel, unless told not to. */
  closeInsertPanel(focus?: boolean): void
  renderInsertKind(): void
  renderInsertPicker(): InsertChoice | undefined
  loadInsertLibrary(): Promise<void>
  insertContent(pages: IncomingPages): Promise<void>
  updateOutline(): void
  closeOutline(focus?: boolean): void
  /** Shows the outline with a message, the focus on its points. */
  revealOutline(message: string): void
}
