// What the drawn hymnals know of a hymn. Words are written in lines as they are sung, stanzas parted by an
// empty line; the Chinese ones have one character for each note that takes a syllable.

export interface Hymn {
  title: string
  /** First line of the original. */
  firstLine: string
  /** Who wrote the original, and when. */
  words: string
  /** Name of the tune, its composer and year. */
  music: string
  key: 'C' | 'D' | 'Eb' | 'F' | 'G' | 'Bb'
  metre: string
  /** Length of a note without a number, as a part of a whole one. */
  unit: '1/4' | '1/8'
  /** In ABC notation, a text for each sung line. The lines of one list stand side by side on the page. */
  melody: string[][]
  /** Melody of the refrain, which follows each stanza. */
  refrainMelody?: string[][]
  stanzas: string
  refrain?: string
  english?: { stanzas: string; refrain?: string }
}

/** Who wrote it, as its score and its title page say. */
export const creditsOf = ({ words, music }: Hymn): string => `原词：${words}\n译词：岚光投影\n曲：${music}`

/** Stanzas with their lines. */
export function readStanzas(text: string): string[][] {
  return text
    .trim()
    .split(/\n\s*\n/)
    .map(stanza => stanza.split('\n').map(line => line.trim()))
}
