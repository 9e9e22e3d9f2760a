// The reading pane: the selected song with its formats, its words and what can be done with it. The pane's elements
// stay in the page and are filled anew, for the live controls stand among them.
import type { HymnFormat } from '../../common/frames/hymn.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, anchorCommandPopover, button, writeHidden, writeText } from '../../common/ui-actions.ts'
import { renderHymnAddActions } from '../../common/widgets/index.ts'
import { formats, hymnFormatLabel } from '../lyrics.ts'
import { isPersonalBook, type Song } from '../records.ts'
import type { Given } from './area.ts'
import { editLyrics } from './lyric-editor.ts'
import { editScore } from './score-editor.ts'
import { songFormatLabel } from './selection.ts'
import { lyricsFor, overrideId, songLabel, songNumberLabel } from './songs.ts'
import { createWords } from './words.ts'

/** The score that the editor opens while the song is shown in the format; nothing when it has none. */
function editableScore(song: Song, format: HymnFormat): 'numbered' | 'staff' | undefined {
  if (format === 'lyrics') return undefined
  // Such a song counts as numbered whichever score format is shown; hasFormat follows the same
  // rule.
  if (song.sourcePages) return 'numbered'
  // Tries the shown format first, then the others. A song shown as 'staff' with only numbered
  // images gives 'numbered'; one without images gives undefined.
  return ([format, 'numbered', 'staff'] as const).find(each => song.scores[each].length > 0)
}

/**
 * Looks up the elements and attaches the listeners once; renderDetail then only brings them up to
 * date from state. The listeners read state.selected at the moment of the click, so they needn't
 * be renewed when another song is chosen. Call it once for the page: a second call would append
 * another set of format buttons and act twice on each click.
 */
export function createReadingPane(
  area: Given<
    | 'state'
    | 'options'
    | 'collectionLabel'
    | 'select'
    | 'preferFormat'
    | 'replaceSelected'
    | 'toggleFavorite'
    | 'showCustomForm'
    | 'confirmDeletion'
    | 'render'
  >,
): { renderDetail(): void } {
  const { state, options } = area
  const words = createWords(area)
  const favorite = $<HTMLButtonElement>('#hymn-favorite')
  const [moreToggle, moreMenu] = [$<HTMLButtonElement>('#hymn-more-toggle'), $('#hymn-more-menu')]
  // The label that the add actions were last built with; undefined until the first build.
  let addLabel: string | undefined

  const formatButtons = formats.map(format => {
    // The label is empty here, because it depends on the song; renderFormats fills it in.
    const choose = button('', () => {
      if (state.selected) area.preferFormat(state.selected, format)
    })
    return { format, choose }
  })
  $('.hymn-formats').append(...formatButtons.map(({ choose }) => choose))

  function hasFormat(song: Song, format: HymnFormat): boolean {
    // A snapshot has nothing beyond the saved material, so the format on show is the only one it
    // offers.
    if (song.snapshotOnly) return format === state.format
    if (format === 'lyrics') return lyricsFor(song, state.overrides).length > 0
    return song.sourcePages ? format === 'numbered' : song.scores[format].length > 0
  }

  function formatLabel(song: Song, format: HymnFormat): string {
    return song.snapshotOnly && format === 'numbered' ? t('歌谱') : songFormatLabel(song, format)
  }

  function renderFormats(song: Song): void {
    for (const { format, choose } of formatButtons) {
      writeText(choose, formatLabel(song, format))
      writeHidden(choose, !hasFormat(song, format))
      choose.ariaPressed = String(format === state.format)
      // For a snapshot the one button left visible can't be pressed, and its title says why.
      choose.disabled = song.snapshotOnly === true
      choose.title = song.snapshotOnly ? t('当前上屏使用已保存的内容') : ''
    }
    const { restored, formatFallback, preferredFormat } = state
    const preference = preferredFormat ? t('新选诗歌优先显示{0}', [hymnFormatLabel(preferredFormat)]) : ''
    // Only one hint is shown: none for a restored song, else the note on a fallback, else the
    // preference. An empty formatFallback lets the preference through.
    const hint = restored ? '' : formatFallback || preference
    writeText($('#hymn-format-hint'), hint)
    writeHidden($('#hymn-format-hint'), !hint)
  }

  function renderHead(song: Song): void {
    const { restored, favoriteIds, format, sections } = state
    // Saved frames carry the song's label as their title, so the comparison is with songLabel and
    // not with the bare title. The saved title is shown only when it differs from the label of
    // today.
    const title = restored?.title && restored.title !== songLabel(song) ? restored.title : song.title
    writeText($('#hymn-title'), title)
    $('#hymn-title').title = title
    writeText($('#hymn-origin'), `${area.collectionLabel(song.book)} · ${songNumberLabel(song)}`)

    const isFavorite = favoriteIds.has(song.id)
    writeHidden(favorite, song.snapshotOnly === true)
    writeText($('#hymn-favorite-label'), isFavorite ? t('已收藏') : t('收藏'))
    favorite.ariaPressed = String(isFavorite)
    favorite.title = favorite.ariaLabel = isFavorite ? t('取消收藏') : t('收藏')

    writeHidden($('#hymn-add'), sections.length === 0)
    const label = hymnFormatLabel(format, sections) ?? ''
    // Builds the actions anew only when their label changes, so the buttons, and a focus on them,
    // survive other renders. Without sections they are merely hidden and addLabel stays, so they
    // can reappear as they were.
    if (!sections.length || label === addLabel) return
    addLabel = label
    const onError = (error: unknown) => options.onFeedback(interfaceErrorMessage(error))
    renderHymnAddActions($('#hymn-add'), { format: label, add: options.addHymn, onError })
  }

  function renderMenu(song: Song): void {
    const { format, sections, overrides } = state
    const isInLibrary = !song.snapshotOnly
    const score = editableScore(song, format)
    const hasLyrics = lyricsFor(song, overrides).length > 0
    writeHidden($('#hymn-score-edit'), !score)
    // Looks at the score that the editor would open, which may be in another format than the one
    // shown.
    writeHidden($('#hymn-score-replaced'), !score || !overrides.has(overrideId(song.id, score)))
    writeHidden($('#hymn-lyrics-edit'), !isInLibrary)
    writeHidden($('#hymn-lyrics-copy'), !hasLyrics)
    writeHidden($('#hymn-library-actions'), !isInLibrary || !isPersonalBook(song.book))
    // The live controls add entries of their own while words are shown.
    const hasWordsShown = format === 'lyrics' && sections.length > 0
    // A library song keeps the toggle, as its words can be edited at any time. A snapshot needs
    // words to copy or words on show; otherwise the menu would open empty.
    writeHidden(moreToggle, !isInLibrary && !hasLyrics && !hasWordsShown)
  }

  function renderDetail(): void {
    const song = state.selected
    writeHidden($('#hymn-reading-empty'), song !== undefined)
    writeHidden($('#hymn-detail'), song === undefined)
    // The fields aren't emptied without a song: the hidden pane keeps its former content until the
    // next one is rendered.
    if (!song) return
    renderHead(song)
    renderFormats(song)
    renderMenu(song)
    words.render(song)
  }

  const withSong = (selector: string, action: (song: Song) => void) =>
    $(selector).addEventListener('click', () => {
      if (state.selected) action(state.selected)
    })
  withSong('#hymn-favorite', song => area.toggleFavorite(song))
  withSong('#hymn-score-edit', song => {
    // Worked out again at the click by the rule that renderMenu used to show the entry, so both
    // agree on the score.
    const score = editableScore(song, state.format)
    if (score) editScore(area, song, score)
  })
  withSong('#hymn-lyrics-edit', song => editLyrics(area, song))
  withSong('#hymn-lyrics-copy', () => void words.copy())
  withSong('#hymn-rename', song => area.showCustomForm(song))
  withSong('#hymn-delete', song => area.confirmDeletion(song))

  anchorCommandPopover(moreToggle, moreMenu, { align: 'end', menu: true, takesFocus: true })
  // Before the entry acts: a dialog that it opens gives the focus back to the toggle.
  moreMenu.addEventListener(
    'click',
    ({ target }) => {
      // A click on a gap between the entries leaves the menu open.
      if (!(target instanceof Element && target.closest('button'))) return
      // Must be read before the menu is hidden, as hiding it can move the focus. If the focus was
      // elsewhere it isn't pulled to the toggle.
      const hadFocus = moreMenu.contains(document.activeElement)
      moreMenu.hidePopover()
      if (hadFocus) moreToggle.focus({ preventScroll: true })
    },
    { capture: true },
  )
  // Closes the menu once the focus moves to an element outside it. relatedTarget is null when no
  // element receives the focus, as when the window loses it, and the menu then stays open.
  moreMenu.addEventListener('focusout', ({ relatedTarget }) => {
    // The toggle closes the menu by itself; closed before its click, the menu would open again.
    if (relatedTarget === moreToggle || !(relatedTarget instanceof Node)) return
    if (!moreMenu.contains(relatedTarget)) moreMenu.hidePopover()
  })

  return { renderDetail }
}
