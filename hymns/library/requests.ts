// What the other parts of the program ask of the hymn library.
import type { HymnFormat, HymnFrame, LyricSection } from '../../common/frames/hymn.ts'
import { change } from '../../common/signals.ts'
import { readLocal } from '../../common/storage.ts'
import { carryNotes, formats, lyricPages } from '../lyrics.ts'
import type { Song } from '../records.ts'
import { renameSong, sameSong } from '../same-song.ts'
import type { Given, HymnCue, SavedHymn, SongCatalog, SongMatch, SongMaterial } from './area.ts'
import { bookEntries } from './library-pane.ts'
import { readQuery, songTitles } from './matching.ts'
import { type Material, songLabel, songMaterial, songRevision } from './songs.ts'
import { clearSelection, preferenceKeys } from './state.ts'

/**
 * Turns the library's songs and the current selection into frames, search cues and slide material,
 * and brings a saved hymn back into the pane. The asynchronous methods wait for area.loaded()
 * before they look up songs, except that restore goes ahead at once when it shows a live copy.
 * songMaterial supplies the words or pages with the overrides considered, and frameOf wraps them
 * with a songRevision. restore and correctedSong compare that revision with the saved one to tell
 * whether the copy still agrees with the library.
 */
const mostCues = 10_000

export interface HymnRequests {
  current(): HymnFrame | undefined
  open(): Promise<void>
  /** With `liveSnapshot` the state is the live frame and is shown as it is. False when the song is gone. */
  restore(state: SavedHymn, searchQuery?: string, options?: { liveSnapshot?: boolean }): Promise<boolean>
  /**
   * With the name and the words or pages that the library has now, in its own look. A song stays as it was saved when it
   * has gone, or another one has taken its number.
   */
  correctedSong(saved: HymnFrame): Promise<HymnFrame>
  assistantSearch(query: string, format: HymnFormat, limit: number): Promise<HymnCue[]>
  slideCatalog(material: SongMaterial): Promise<SongCatalog>
  /** One song, or none when it no longer has the material. */
  slideMatches(query: { songId: string }, material: SongMaterial): Promise<SongMatch[]>
}

/**
 * id and format are unknown because the storage may hold anything; open uses them only after
 * finding them among the songs and the formats.
 */
const readSelection = (): { id?: unknown; format?: unknown; restored?: SavedHymn } =>
  readLocal(preferenceKeys.selection, {})

/**
 * Empty sections count as missing, so the slides are used then; with neither the copy is an empty
 * list.
 */
const copyOf = ({ sections, slides = [] }: SavedHymn): Material['sections'] => (sections?.length ? sections : slides)

/** Stands for a song that the catalog lacks, so that its saved frame can be shown. */
function snapshotSong({ songId = '', title = '', format }: SavedHymn, sections: Material['sections']): Song {
  // An id such as 'abc:12' gives the book 'abc' and the number '12'. Without a colon the number is
  // empty, and without an id both are.
  const [book = '', number = ''] = songId.split(':')
  // Only words are put into the song. The pages of a score stay in state.sections, so the scores
  // here are empty.
  const lyrics = format === 'lyrics' ? (sections as LyricSection[]) : []
  const scores = { numbered: [], staff: [] }
  return { id: songId, revision: '', book, number, title, source: '', lyrics, scores, snapshotOnly: true }
}

/** How many slides the material gives. */
function slidePages({ format, sections }: Partial<Material> = {}): number {
  // A score gives one slide for each section, while words are split by lyricPages first. No
  // material gives 0.
  return format === 'lyrics' ? lyricPages({ sections }).length : (sections?.length ?? 0)
}

export function createRequests(
  area: Given<'state' | 'collectionLabel' | 'setChosenBook' | 'reselect' | 'saveSelection' | 'loaded' | 'render'>,
): HymnRequests {
  const { state } = area

  const findSong = (id: unknown): Song | undefined => state.songs.find(song => song.id === id)

  /** A saved song can't be shown. The search has ended all the same. */
  function refuse(): false {
    area.render()
    return false
  }

  function showCopy(saved: SavedHymn): void {
    const song = findSong(saved.songId)
    if (song) area.setChosenBook(song.book)
    const sections = copyOf(saved)
    const selected = song ?? snapshotSong(saved, sections)
    // The sections come from the copy even when the library still has the song. restored marks
    // this, and current and the reading pane then go by the saved title.
    change(state, { selected, restored: saved, format: saved.format ?? 'lyrics', sections, formatFallback: '' })
    area.render()
  }

  // Credits go only with words. When the condition fails a falsy value is spread, which adds no
  // key to the frame.
  const frameOf = (song: Song, { format, sections }: Material): HymnFrame => ({
    kind: 'hymn',
    songId: song.id,
    songRevision: songRevision(song, format, state.overrides),
    title: songLabel(song),
    book: area.collectionLabel(song.book),
    format,
    sections,
    ...(format === 'lyrics' && song.credits && { lyricCredits: { text: song.credits, hideCreditLines: false } }),
  })

  /** The song's words or its score, whichever slides are made from. */
  function slideMaterial(song: Song, kind: SongMaterial): Material | undefined {
    const material = songMaterial(song, kind === 'lyrics' ? 'lyrics' : 'numbered', state.overrides)
    // The material may come in another format than the one asked for. A staff score is accepted in
    // place of a numbered one, but words never stand in for a score, nor a score for words.
    const fits = (material.format === 'lyrics') === (kind === 'lyrics')
    return fits && material.sections.length ? material : undefined
  }

  return {
    current() {
      const { selected, format, sections, restored } = state
      if (!selected || !sections.length) return undefined
      const frame = frameOf(selected, { format, sections })
      if (!restored) return frame
      // The identity comes from the saved copy, so that the frame describes what is shown. A
      // missing revision becomes empty instead of borrowing the library's, which would claim that
      // the two agree.
      const { songId = selected.id, songRevision = '', title = '', book } = restored
      return { ...frame, songId, songRevision, title, book }
    },
    async open() {
      await area.loaded()
      // A song already selected or a search already typed takes precedence over the stored
      // selection.
      if (!state.selected && !state.query) {
        const saved = readSelection()
        const song = findSong(saved.id)
        if (song) {
          const format = formats.find(each => each === saved.format)
          return area.reselect(song, format)
        }
        if (saved.restored) return showCopy(saved.restored)
      }
      area.render()
    },
    async restore(saved, searchQuery = '', { liveSnapshot = false } = {}) {
      const copy = copyOf(saved)
      // A live copy with content needs nothing from the library and is shown without waiting. An
      // empty one takes the same way as a saved song.
      const showsCopy = liveSnapshot && copy.length > 0
      // Counted up before the wait, also for a live copy, so that an earlier restore still waiting
      // gives way. If this call takes 5 and another then takes 6, this one finds 5 !== 6 after
      // loading and stops.
      const choice = ++state.choices
      if (!showsCopy) {
        await area.loaded()
        // The operator has gone on to something else, which stays.
        if (choice !== state.choices) return true
      }
      // Set only after the check above, so that an overtaken call doesn't change the search.
      state.query = searchQuery
      const { songId, bookId, format = 'lyrics' } = saved
      // A state without a song restores at most the hymnal, and nothing stays selected.
      if (!songId) {
        if (bookId) area.setChosenBook(bookId)
        clearSelection(state)
        area.render()
        return true
      }
      const song = findSong(songId)
      if (!showsCopy) {
        if (!song) return refuse()
        // Equal revisions mean that the library's own record can be shown instead of the copy. A
        // live snapshot gets here only without content, so the library's song is used whatever its
        // revision.
        if (liveSnapshot || songRevision(song, format, state.overrides) === saved.songRevision) {
          area.reselect(song, format)
          return true
        }
        // The library's material has changed and there is no copy to show in its place.
        if (!copy.length) return refuse()
      }
      showCopy(saved)
      if (liveSnapshot) area.saveSelection()
      return true
    },
    async correctedSong(saved) {
      await area.loaded()
      const song = findSong(saved.songId)
      const current = song && frameOf(song, songMaterial(song, saved.format, state.overrides))
      if (!current || !sameSong(saved, current)) return saved
      const renamed = { ...saved, title: renameSong(saved.title, song.title) }
      const { format, songRevision, sections } = current
      // Only the title is brought up to date when the material is the same, comes in another
      // format or is empty.
      if (songRevision === saved.songRevision || format !== saved.format || !sections?.length) return renamed
      // slides and sections are both taken out of the look, so that no former material remains
      // beside the new sections. former falls back to slides when sections is undefined.
      const { slides, sections: former = slides, ...look } = renamed
      if (format !== 'lyrics') return { ...look, songRevision, sections }
      // Notes on the saved words are carried over to the library's words; a score has returned
      // above with its pages as they are.
      const noted = carryNotes((former ?? []) as LyricSection[], sections as LyricSection[])
      return { ...look, songRevision, sections: noted.sections }
    },
    async assistantSearch(query, format, limit) {
      await area.loaded()
      const { key, number } = readQuery(query)
      // Keeps the limit between 1 and mostCues: 0 becomes 1, and 50,000 becomes 10,000.
      const maximum = Math.min(Math.max(limit, 1), mostCues)
      const cues: HymnCue[] = []
      for (const song of state.songs) {
        // Compares only the first entry, the song's own title, and not the one on its score. An
        // empty key is contained in every title, so it lets all songs through.
        if (!songTitles(song)[0]!.includes(key) && song.number !== number) continue
        const material = songMaterial(song, format, state.overrides)
        // Skipped before anything is pushed, so songs without material don't use up the limit.
        if (!material.sections.length) continue
        cues.push({ kind: 'hymn', title: songLabel(song), state: frameOf(song, material) })
        if (cues.length >= maximum) break
      }
      return cues
    },
    async slideCatalog(kind) {
      await area.loaded()
      const songs = state.songs.flatMap(song => {
        const pages = slidePages(slideMaterial(song, kind))
        return pages ? [{ id: song.id, bookId: song.book, title: songLabel(song), pages }] : []
      })
      const filled = new Set(songs.map(({ bookId }) => bookId))
      // Keeps the order of bookEntries and leaves out hymnals in which no song has slides of this
      // kind.
      const books = bookEntries(area).flatMap(([id, title]) => (filled.has(id) ? [{ id, title }] : []))
      return { songs, books }
    },
    async slideMatches({ songId }, kind) {
      await area.loaded()
      const song = findSong(songId)
      const material = song && slideMaterial(song, kind)
      return song && material ? [{ title: songLabel(song), book: area.collectionLabel(song.book), ...material }] : []
    },
  }
}
