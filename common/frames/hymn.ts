// The records of hymns that every area shares: sections, lyric style and the frame that shows a song.
import type { ProjectionFont } from './text-appearance.ts'

export interface LyricSection {
  label?: string
  lines: string[]
  /** The operator's own name of the section. */
  cueLabel?: string
  /** Shown on speaker displays only. */
  stageNote?: string
}

/** One page of a hymnal: a stored picture, a built-in picture or a page of the PDF hymnal. */
export interface ScorePage {
  image?: string
  localScore?: string
  scoreBook?: string
  pdfPage?: number
}

export interface LyricStyle {
  background: string
  color: string
  titleColor: string
  sectionColor: string
  font: ProjectionFont
  size: number
  lineHeight: number
  align: 'center' | 'left'
  lines: number
  showTitle: boolean
  showSection: boolean
  showNextLine: boolean
  bilingual: boolean
  primaryFont: ProjectionFont
  secondaryFont: 'serif' | 'sans-serif'
  primarySize: number
  secondarySize: number
  primaryLineHeight: number
  secondaryLineHeight: number
}

export interface LyricCredits {
  text: string
  hideCreditLines: boolean
}

export type HymnFormat = 'lyrics' | 'numbered' | 'staff'

export interface HymnFrame {
  kind: 'hymn'
  songId: string
  songRevision: string
  title: string
  book?: string
  format: HymnFormat
  sections?: LyricSection[] | ScorePage[]
  /** Where frames of older versions keep their sections. */
  slides?: LyricSection[] | ScorePage[]
  lyricStyle?: Partial<LyricStyle>
  /** Absent while the whole song runs as one text. */
  lyricPage?: number
  lyricTitlePage?: boolean
  lyricCredits?: LyricCredits
  scoreWidth?: number
  textZoom?: number
  scroll?: number
  pattern?: string
}
