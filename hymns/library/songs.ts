// The rules that everything about songs goes by: their labels and order, and what a song shows in each format.
import type { HymnFormat, HymnFrame, LyricSection } from '../../common/frames/hymn.ts'
import { getLanguage, t } from '../../common/i18n.ts'
import type { HymnOverride, Song } from '../records.ts'
import { appendixMark } from './content-words.ts'

/** The search key of hymns: unlike that of other searches it keeps punctuation. Signs that nobody sees go. */
export function normalize(text: string): string {
  return text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[\s\p{Cf}]+/gu, '')
}

/** The trimmed text; `label` names the field that must not be empty. */
export function requiredText(value: unknown, label: string): string {
  const text = typeof value === 'string' ? value.trim() : ''
  if (!text) throw new Error(t('请填写{0}。', [t(label)]))
  return text
}

export const songNumberLabel = ({ number }: Pick<Song, 'number'>): string =>
  number.startsWith(appendixMark) ? number : t('第 {0} 首', [number])

/** What a song is called wherever it stands outside its hymnal. */
export const songLabel = (song: Pick<Song, 'number' | 'title'>): string => `${songNumberLabel(song)} ${song.title}`

/** Puts 2 before 10. Each number is read once: thousands of songs would hold up the page with every comparison. */
export function inNumberOrder<T extends Pick<Song, 'number'>>(songs: Iterable<T>): T[] {
  const { compare } = new Intl.Collator(getLanguage(), { numeric: true })
  const numbered = Array.from(songs, song => ({ song, value: Number(song.number) }))
  numbered.sort((one, other) => {
    const distance = one.value - other.value
    return Number.isNaN(distance) ? compare(one.song.number, other.song.number) : distance
  })
  return numbered.map(({ song }) => song)
}

/** The local edits by their id. */
export type Overrides = ReadonlyMap<string, HymnOverride>

type Sections = NonNullable<HymnFrame['sections']>

export const overrideId = (songId: string, format: HymnFormat): string => `${songId}:${format}`

/** What the hymnal itself has, without local edits. */
export function songSections(song: Song, format: HymnFormat): Sections {
  if (format === 'lyrics') return song.lyrics
  if (format === 'numbered' && song.sourcePages) return song.sourcePages
  return song.scores[format].map(image => ({ image }))
}

/** Asked for every song of a search, and most libraries hold no edits: then no id is made. */
const effectiveSections = (song: Song, format: HymnFormat, overrides: Overrides): Sections =>
  (overrides.size && overrides.get(overrideId(song.id, format))?.sections) || songSections(song, format)

export const lyricsFor = (song: Song, overrides: Overrides): LyricSection[] =>
  effectiveSections(song, 'lyrics', overrides) as LyricSection[]

/** Stands for exactly the material that the song shows in the format. */
export const songRevision = (song: Song, format: HymnFormat, overrides: Overrides): string =>
  overrides.get(overrideId(song.id, format))?.revision ?? song.revision

export interface Material {
  format: HymnFormat
  /** Empty when the song has nothing to show. */
  sections: Sections
}

function availableFormat(song: Song, requested: HymnFormat, overrides: Overrides): HymnFormat {
  const hasLyrics = lyricsFor(song, overrides).length > 0
  if (requested === 'lyrics' && hasLyrics) return 'lyrics'
  if (song.sourcePages) return 'numbered'
  if (requested !== 'lyrics' && song.scores[requested].length) return requested
  if (hasLyrics) return 'lyrics'
  return (['numbered', 'staff'] as const).find(format => song.scores[format].length) ?? 'lyrics'
}

/** The song in the requested format, or in the nearest one that it has. */
export function songMaterial(song: Song, requested: HymnFormat, overrides: Overrides): Material {
  const format = availableFormat(song, requested, overrides)
  return { format, sections: effectiveSections(song, format, overrides) }
}
