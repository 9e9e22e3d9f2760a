// What backgrounds, pictures and inserted content are made of.

import type { RangeSelectField } from '../../common/widgets/range-selects.tsx'
import type { SongCatalog, SongMaterial } from '../../hymns/library.ts'
import type { backgroundKeys, SlideStyle } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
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

export type BackgroundTab = 'solid' | 'image' | 'motion'

/** A picture object on the canvas, the picture of the layout, or the background. */
export type PictureRole = 'image' | 'layoutImage' | 'backgroundImage'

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
