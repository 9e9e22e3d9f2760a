// The controls of the pinned items: search, filters and their management.

import type { ShortcutKind } from '../../common/flow-records.ts'
import { $, writeHidden } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { moveAlong } from './moving-keys.ts'
import type { Draw } from './operations.ts'

/** Answers what redraws it. */
export function createPinnedBar({ state, operations }: Assistant): Draw {
  const section = $('#live-assistant')
  const actions = $('#assistant-shortcut-actions')
  const filters = $('#assistant-shortcut-filters')
  // Collected once, so a filter button added to the page later would get neither a listener nor a
  // redraw.
  const filterButtons = [...filters.querySelectorAll('button')]
  const empty = $('#assistant-shortcuts-empty')
  const title = $('#assistant-managing-title')
  const pin = $<HTMLButtonElement>('#assistant-add-shortcut')
  const manage = $<HTMLButtonElement>('#assistant-manage-shortcuts')
  const clear = $<HTMLButtonElement>('#assistant-clear-shortcuts')
  const done = $<HTMLButtonElement>('#assistant-done-shortcuts')
  const searchBox = $('#assistant-search-box')
  const search = $<HTMLInputElement>('#assistant-search')
  const clearSearch = $('#assistant-search-clear')

  const isPinnedView = () => state.tab === 'shortcuts'

  function filterAgain(): void {
    operations.renderNow()
    // The filtered list is a different one, and an old scroll position could hide its first
    // entries.
    $('#assistant-viewport').scrollTop = 0
  }

  /** Whoever listens to the field hears of it: the pinned items here, or the lookup. */
  function emptySearch(): void {
    search.value = ''
    // Setting `value` from a script fires no event, so without this the list would stay filtered
    // by the old words.
    search.dispatchEvent(new Event('input', { bubbles: true }))
  }

  pin.addEventListener('click', () => {
    const { shortcutFilter } = state
    // `all` is no kind of item, so the library is opened without one.
    operations.openLibrary('shortcuts', shortcutFilter === 'all' ? undefined : shortcutFilter)
  })
  manage.addEventListener('click', () => operations.setShortcutManagement(true))
  done.addEventListener('click', () => operations.setShortcutManagement(false))
  clear.addEventListener('click', () => operations.showClearShortcuts())
  for (const each of filterButtons) {
    each.addEventListener('click', () => operations.filterShortcuts(each.dataset.filter as 'all' | ShortcutKind))
  }
  moveAlong(filters)
  search.addEventListener('input', () => {
    if (isPinnedView()) filterAgain()
  })
  search.addEventListener('keydown', event => {
    // While an input method is composing, Escape belongs to it. With an empty field the key is
    // left to the listeners further out.
    if (event.key !== 'Escape' || event.isComposing || !isPinnedView() || !search.value) return
    event.preventDefault()
    // Keeps the key from the section's own listener and those above it, so one press does one
    // thing.
    event.stopPropagation()
    emptySearch()
  })
  clearSearch.addEventListener('click', () => {
    emptySearch()
    // The redraw hides the clear button once the field is empty, so the focus needs another place.
    search.focus()
  })
  section.addEventListener('keydown', event => {
    // A key that something inside has already used doesn't end the managing as well.
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || !state.managingShortcuts) return
    event.preventDefault()
    operations.setShortcutManagement(false)
  })

  function placePinButton(isEmpty: boolean): void {
    // One button with one listener serves both places. The parent is compared first, since moving
    // it again with each redraw could cost it the focus.
    if (isEmpty && pin.parentElement !== empty) empty.append(pin)
    if (!isEmpty && pin.parentElement !== actions) manage.before(pin)
  }

  return ({ isBusy }) => {
    const hasItems = state.shortcuts.length > 0
    const isShown = isPinnedView()
    const { managingShortcuts: isManaging, shortcutFilter } = state

    writeHidden(empty, !isShown || hasItems)
    writeHidden(actions, !isShown || !hasItems)
    writeHidden(filters, !isShown || !hasItems || isManaging)
    for (const each of filterButtons) {
      const isChosen = each.dataset.filter === shortcutFilter
      each.ariaPressed = String(isChosen)
      // Only the chosen filter is a stop for the Tab key.
      each.tabIndex = isChosen ? 0 : -1
    }

    // Without pinned items `actions` is hidden, and the button would vanish with it if it stayed
    // there.
    placePinButton(!hasItems)
    writeHidden(pin, isManaging)
    pin.disabled = isBusy
    writeHidden(title, !isManaging)
    writeHidden(manage, isManaging)
    manage.disabled = isBusy
    manage.ariaPressed = String(isManaging)
    writeHidden(clear, !isManaging)
    clear.disabled = isBusy || state.importingLibrary
    writeHidden(done, !isManaging)

    // The lookup shares this field and keeps it in sight. For the pinned items it needs something
    // to search: with none, or while they are being managed, it is hidden.
    writeHidden(searchBox, !(state.tab === 'scripture' || (isShown && hasItems && !isManaging)))
    writeHidden(clearSearch, !search.value)
  }
}
