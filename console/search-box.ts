// The one search box of the console, debounced. Scripture and hymns share it; the other modes disable it.
import { t } from '../common/i18n.ts'
import { $, setFeedback, whenTyped } from '../common/ui-actions.ts'
import { panelState } from '../scripture/panel-state.ts'
import { modes } from './modes/index.ts'
import { consoleState } from './state.ts'
import { uncoverContent } from './workbench.ts'

/**
 * Counted from the last call of `queueSearch`: calls at 0, 60 and 120 ms lead to one search, at
 * 220 ms.
 */
const searchDelayMs = 100

let searchTimer: ReturnType<typeof setTimeout> | undefined
/** An input method is composing text in the box. */
let composing = false
/**
 * Taken from the markup in `setupSearchBox`, because the hymn mode writes its own text over it.
 * The setup has to run before `showSearchOf` can put it back.
 */
let scripturePlaceholder = ''

const searchInput = () => $<HTMLInputElement>('#search')

const hymnTitlesOnly = () => $<HTMLInputElement>('[name="hymn-search-content"][value="title"]').checked
const currentHymnalOnly = () => $<HTMLInputElement>('[name="hymn-search-scope"][value="local"]').checked

function hymnSearchPlaceholder(): string {
  return hymnTitlesOnly() ? t('输入首号或歌名') : t('输入首号、歌名或歌词')
}

/**
 * Mode and text are read when the search runs, not when it was queued. The second argument is
 * `false` here and `true` for a submitted search.
 */
function runSearch(): void {
  const input = searchInput()
  if (input.disabled) return
  modes[consoleState.mode].search?.(input.value, false)
}

function dropSearch(): void {
  clearTimeout(searchTimer)
  setFeedback()
}

function queueSearch(): void {
  dropSearch()
  searchTimer = setTimeout(runSearch, searchDelayMs)
}

/**
 * Setting the value from code fires no `input` event, so the clear button is hidden by hand and no
 * search follows. `resetSearch` starts one itself.
 */
export function clearSearch(): void {
  dropSearch()
  searchInput().value = ''
  $('#search-clear').hidden = true
}

function resetSearch(): void {
  clearSearch()
  runSearch()
  searchInput().focus({ preventScroll: true })
}

/** Enables the box in modes that can be searched, once their texts are loaded. */
export function allowSearch(): void {
  // This is judged at the moment of the call: after the verses have loaded it has to be called
  // again, or the box stays disabled.
  const isSearchable = consoleState.mode === 'hymns' || (consoleState.mode === 'bible' && panelState.verses.length > 0)
  searchInput().disabled = !isSearchable
  $<HTMLButtonElement>('#search-form [type="submit"]').disabled = !isSearchable
}

/** The box as the new mode needs it. */
export function showSearchOf(mode: typeof consoleState.mode): void {
  // Clearing comes first, or a search still waiting from the old mode would run in the new one.
  // `allowSearch` reads `consoleState.mode` and not the argument, so the caller sets the state
  // before.
  clearSearch()
  const input = searchInput()
  allowSearch()
  input.placeholder = mode === 'hymns' ? hymnSearchPlaceholder() : scripturePlaceholder
  input.ariaLabel = mode === 'hymns' ? t('查找诗歌') : t('按经文位置或正文查找')
  $('#hymn-filter-panel').hidePopover()
  $('#hymn-search-filters').hidden = mode !== 'hymns'
}

function changeHymnFilters(): void {
  const titles = hymnTitlesOnly()
  const hymnal = currentHymnalOnly()
  const count = $('#hymn-filter-count')
  // With titles only and all hymnals this is 1 + 0, so the badge shows 1. With neither filter set
  // it is hidden.
  count.textContent = String(Number(titles) + Number(hymnal))
  count.hidden = !titles && !hymnal
  const content = titles ? t('仅歌名') : t('歌名和歌词')
  const scope = hymnal ? t('仅当前诗集') : t('所有诗集')
  $('#hymn-filter-toggle').ariaLabel = t('筛选，{0}，{1}', [content, scope])
  searchInput().placeholder = hymnSearchPlaceholder()
  clearTimeout(searchTimer)
  // The text is unfinished while an input method composes. Labels and count are already right, and
  // the search is left to the next one that runs.
  if (composing) return
  document.querySelector('#hymn-results')?.scrollTo({ top: 0 })
  runSearch()
}

export function setupSearchBox(): void {
  const input = searchInput()
  scripturePlaceholder = input.placeholder
  input.addEventListener('input', () => {
    // The saved flows and an open drawer cover the panes that show what is found.
    consoleState.liveAssistant.closeFlowWorkspace(false)
    if (input.value) uncoverContent()
    $('#search-clear').hidden = !input.value
  })
  whenTyped(input, queueSearch, dropSearch)
  input.addEventListener('compositionstart', () => {
    composing = true
  })
  input.addEventListener('compositionend', () => {
    composing = false
  })
  input.addEventListener('keydown', event => {
    // During composition Escape belongs to the input method. With an empty box the key passes on
    // to whoever else listens for it.
    if (event.key !== 'Escape' || event.isComposing || composing || !input.value) return
    event.preventDefault()
    event.stopPropagation()
    resetSearch()
  })
  $('#search-clear').addEventListener('click', resetSearch)
  // A message lies over the first controls below the box.
  $('#search-feedback').addEventListener('click', () => setFeedback())

  $('#search-form').addEventListener('submit', event => {
    event.preventDefault()
    if (input.disabled || composing) return
    // Otherwise the queued search would run again after the submitted one, with `false`.
    clearTimeout(searchTimer)
    $('#hymn-filter-panel').hidePopover()
    modes[consoleState.mode].search?.(input.value, true)
  })

  const filters = $('#hymn-search-filters')
  filters.addEventListener('change', changeHymnFilters)
  filters.addEventListener('focusout', ({ relatedTarget }) => {
    // `relatedTarget` is null when focus goes to nothing focusable or leaves the window; the panel
    // then stays open.
    if (relatedTarget instanceof Node && !filters.contains(relatedTarget)) $('#hymn-filter-panel').hidePopover()
  })
}
