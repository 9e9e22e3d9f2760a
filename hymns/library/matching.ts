// The search of the hymn library: which songs a text finds, and the line that shows why.
import type { LyricSection } from '../../common/frames/hymn.ts'
import type { Song } from '../records.ts'
import { lyricsFor, normalize, type Overrides } from './songs.ts'

export interface Query {
  /** The normalised text; empty while nothing is searched. */
  key: string
  /** The song number, when the text asks for one. */
  number?: string
}

export interface SearchFilters {
  titlesOnly: boolean
  /** Only songs of the chosen hymnal. */
  currentBookOnly: boolean
}

const numberQuery = /^第?(短歌)?0*([1-9]\d*)[首장번]?$/

export function readQuery(text: string): Query {
  const key = normalize(text)
  const [, appendix = '', digits] = numberQuery.exec(key) ?? []
  return { key, number: digits && appendix + digits }
}

/** Texts are prepared once for each record, and go with it. */
function prepareOnce<K extends object, V>(prepare: (record: K) => V): (record: K) => V {
  const prepared = new WeakMap<K, V>()
  return record => {
    let value = prepared.get(record)
    if (value === undefined) {
      value = prepare(record)
      prepared.set(record, value)
    }
    return value
  }
}

/** Normalised: its title, then the one on its score. */
export const songTitles = prepareOnce(({ title, scoreTitle }: Song) =>
  [title, ...(scoreTitle ? [scoreTitle] : [])].map(normalize),
)

/** All words in a row, so that a text may run across the end of a line. */
const wordsOf = prepareOnce((lyrics: LyricSection[]) => normalize(lyrics.flatMap(({ lines }) => lines).join('')))

/** The songs that the query finds, in their order; those of the chosen hymnal come first when a number is asked for. */
export function findSongs(
  songs: readonly Song[],
  { key, number }: Query,
  { titlesOnly, currentBookOnly }: SearchFilters,
  chosenBook: string,
  overrides: Overrides,
): Song[] {
  const isOfBook = ({ book }: Song) => book === chosenBook
  const candidates = currentBookOnly ? songs.filter(isOfBook) : songs
  if (number) {
    const found = candidates.filter(song => song.number === number)
    return [...found.filter(isOfBook), ...found.filter(song => !isOfBook(song))]
  }
  return candidates.filter(
    song =>
      songTitles(song).some(title => title.includes(key)) ||
      (!titlesOnly && wordsOf(lyricsFor(song, overrides)).includes(key)),
  )
}

/** The first line that holds the whole key. */
export function matchingLine(lyrics: readonly LyricSection[], key: string): string | undefined {
  return lyrics.flatMap(({ lines }) => lines).find(line => normalize(line).includes(key))
}
