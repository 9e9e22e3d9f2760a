// The dialogs of personal hymns: adding, renaming and deleting one.

import type { HymnFormat } from '../../common/frames/hymn.ts'
import { interfaceErrorMessage, namedErrorMessage, t } from '../../common/i18n.ts'
import { $, answerOf, type FeedbackState, holdBusyDialog, setFeedbackState } from '../../common/ui-actions.ts'
import { formats } from '../lyrics.ts'
import type { HymnScores, HymnSong, Song } from '../records.ts'
import type { Given, HymnCalls } from './area.ts'
import { addedHere } from './content-words.ts'
import { isUserBook } from './hymnals.ts'
import { inNumberOrder, normalize, overrideId, requiredText } from './songs.ts'
import { inspectScore, writeCustomHymn } from './store.ts'
import { readLyrics } from './typed-lyrics.ts'

/**
 * Manages the songs that the user owns: one form adds a song or, when showCustomForm is given one,
 * changes its title, and a separate question confirms a deletion. save is the single path through
 * the form: it locks the controls, runs either rename or add with showAdded, and turns what they
 * throw into a message. Adding, renaming and deleting write to the store first and change
 * state.songs afterwards, so a failed write leaves the list as it was. renamed and book are set
 * when the form opens and steer it until the next opening.
 */
type ScoreFormat = keyof HymnScores

function setupDeletion(
  area: Given<'state' | 'options' | 'collectionLabel' | 'deselect' | 'render'>,
): HymnCalls['confirmDeletion'] {
  const { state, options } = area

  async function remove(song: Song): Promise<void> {
    try {
      // With the song alone this call deletes it; rename passes changes as well, and add passes
      // undefined in place of the song.
      await writeCustomHymn(song)
    } catch (error) {
      options.onFeedback(interfaceErrorMessage(error))
      return
    }
    state.songs = state.songs.filter(({ id }) => id !== song.id)
    // Overrides are keyed by song and format, so those of each format are dropped one by one.
    for (const format of formats) state.overrides.delete(overrideId(song.id, format))
    if (state.selected?.id === song.id) area.deselect()
    area.render()
    // With no song selected the reading pane and its menu toggle are hidden, so the focus goes to
    // a button outside them.
    $('#add-custom-hymn').focus({ preventScroll: true })
    options.onFeedback(t('已删除《{0}》。', [song.title]), 'success')
  }

  return async song => {
    $('#delete-custom-description').textContent = t('将从「{0}」移除《{1}》。', [
      area.collectionLabel(song.book),
      song.title,
    ])
    // Any answer other than 'delete' keeps the song and gives the focus back to the menu toggle.
    if ((await answerOf($('#delete-custom-hymn'))) === 'delete') await remove(song)
    else $('#hymn-more-toggle').focus({ preventScroll: true })
  }
}

export function setupOwnHymns(
  area: Given<'state' | 'options' | 'collectionLabel' | 'select' | 'deselect' | 'clearQuery' | 'render'>,
): Pick<HymnCalls, 'showCustomForm' | 'confirmDeletion'> {
  const { state, options } = area
  const dialog = $<HTMLDialogElement>('#custom-hymn-dialog')
  const form = $<HTMLFormElement>('#custom-hymn-form')
  // The element type is only asserted, not checked: a name that the form lacks would give null.
  const field = <T extends HTMLElement = HTMLInputElement>(name: string) => form.elements.namedItem(name) as T
  const [title, score] = [field('title'), field('score')]
  const opener = $('#add-custom-hymn')
  /** The hymn that gets another title; without one a hymn is added. */
  let renamed: Song | undefined
  let book = 'custom'
  let isBusy = false

  const report = (message = '', feedback: FeedbackState = 'error') =>
    setFeedbackState($('#custom-hymn-status'), message, message ? feedback : '')
  const setBusy = (busy: boolean) => {
    isBusy = busy
    // Disabled fields keep their values, so add and rename can still read the title, the words and
    // the file after this.
    for (const control of form.elements) (control as HTMLInputElement).disabled = busy
  }

  async function add(format: ScoreFormat): Promise<HymnSong> {
    // The second file is taken only to notice that more than one was picked, which is refused
    // below.
    const [file, another] = score.files ?? []
    const name = requiredText(title.value, '歌名')
    const lyrics = readLyrics(field<HTMLTextAreaElement>('lyrics').value)
    if (another) throw new Error(t('请选择一张歌谱图片。'))
    if (!file && !lyrics.length) throw new Error(t('请填写歌词，或选择一张歌谱图片。'))
    const scores: HymnScores = { numbered: [], staff: [] }
    // The record holds just the key, while the file itself is passed to writeCustomHymn. With
    // 'staff' chosen the scores become numbered: [] and staff: [key].
    if (file) scores[format].push((await inspectScore(file)).key)
    const content = { title: name, source: addedHere, lyrics, scores }
    // The checks come before this wait, so a mistake in the form is reported without waiting for
    // the library.
    await state.loading
    return writeCustomHymn(undefined, content, file, book)
  }

  async function rename(song: Song): Promise<void> {
    const changes = { title: requiredText(title.value, '歌名') }
    await state.loading
    const saved = await writeCustomHymn(song, changes)
    // The record is replaced at its own place, so the list keeps its order.
    state.songs = state.songs.map(each => (each.id === saved.id ? saved : each))
    // Closed before the focus is set: while a modal dialog is open, the rest of the page can't
    // take it.
    dialog.close()
    area.select(saved, state.format, { keepBook: true })
    $('#hymn-more-toggle').focus({ preventScroll: true })
    options.onFeedback(t('歌名已更新。'), 'success')
  }

  function showAdded(saved: HymnSong, format: HymnFormat): void {
    state.songs = inNumberOrder([...state.songs, saved])
    // A query or the favorites filter could hide the new song, so both are lifted before it is
    // selected.
    area.clearQuery()
    state.favoritesOnly = false
    $('#hymn-results').scrollTop = 0
    dialog.close()
    area.select(saved, format)
    // Needs the row that select has marked as current. 'nearest' scrolls only if the row is out of
    // view.
    document.querySelector('#hymn-results [aria-current="true"]')?.scrollIntoView({ block: 'nearest' })
    opener.focus({ preventScroll: true })
    options.onFeedback(t('已添加到「{0}」。', [area.collectionLabel(saved.book)]), 'success')
  }

  async function save(): Promise<void> {
    const format = field<HTMLSelectElement>('format').value as ScoreFormat
    setBusy(true)
    report(t('正在保存…'), 'working')
    try {
      if (renamed) await rename(renamed)
      else showAdded(await add(format), score.files?.length ? format : 'lyrics')
    } catch (error) {
      report(namedErrorMessage(error))
    }
    setBusy(false)
    if (dialog.open) title.focus()
  }

  title.addEventListener('input', () => {
    const name = normalize(title.value)
    const isTaken = (song: Song) => song.book === book && song.id !== renamed?.id && normalize(song.title) === name
    // A repeated title is only a hint, hence the empty state instead of 'error'. A song being
    // renamed isn't compared with itself.
    report(name && state.songs.some(isTaken) ? t('此诗集已有同名曲目，可以继续保存。') : '', '')
  })
  form.addEventListener('submit', event => {
    event.preventDefault()
    if (!isBusy) void save()
  })
  $('#custom-hymn-cancel').addEventListener('click', () => dialog.close())
  holdBusyDialog(dialog, {
    isBusy: () => isBusy,
    // While a title is changed the words stay empty, as the form was reset, so only the title
    // counts then.
    isChanged: () => title.value !== (renamed?.title ?? '') || field<HTMLTextAreaElement>('lyrics').value !== '',
  })

  const showCustomForm: HymnCalls['showCustomForm'] = song => {
    renamed = song
    // A rename stays in the song's own book. A new song goes to the chosen hymnal if that is the
    // user's, otherwise to 'custom'.
    book = song?.book ?? (isUserBook(state.chosenBook) ? state.chosenBook : 'custom')
    // The reset comes first, since it would wipe the title set on the next line.
    form.reset()
    title.value = song?.title ?? ''
    $('#custom-hymn-heading').textContent = song ? t('修改歌名') : t('添加诗歌')
    const destination = $('#custom-hymn-destination')
    destination.textContent = t('保存到「{0}」', [area.collectionLabel(book)])
    destination.hidden = $('#custom-hymn-material').hidden = song !== undefined
    report()
    dialog.showModal()
  }
  // Wrapped in a function so that the click event isn't taken for the song to rename.
  opener.addEventListener('click', () => showCustomForm())
  return { showCustomForm, confirmDeletion: setupDeletion(area) }
}
