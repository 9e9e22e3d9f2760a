// What the readers of a PPTX share. Each gets the page's reading as its first argument and keeps no state of its
// own: what it finds out beside its answer (warnings, media, ids) it writes there.
import type { EmbeddedFont } from '../../common/embedded-font.ts'
import type {
  AspectRatio,
  Box,
  CustomShow,
  Slide,
  SlideGroup,
  SlideMediaItem,
  SlideObject,
} from '../../slides/types.ts'
import type { PptxPart, PptxParts, Relationships } from './parts.ts'
import type { PictureDrawer } from './picture-drawer.ts'
import type { ImportWarning, ReferenceCrop } from './warnings.ts'

/** An object as the reader makes it; the import removes the mark before anything is stored. */
export interface ImportedObject extends SlideObject {
  id: string
  name: string
  referenceCrop?: ReferenceCrop
  /** Its words are bent or stretched to its box; the import removes this mark, too. */
  isWordArt?: true
}

export interface ImportedSlide extends Slide {
  elements: ImportedObject[]
  flowPageId: string
  conversionWarnings: string[]
  /** Where there is a picture of its original, that one is shown; the import removes this mark, and the next one. */
  showsOriginal?: true
  /** The original page shows its effects better. */
  preferOriginalForEffects?: true
  /** Some of its words are stretched to their box or run along a curve; the import removes this mark, too. */
  hasWordArt?: true
}

export interface ParsedPptx {
  slides: ImportedSlide[]
  aspectRatio: AspectRatio
  groups: SlideGroup[]
  customShows: CustomShow[]
  /** Names of the fonts that pages use. */
  fonts: string[]
  /** Of a page, in EMU. */
  width: number
  height: number
}

/** A font that came with the file. */
export interface DeckFont {
  id: string
  faces: EmbeddedFont[]
}

/** What holds for all pages of a file. */
export interface DeckReading {
  parts: PptxParts
  aspectRatio: AspectRatio
  /** Page units in an EMU. */
  scale: number
  /** From EMU to page units. */
  matrix: DOMMatrixReadOnly
  /** Where the file's page lies on ours. */
  viewport: Box
  firstSlideNumber: number
  defaultTextStyle?: Element
  /** By the path of the page's part. */
  flowPageIds: ReadonlyMap<string, string>
  /** By name in small letters. */
  embeddedFonts: ReadonlyMap<string, DeckFont>
  /** By identifier in capitals, without braces. */
  tableStyles: ReadonlyMap<string, Element>
  /** What has been read of pictures: layouts bring the same ones for every page. */
  pictures: Map<string, Promise<Blob | undefined>>
  drawer: PictureDrawer
  /** Yields the main thread when the work has held it for too long. */
  pause(): Promise<void>
}

export interface SlideReading {
  deck: DeckReading
  slide: PptxPart
  layout?: PptxPart
  master?: PptxPart
  theme?: PptxPart
  colorScheme?: Element
  fontScheme?: Element
  formatScheme?: Element
  colorMap?: Element
  /** What fields with the page's number show. */
  slideNumber: string
  /** The colour that stands for it; `isPlain` tells whether it has no other, `isLight` whether all of them are light. */
  background: { color: string; isPlain: boolean; isLight: boolean }

  warnings: Set<string>
  /** What is being read belongs to the master or the layout. */
  isInTemplate: boolean
  needsOriginal: boolean
  showsOriginal: boolean
  preferOriginalForEffects: boolean
  hasWordArt: boolean
  media: SlideMediaItem[]
  /** New ids by the page's own shape ids. */
  objectIds: Map<string, string>
  /** In the order in which texts first used them. */
  usedFonts: Set<DeckFont>
  /** Ids of texts whose runs are sized by child elements alone. */
  defaultSizeTexts: Set<string>
}

/** Tells the operator what to check on the page. */
export function warn(reading: SlideReading, { text, weight }: ImportWarning): void {
  reading.warnings.add(text)
  if (weight === 'told') return
  reading.needsOriginal = true
  // Else a trifle of the master would make pictures of all its pages.
  if (weight === 'replaced' && !reading.isInTemplate) reading.showsOriginal = true
}

/** The tree of shapes that is being read: a master's, a layout's, the page's own, or a drawing's inside them. */
export interface ShapeLayer {
  relationships: Relationships
  /** From the tree's own units to page units. */
  matrix: DOMMatrixReadOnly
  /** Placeholders are passed over, and shapes are no targets of animations. */
  isTemplate: boolean
  /** Whether the groups around mirror it from left to right. */
  isFlipped: boolean
  /** Inside the drawing of a SmartArt, which holds no further ones. */
  isDrawing?: true
}

/** Where a click leads; at most one of them. */
export interface ClickAction {
  slideLink?: string
  webLink?: string
}

/** What every object of the tree has, whatever its kind. */
export interface ShapeIdentity {
  id: string
  name: string
  action: ClickAction
}
