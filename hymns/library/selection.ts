// The selected song, the chosen hymnal and the favourites, with their preferences.
import type { HymnFormat } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { localState, saveLater } from '../../common/storage.ts'
import { $ } from '../../common/ui-actions.ts'
import { hymnFormatLabel } from '../lyrics.ts'
import type { Song } from '../records.ts'
import type { Given, HymnCalls } from './area.ts'
import { builtInBookLabel, isBuiltInBook } from './hymnals.ts'
import { songMaterial, songSections } from './songs.ts'
import { clearSelection, preferenceKeys } from './state.ts'

type SelectionCalls = Pick<
  HymnCalls,
  | 'select'
  | 'reselect'
  | 'preferFormat'
  | 'replaceSelected'
  | 'saveSelection'
  | 'deselect'
  | 'setChosenBook'
  | 'browseBook'
  | 'collectionLabel'
  | 'toggleFavorite'
>

/** The word for what the song itself has in the format. */
export const songFormatLabel = (song: Song, format: HymnFormat): string =>
  hymnFormatLabel(format, songSections(song, format)) ?? ''

export function createSelection(area: Given<'state' | 'options' | 'render'>): SelectionCalls {
  const { state, options } = area
  // The newest value for each key that still waits to be written; null means that the key is to be
  // removed. Choosing A and then B before the write stores just B.
  const unsaved = new Map<string, string | null>()

  function writePreferences(): void {
    for (const [key, value] of unsaved) {
      // Also covers a removal with nothing to remove, as a missing key reads as null.
      if (localState.getItem(key) === value) continue
      try {
        if (value === null) localState.removeItem(key)
        else localState.setItem(key, value)
      } catch {
        // Not saved: the choice lasts until the page is closed.
      }
    }
    unsaved.clear()
  }

  function savePreference(key: string, value: string | null): void {
    unsaved.set(key, value)
    saveLater(writePreferences)
  }

  /**
   * A message lies over the hymnal and the song's title: with the next choice it has been read. That of an import
   * stays until the import ends.
   */
  function endFeedback(): void {
    // The disabled import button serves as the sign that an import is running.
    if (!$<HTMLButtonElement>('#import-hymns').disabled) options.onFeedback('')
  }

  function saveSelection(): void {
    const { selected, format, restored } = state
    // What the library lacks could not be found there again.
    const choice = selected && { id: selected.id, format, ...(selected.snapshotOnly && { restored }) }
    savePreference(preferenceKeys.selection, choice ? JSON.stringify(choice) : null)
  }

  // The material comes last and sets the format really shown, which may differ from the one
  // requested: a song with nothing but lyrics, asked for staff, ends as lyrics. A restored frame
  // gives way to the song's own material.
  function show(song: Song, requested: HymnFormat): void {
    const material = songMaterial(song, requested, state.overrides)
    change(state, { selected: song, restored: undefined, formatFallback: '', ...material })
  }

  // An unknown id changes nothing. A valid one also ends the wait for the user hymnal of the last
  // run.
  function setChosenBook(id: string): void {
    if (!isBuiltInBook(id) && !state.userBooks.has(id)) return
    state.savedUserBook = undefined
    state.chosenBook = id
    savePreference(preferenceKeys.book, id)
  }

  function deselect(): void {
    state.choices++
    clearSelection(state)
    // After clearing, so that no selection is found and the saved one is removed.
    saveSelection()
  }

  // Shows a song without counting it as a new choice, which `select` does. An explicit format wins
  // over the preferred one, and lyrics are the last resort.
  const reselect: HymnCalls['reselect'] = (song, format, { keepBook = false } = {}) => {
    const { preferredFormat } = state
    if (!keepBook) setChosenBook(song.book)
    show(song, format ?? preferredFormat ?? 'lyrics')
    // Only for a format that nobody asked for explicitly: with staff preferred and a song that has
    // just lyrics, the message names both.
    if (!format && preferredFormat && state.format !== preferredFormat) {
      const labels = [hymnFormatLabel(preferredFormat), songFormatLabel(song, state.format)]
      state.formatFallback = t('本首暂无{0}，已显示{1}。', labels)
    }
    saveSelection()
    area.render()
  }

  // The count goes up first, so that answers to earlier choices can be told as out of date.
  const select: HymnCalls['select'] = (...choice) => {
    state.choices++
    endFeedback()
    reselect(...choice)
  }

  return {
    setChosenBook,
    saveSelection,
    deselect,
    select,
    reselect,
    preferFormat(song, format) {
      state.preferredFormat = format
      savePreference(preferenceKeys.format, format)
      // The format is passed on explicitly, so no fallback message appears even if this song lacks
      // it.
      select(song, format)
    },
    replaceSelected(song) {
      // A restored frame keeps its saved sections; just the song behind it is exchanged.
      if (state.restored) {
        state.selected = song
      } else {
        const { format, formatFallback } = state
        show(song, format)
        // `show` has emptied the message. It is put back while the format is unchanged, since it
        // still holds then.
        if (state.format === format) state.formatFallback = formatFallback
        saveSelection()
      }
      area.render()
    },
    browseBook(id) {
      state.favoritesOnly = false
      $('#hymn-results').scrollTop = 0
      setChosenBook(id)
      deselect()
      endFeedback()
      area.render()
    },
    collectionLabel(id) {
      // The restored frame's book name is the last resort, for a hymnal that is neither among the
      // user's nor built in.
      return state.userBooks.get(id)?.title ?? (builtInBookLabel(id) || (state.restored?.book ?? ''))
    },
    toggleFavorite({ id }) {
      // Works on a copy, so a failed save leaves the stars as they were. From a, b: toggling a
      // gives b, toggling c gives a, b, c.
      const favorites = new Set(state.favoriteIds)
      if (!favorites.delete(id)) favorites.add(id)
      try {
        // Written at once and not through `savePreference`, because a failure here is reported and
        // stops the change.
        localState.setItem(preferenceKeys.favorites, JSON.stringify([...favorites]))
      } catch {
        options.onFeedback(t('收藏曲目保存失败，请稍后重试。'))
        return
      }
      state.favoriteIds = favorites
      area.render()
    },
  }
}
