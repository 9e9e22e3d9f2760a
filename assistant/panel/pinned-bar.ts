// The controls of the pinned items: search, filters and their management.

import type { ShortcutKind } from '../../common/flow-records.ts'
import { drawNow } from '../../common/signals.ts'
import { $, moveAlong, writeHidden } from '../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { filterShortcuts, manageShortcuts, openLibrary } from '../list/choice.ts'
import { state } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'
import { showClearShortcuts } from './shortcut-row.ts'

/**
 * Draws the controls of the pinned view from the shared state and turns what is pressed or typed
 * in them into changes of that state. The listeners call the functions of the choice module, and
 * drawPinnedBar, registered last through drawnInPlace, derives visibility, disabling and placement
 * afresh from the tab, the pinned items, the filter, the management mode and the query. Where the
 * focus or the scroll position depends on the new picture, drawNow has to run first. The search
 * field is shared with the scripture lookup, so its handlers ask which view is open.
 */
const panel = $('#live-assistant')
const actions = $('#assistant-shortcut-actions')
const filters = $('#assistant-shortcut-filters')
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

/** The first of those that are left. */
function scrollUp(): void {
  drawNow()
  $('#assistant-viewport').scrollTop = 0
}

/**
 * Draws before it moves the focus, since the button to be focused is hidden until then. On
 * leaving, that is the manage button, or the pin button when nothing is pinned and the line of
 * actions is hidden.
 */
function setShortcutManagement(on: boolean): void {
  manageShortcuts(on)
  drawNow()
  const rest = state.shortcuts.length ? manage : pin
  ;(on ? done : rest).focus({ preventScroll: true })
}

/** Whoever listens to the field hears of it: the pinned items here, or the lookup. */
function emptySearch(): void {
  search.value = ''
  search.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * One button serves both places. It is moved just when it stands in the wrong one, because
 * inserting an element again would take the focus from it.
 */
function placePinButton(isEmpty: boolean): void {
  if (isEmpty && pin.parentElement !== empty) empty.append(pin)
  if (!isEmpty && pin.parentElement !== actions) manage.before(pin)
}

function drawPinnedBar(): void {
  const isBusy = controlsBusy()
  const hasItems = state.shortcuts.length > 0
  const isShown = isPinnedView()
  const { managingShortcuts: isManaging, shortcutFilter } = state

  writeHidden(empty, !isShown || hasItems)
  writeHidden(actions, !isShown || !hasItems)
  writeHidden(filters, !isShown || !hasItems || isManaging)
  for (const each of filterButtons) {
    const isChosen = each.dataset.filter === shortcutFilter
    each.ariaPressed = String(isChosen)
    // The chosen filter alone stays in the tab order; the others are reached from it.
    each.tabIndex = isChosen ? 0 : -1
  }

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

  // Shown in the lookup, and in the pinned view while there are items and they aren't being
  // managed.
  writeHidden(searchBox, !(state.tab === 'scripture' || (isShown && hasItems && !isManaging)))
  writeHidden(clearSearch, !state.query)
}

export function setupPinnedBar(): void {
  pin.addEventListener('click', () => {
    const { shortcutFilter } = state
    openLibrary('shortcuts', shortcutFilter === 'all' ? undefined : shortcutFilter)
  })
  manage.addEventListener('click', () => setShortcutManagement(true))
  done.addEventListener('click', () => setShortcutManagement(false))
  clear.addEventListener('click', () => showClearShortcuts())
  for (const each of filterButtons) {
    each.addEventListener('click', () => {
      filterShortcuts(each.dataset.filter as 'all' | ShortcutKind)
      scrollUp()
    })
  }
  moveAlong(filters, { onlySideways: true })
  search.addEventListener('input', () => {
    if (isPinnedView()) scrollUp()
  })
  search.addEventListener('keydown', event => {
    // During a composition Escape belongs to the input method. With an empty field it passes on to
    // whoever else listens.
    if (event.key !== 'Escape' || event.isComposing || !isPinnedView() || !search.value) return
    event.preventDefault()
    event.stopPropagation()
    emptySearch()
  })
  clearSearch.addEventListener('click', () => {
    emptySearch()
    search.focus()
  })
  panel.addEventListener('keydown', event => {
    // An Escape that something inside the panel has already answered doesn't end the management as
    // well.
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || !state.managingShortcuts) return
    event.preventDefault()
    setShortcutManagement(false)
  })
  drawnInPlace(drawPinnedBar)
}
