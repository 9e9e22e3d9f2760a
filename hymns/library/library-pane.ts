// The library pane: hymnal, contents or favourites, and the songs that the search finds.
import { t } from '../../common/i18n.ts'
import { $, button, element, emptyState, rescueFocus, writeHidden, writeText } from '../../common/ui-actions.ts'
import { renderRangeSelects } from '../../common/widgets/index.ts'
import type { Song } from '../records.ts'
import type { Given, HymnCalls } from './area.ts'
import { hymnBooks, isUserBook } from './hymnals.ts'
import { findSongs, type Query, readQuery, type SearchFilters } from './matching.ts'
import { createResultList } from './result-list.ts'

/**
 * Read from the page at each draw: the state holds no copy of the two choices, so a change of them
 * shows only after the next `renderCatalog`.
 */
const readFilters = (): SearchFilters => ({
  titlesOnly: $<HTMLInputElement>('[name="hymn-search-content"][value="title"]').checked,
  currentBookOnly: $<HTMLInputElement>('[name="hymn-search-scope"][value="local"]').checked,
})

/** The fixed hymnals, then the operator's own. */
export const bookEntries = ({
  state,
  collectionLabel,
}: Given<'state' | 'collectionLabel'>): [id: string, label: string][] =>
  [...Object.keys(hymnBooks), ...state.userBooks.keys()].map(id => [id, collectionLabel(id)])

export interface LibraryPane extends Pick<HymnCalls, 'clearQuery'> {
  isShown(): boolean
  renderPicker(): void
  renderCatalog(): void
  search(text: string, selectFirst: boolean): void
}

export function createLibraryPane(
  area: Given<'state' | 'collectionLabel' | 'browseBook' | 'select' | 'toggleFavorite' | 'load' | 'render'>,
): LibraryPane {
  const { state } = area
  const results = createResultList(area)
  const [viewBook, viewFavorites, clearSearch] = [
    $('#hymn-view-book'),
    $('#hymn-view-favorites'),
    $('#hymn-clear-search'),
  ]
  const search = $<HTMLInputElement>('#search')
  /** What the picker shows. */
  let picked: { book: string; userBooks: unknown } | undefined

  const isShown = () => !$('#hymn-library').hidden
  // Concerns the chosen hymnal alone. Others that failed to load don't change the messages here.
  const isUnavailable = () => state.unavailableBooks.has(state.chosenBook)

  // A query searches all songs or all favourites, and `findSongs` gets the chosen hymnal along
  // with the filters. Without a query the favourites come from every hymnal, while the contents
  // are cut down to the chosen one.
  function findMatches(query: Query, filters: SearchFilters): Song[] {
    const { songs, favoritesOnly, favoriteIds, chosenBook, overrides } = state
    const base = favoritesOnly ? songs.filter(({ id }) => favoriteIds.has(id)) : songs
    if (query.key) return findSongs(base, query, filters, chosenBook, overrides)
    return favoritesOnly ? base : base.filter(({ book }) => book === chosenBook)
  }

  // The order of the tests decides. Loading is told even above a list that has songs; everything
  // after the `isEmpty` test explains an empty list, with failed reading first, since "no
  // favourites yet" or "nothing found" could then be untrue.
  function emptyMessage({ key }: Query, isEmpty: boolean): string {
    if (state.catalogReload) return t('正在重新加载诗歌目录…')
    if (!state.catalogReady) return t('正在读取诗歌目录…')
    if (!isEmpty) return ''
    if (state.libraryMessage) return t('诗歌资料读取未完成，请重新加载。')
    if (isUnavailable()) return t('无法读取这本诗集的目录，请刷新后重试。')
    if (state.favoritesOnly && !key) return t('还没有收藏。点击歌名旁的星标即可收藏。')
    if (key) return t('未找到匹配的诗歌，试试首号或更短的关键词。')
    if (isUserBook(state.chosenBook)) return t('此诗集还没有曲目。')
    if (state.chosenBook === 'custom') return t('还没有自建诗歌。点击下方「添加诗歌」。')
    return t('本诗集尚未内置歌词和歌谱。')
  }

  // The flag is set before the first draw, so that the list tells of the loading and the button is
  // drawn disabled. `finally` takes it back however the load ends, and the second draw brings the
  // button back to life.
  async function reload(): Promise<void> {
    if (state.catalogReload) return
    state.catalogReload = true
    area.render()
    await area.load().finally(() => {
      state.catalogReload = false
      area.render()
    })
    // The button that was pressed is gone.
    rescueFocus($('#hymn-results').querySelector('button'))
  }

  /** The button that ends the emptiness. */
  function emptyAction({ key }: Query): HTMLButtonElement | undefined {
    // Works through the control that already exists, so its own listener does the job and nothing
    // is done twice here. The focus has to move first, as the click may redraw the list and remove
    // this button.
    const press = (label: string, target: HTMLElement) =>
      button(label, () => {
        // The button itself goes with the emptiness.
        target.focus()
        target.click()
      })
    if (key) return press(t('清除搜索'), clearSearch)
    if (state.favoritesOnly) return press(t('浏览全部诗歌'), viewBook)
    if (isUserBook(state.chosenBook)) return press(t('导入到此诗集…'), $('#import-hymns'))
    return state.chosenBook === 'custom' ? press(t('添加诗歌'), $('#add-custom-hymn')) : undefined
  }

  // Gives one box or none. The box can also stand with a list that has songs, for instance when
  // the personal library could not be read but the built-in hymnals could.
  function notices(query: Query, message: string, isEmpty: boolean): HTMLElement[] {
    const box = isEmpty ? emptyState('audio') : element('div', 'hymn-notice')
    for (const text of [state.libraryMessage, message].filter(Boolean)) {
      const line = element('p', '', text)
      line.role = 'status'
      box.append(line)
    }
    let action: HTMLButtonElement | undefined
    // After a failure, loading again goes before the actions for an empty list, and it is offered
    // even when songs are shown.
    if (state.libraryMessage || isUnavailable()) {
      action = button(t('重新加载目录'), () => void reload())
      action.disabled = state.catalogReload
    } else if (state.catalogReady && isEmpty) {
      action = emptyAction(query)
    }
    if (action) box.append(action)
    // Without a message or a button the box would be bare, so it is left out.
    return box.querySelector('p, button') ? [box] : []
  }

  function writeTabs(): void {
    const { favoritesOnly, favoriteIds, songs, query } = state
    writeText(viewBook, query ? t('结果') : t('目录'))
    viewBook.title = viewBook.ariaLabel = query ? t('查找结果') : t('诗集目录')
    viewBook.ariaPressed = String(!favoritesOnly)
    // Counts songs and not stored ids: with 5 favourite ids of which 4 are in the catalog, the
    // badge says 4, as many as the list without a query shows.
    const count = songs.filter(({ id }) => favoriteIds.has(id)).length
    const badge = $('#hymn-favorites-count')
    writeText(badge, String(count))
    writeHidden(badge, count === 0)
    viewFavorites.ariaPressed = String(favoritesOnly)
    viewFavorites.ariaLabel = count ? `${t('收藏曲目')} · ${t('{0} 首', [count])}` : t('收藏曲目')
  }

  // Tests `number` before `titlesOnly`, because a search by number looks at neither titles nor
  // words. Without a key the filters have no effect and so aren't mentioned.
  function describeSearch({ key, number }: Query, { titlesOnly, currentBookOnly }: SearchFilters): string {
    const { favoritesOnly } = state
    if (!key) return favoritesOnly ? t('跨诗集查看收藏曲目') : t('按首号排列')
    const kind = number ? t('按首号匹配') : titlesOnly ? t('仅查歌名') : t('查找歌名和歌词')
    const scope = favoritesOnly
      ? t(currentBookOnly ? '收藏曲目（当前诗集）' : '收藏曲目')
      : t(currentBookOnly ? '当前诗集' : '全部诗集')
    return `${kind} · ${scope}`
  }

  // Draws from the state and the filters, and returns the matches so that `search` can act on
  // them. Hidden, it returns an empty list, and a search then selects nothing.
  function renderCatalog(): Song[] {
    if (!isShown()) return []
    const query = readQuery(state.query)
    const filters = readFilters()
    const matches = findMatches(query, filters)
    const isEmpty = matches.length === 0
    const message = emptyMessage(query, isEmpty)
    const { favoritesOnly, catalogReload, libraryMessage, chosenBook } = state
    // Words of the lyrics are of use only where they can have been searched: for 12 as a number,
    // or with titles only, the list gets no `wordsKey`.
    const showsWords = query.key !== '' && !query.number && !filters.titlesOnly
    // Before the texts around it: to scroll to its top, they would have to be laid out first.
    results.render({
      signature: JSON.stringify([
        ...[query.key, showsWords, favoritesOnly, catalogReload, libraryMessage, message],
        ...(query.key || favoritesOnly ? [] : [chosenBook]),
      ]),
      matches,
      showsBook: query.key !== '' || favoritesOnly,
      wordsKey: showsWords ? query.key : undefined,
      // Passed as a function, so the elements are made only if the result list asks for them.
      notices: () => notices(query, message, isEmpty),
    })
    writeTabs()
    writeText($('#book-count'), state.catalogReady ? t('{0} 首', [matches.length]) : t('载入中'))
    writeHidden(clearSearch.parentElement!, !state.query)
    writeText($('#hymn-search-context'), describeSearch(query, filters))
    return matches
  }

  function find(text: string): Song[] {
    // Compares before the query is overwritten. Typing a space after the same words changes
    // nothing once trimmed, and the list keeps its place.
    if (text.trim() !== state.query) $('#hymn-results').scrollTop = 0
    state.query = text.trim()
    return renderCatalog()
  }

  // Keeps the query, so switching between the tabs shows the same search among all songs or among
  // the favourites.
  function showView(favoritesOnly: boolean): void {
    state.favoritesOnly = favoritesOnly
    renderCatalog()
    $('#hymn-results').scrollTop = 0
  }

  // Setting `value` from code fires no `input` event, hence the one sent by hand. The state is
  // emptied first, so listeners already find the query gone.
  function clearQuery(): void {
    state.query = ''
    search.value = ''
    // The console's own parts of the box follow what is typed.
    search.dispatchEvent(new Event('input', { bubbles: true }))
  }

  viewBook.addEventListener('click', () => showView(false))
  viewFavorites.addEventListener('click', () => showView(true))
  clearSearch.addEventListener('click', () => {
    clearQuery()
    showView(false)
    search.focus()
  })
  search.addEventListener('keydown', event => {
    // During composition the arrow keys belong to the input method, which uses them to move among
    // its candidates.
    if (event.key !== 'ArrowDown' || event.isComposing || !isShown()) return
    // A quick hand is faster than the pause after which the list follows the typing.
    if (search.value.trim() !== state.query) find(search.value)
    // With no result to go to, the key keeps its usual effect. Otherwise it is used up here, so
    // that the page doesn't scroll and listeners further out don't act on it too.
    if (!results.focusFirst()) return
    event.preventDefault()
    event.stopPropagation()
  })

  return {
    isShown,
    renderCatalog,
    clearQuery,
    renderPicker() {
      const { chosenBook, userBooks } = state
      $('#import-hymns').toggleAttribute('data-book-import', isUserBook(chosenBook))
      // The picker is rebuilt only for another hymnal or another `userBooks` object. The Map is
      // compared by identity, so an entry changed inside the same Map would not show: a changed
      // set needs a new Map, as `takeLibrary` makes one. The import button is updated above this
      // test, at every draw.
      if (picked?.book === chosenBook && picked.userBooks === userBooks) return
      picked = { book: chosenBook, userBooks }
      const onChange = (id: string | number) => area.browseBook(String(id))
      const field = { id: 'hymn-book', label: t('诗集'), options: bookEntries(area), value: chosenBook, onChange }
      renderRangeSelects($('#hymn-book-select'), [field], { compact: true })
    },
    // With `selectFirst`, 1 match is selected, 3 matches only move the focus to the first, and
    // none leaves selection and focus alone.
    search(text, selectFirst) {
      const matches = find(text)
      const [match] = matches
      if (!selectFirst || !match) return
      if (matches.length === 1) area.select(match)
      // Of several the operator chooses.
      else results.focusFirst()
    },
  }
}
