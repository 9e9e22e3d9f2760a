// The records of presentation documents: plain JSON whose picture, video, audio and font fields hold files.
// Every position and size is in page units: a page is 1600 wide and 900 high, or 1200 at 4:3.
import type { EmbeddedFont } from '../common/embedded-font.ts'
import type { ElementAnimation, PageTransition } from './animation-types.ts'
import type { BackgroundGradient, ImportedGradient, ImportedPattern } from './background-types.ts'
import type { ChartData, ImportedChart } from './chart-types.ts'

export type AspectRatio = '16:9' | '4:3'
export type TextAlign = 'left' | 'center' | 'right'
export type FontWeight = '400' | '500' | '700'
export type ListStyle = 'none' | 'ordered' | 'unordered'

/** Style of an object, a paragraph or a run; later ones win key by key. */
export interface TextStyle {
  font?: string
  size?: number
  weight?: FontWeight
  color?: string
  align?: TextAlign
  lineHeight?: number
  /** Exact line height of imported text; wins over `lineHeight`. */
  lineHeightPx?: number
  italic?: boolean
  underline?: boolean
  strike?: 'single' | 'double'
  caps?: 'all' | 'small' | 'none'
  /** Shift as a fraction of the size; positive is raised. */
  baseline?: number
  letterSpacing?: number
  highlight?: string
  /** Null hides the gradient of the paragraph around it. */
  textGradient?: ImportedGradient | null
  textOutline?: { color: string; width: number }
  direction?: 'ltr' | 'rtl'
  list?: ListStyle
  paragraphIndent?: number
  slideLink?: string
  webLink?: string
}

export interface TextRun {
  text: string
  style?: TextStyle
}

export interface Paragraph {
  style?: TextStyle
  runs: TextRun[]
  bullet?: string
  indent?: number
  marginLeft?: number
  marginRight?: number
  spaceBefore?: number
  spaceAfter?: number
  pptxTabInterval?: number
}

export interface Insets {
  left: number
  right: number
  top: number
  bottom: number
}

/** The fields of objects and table cells that carry text. */
export interface TextFields {
  text?: string
  /** Counts only when its runs spell `text` exactly. */
  paragraphs?: Paragraph[]
  style?: TextStyle
  insets?: Insets
  verticalAlign?: 'top' | 'middle' | 'bottom'
  wrap?: boolean
  widget?: 'clock' | 'timer'
  /** Length of a timer in seconds. */
  duration?: number
  pptxText?: boolean
  pptxAutoFit?: boolean
  pptxFitDefaultSize?: boolean
  pptxClipText?: boolean
  pptxTextColumns?: { count: number; gap: number; rtl: boolean }
  pptxVertical?: boolean
  pptxTextRotation?: 90 | -90
  pptxUnflipTextH?: boolean
  pptxUnflipTextV?: boolean
  pdfBaseline?: number
}

export interface ObjectShadow {
  color: string
  blur: number
  x: number
  y: number
}

export type ConnectorEnd = 'triangle' | 'arrow' | 'stealth' | 'diamond' | 'oval' | 'none'
/** Left, top, right, bottom, as fractions of the box. */
export type FractionInsets = [left: number, top: number, right: number, bottom: number]

export interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** A box by its sides. */
export interface Bounds {
  left: number
  right: number
  top: number
  bottom: number
}

/** A box on a page, turned about its centre, clockwise in degrees. */
export interface Placement extends Box {
  rotation?: number
  flipH?: boolean
  flipV?: boolean
}

/** Box, look and links that every object has. */
export interface ObjectFields extends TextFields, Placement {
  id?: string
  name?: string
  hidden?: boolean
  locked?: boolean
  opacity?: number
  slideLink?: string
  webLink?: string
  fill?: string
  fillOpacity?: number
  fillGradient?: ImportedGradient
  fillPattern?: ImportedPattern
  fillImage?: Blob
  fillImageInsets?: FractionInsets
  stroke?: string
  strokeWidth?: number
  strokeOpacity?: number
  dashed?: boolean
  borderPattern?: 'solid' | 'dashed' | 'dotted'
  cornerRadius?: number
  /** An outline in a box of 24 by 24 units, scaled to the object. */
  pptxPath?: string
  outerShadow?: ObjectShadow
  outerGlow?: ObjectShadow
}

/** Marks the separate cells and lines of an imported table; the lines of a drawn table tell only their side. */
export interface TablePart {
  id?: string
  name?: string
  row?: number
  column?: number
  rowSpan?: number
  columnSpan?: number
  edge?: TableSide
}

export type ObjectKind = 'text' | 'shape' | 'image' | 'table' | 'chart'

export interface SlideObject extends ObjectFields {
  /** Absent is drawn like a shape. */
  kind?: ObjectKind
  shape?: string
  lineHorizontal?: boolean
  arrowDepth?: number
  arrowShaft?: number
  connectorEnds?: [start: ConnectorEnd, end: ConnectorEnd]
  tablePart?: TablePart
  blob?: Blob
  crop?: Partial<Insets>
  imageMask?: 'ellipse'
  tableData?: TableData
  /** While an import runs: how high the rows are in their file, as a share of the table. */
  tableRowMinimumScale?: number
  chartData?: ChartData
  pptxChart?: ImportedChart
  chartImageTile?: [x: number, y: number]
}

export interface PageTextRun {
  text: string
  bold?: boolean
  italic?: boolean
  underline?: boolean
  color?: string
  highlight?: string
  font?: string
}

/** Form fields write it, so an empty text stands for "not set". */
export interface PageTextStyle {
  font?: string
  size?: number | ''
  weight?: FontWeight | ''
  lineHeight?: number | string
  align?: TextAlign | ''
  color?: string
  italic?: boolean
  underline?: boolean
  highlight?: string
  paragraphIndent?: number
  list?: ListStyle
}

export interface SlideMediaItem {
  type: 'audio' | 'video'
  blob: Blob
  name: string
  poster?: Blob
  clickToPlay?: boolean
  posterId?: string
  placement?: Placement
}

export interface ReferenceWebLink extends Box {
  webLink: string
}

export interface Slide {
  title: string
  body: string
  theme: string
  layout: string
  image?: Blob | null
  imageLayout?: 'split'
  titleRuns?: PageTextRun[]
  bodyRuns?: PageTextRun[]
  titleStyle?: PageTextStyle
  bodyStyle?: PageTextStyle
  speaker?: string
  chapter?: string
  scriptureReference?: string
  notes?: string
  backgroundColor?: string
  backgroundImage?: Blob | null
  backgroundVideo?: Blob | null
  backgroundMotionId?: string
  backgroundName?: string
  backgroundGradient?: BackgroundGradient
  aspectRatio?: AspectRatio
  groupId?: string
  flowPageId?: string
  hiddenInShow?: boolean
  advanceOnClick?: boolean
  reveal?: boolean
  animations?: ElementAnimation[]
  transition?: PageTransition
  media?: SlideMediaItem | null
  additionalMedia?: SlideMediaItem[]
  elements?: SlideObject[] | null
  overlays?: SlideObject[] | null
  sourceMode?: 'elements' | 'original'
  sourcePage?: number
  referenceImage?: Blob | null
  referenceWebLinks?: ReferenceWebLink[]
  sourceBackground?: string
  sourceViewport?: Box
  sourceGradient?: ImportedGradient
  sourcePattern?: ImportedPattern
  sourceBackgroundInset?: FractionInsets
  sourceGraphics?: Blob | null
  needsOriginal?: boolean
  conversionWarnings?: string[]
  sourceFonts?: string[]
  embeddedFonts?: EmbeddedFont[]
}

/** A page as it looks at one step of the presentation; never stored. */
export interface SteppedSlide extends Slide {
  animationStep?: number
  activeAnimationTriggers?: readonly string[]
  visibleBody?: string
  visibleBodyRuns?: PageTextRun[]
  widgetStartedAt?: number
}

export interface SlideGroup {
  id: string
  name: string
}

export interface CustomShow {
  id: string
  name: string
  pageIds: string[]
}

export interface PresentationDocument {
  title: string
  slides: Slide[]
  aspectRatio?: AspectRatio
  groups?: SlideGroup[]
  customShows?: CustomShow[]
  speaker?: string
  chapter?: string
  importSource?: unknown
  deckId?: string
  revision?: string
  sourceHash?: string
  flowPageOriginRevision?: string
  liveQueue?: unknown[]
  liveQueueVersion?: number
}

/** The colours of a page: its background, its text and the one that stands out. */
export interface SlideTone {
  background: string
  text: string
  accent: string
}

/** Left, right, top and bottom line of a cell. */
export type TableSide = 'lnL' | 'lnR' | 'lnT' | 'lnB'

export interface TableEdge {
  stroke?: string
  strokeWidth?: number
  strokeOpacity?: number
  dashed?: boolean
}

/** A text or shape object without place or identity. */
export interface TableCell extends Omit<ObjectFields, 'id' | 'name' | 'x' | 'y' | 'width' | 'height'> {
  kind: 'text' | 'shape'
  text: string
  shape?: string
  edges?: Partial<Record<TableSide, TableEdge>>
}

/** Also the shape of a range of cells. */
export interface TableMerge {
  row: number
  column: number
  rowSpan: number
  columnSpan: number
}

export interface TableBorder {
  mode: 'grid' | 'outline' | 'horizontal' | 'none'
  color: string
  pattern: 'solid' | 'dashed' | 'dotted'
  width: number
}

export interface TableData {
  /** Relative sizes: only their proportions count in drawing. */
  columns: number[]
  rows: number[]
  cells: TableCell[][]
  merges?: TableMerge[]
  border?: TableBorder
  preset?: string
}

export interface SlideTable extends SlideObject {
  tableData: TableData
}
