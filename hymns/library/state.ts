// The state of the hymn library: what is loaded, chosen and shown. It lives as long as the page; the preferences
// among it are read here once.

import type { HymnFormat, HymnFrame } from '../../common/frames/hymn.ts'
import { change, followed } from '../../common/signals.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { formats } from '../lyrics.ts'
import type { HymnOverride, Song, UserHymnal } from '../records.ts'
import type { SavedHymn } from './area.ts'
import { isBuiltInBook, isUserBook } from './hymnals.ts'

export const preferenceKeys = {
  book: 'hanxing:last-hymn-book',
  selection: 'hanxing:hymn-selection-v1',
  format: 'hanxing:hymn-format-preference-v1',
  favorites: 'hanxing:hymn-favorites-v1',
}

export interface HymnState {
  chosenBook: string
  /** The user hymnal of the last run, until the list of user hymnals tells whether it is still there. */
  savedUserBook?: string
  /** By id, in their saved order. */
  userBooks: Map<string, UserHymnal>
  /** The list shows the favourites of all hymnals. */
  favoritesOnly: boolean
  favoriteIds: ReadonlySet<string>
  /** Trimmed. */
  query: string

  /** By number. */
  songs: Song[]
  overrides: Map<string, HymnOverride>
  /** A catalog has been shown. */
  catalogReady: boolean
  /** A load runs that the operator asked for. */
  catalogReload: boolean
  /** Built-in hymnals that could not be read. */
  unavailableBooks: ReadonlySet<string>
  /** Why the library could not be read; else empty. */
  libraryMessage: string
  /** The newest load of the catalog. */
  loading?: Promise<void>

  selected?: Song
  /** Counts what the operator has selected or left, so that an answer that comes later changes nothing. */
  choices: number
  /** What the selection shows; without sections it has no material. */
  format: HymnFormat
  sections: NonNullable<HymnFrame['sections']>
  /** The format that newly selected songs show first. */
  preferredFormat?: HymnFormat
  /** Says that the selection lacks the preferred format; else empty. */
  formatFallback: string
  /** The saved frame that is shown in place of the song's own material. */
  restored?: SavedHymn
}

function readFavorites(): ReadonlySet<string> {
  const saved = readLocal<unknown>(preferenceKeys.favorites, undefined)
  return new Set(Array.isArray(saved) ? saved.filter(id => typeof id === 'string') : [])
}

export function createHymnState(): HymnState {
  const book = localState.getItem(preferenceKeys.book) ?? ''
  const format = localState.getItem(preferenceKeys.format)
  return followed<HymnState>({
    chosenBook: isBuiltInBook(book) ? book : 'new',
    savedUserBook: isUserBook(book) ? book : undefined,
    userBooks: new Map(),
    favoritesOnly: false,
    favoriteIds: readFavorites(),
    query: '',
    songs: [],
    overrides: new Map(),
    catalogReady: false,
    catalogReload: false,
    unavailableBooks: new Set(),
    libraryMessage: '',
    loading: undefined,
    selected: undefined,
    choices: 0,
    format: 'lyrics',
    sections: [],
    preferredFormat: formats.find(id => id === format),
    formatFallback: '',
    restored: undefined,
  })
}

export function clearSelection(state: HymnState): void {
  change(state, { selected: undefined, restored: undefined, sections: [], formatFallback: '' })
}
