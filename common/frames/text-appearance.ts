// The colours and the font of projected text.

export type ProjectionFont = 'sans-serif' | 'serif' | 'kai' | 'fangsong' | 'pingfang' | 'yahei'

/** The order of the fields is fixed, since records are compared as JSON text. */
export interface TextAppearance {
  /** null keeps the scene's own background. */
  background: string | null
  color: string
  titleColor: string
  /** null means the title colour. */
  sectionColor: string | null
  font: ProjectionFont
}
