/** A font that an imported document brings along. */
export interface EmbeddedFont {
  font: string
  weight: '400' | '700'
  style: 'normal' | 'italic'
  blob: Blob
}
