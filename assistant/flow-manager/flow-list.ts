// The saved flows beside the details of one, with their search. In a narrow window the list folds away.

import type { FlowEntry } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { drawNow, drawn } from '../../common/signals.ts'
import {
  $,
  button,
  createLongList,
  element,
  type LongRow,
  renderIcon,
  setupSearchKeys,
} from '../../common/ui-actions.ts'
import { feedback } from '../busy.ts'
import { normalize } from '../list/cues.ts'
import { selectedFlow, selectFlow } from '../list/managing.ts'
import { state } from '../state.ts'
import { navigateManagerRows } from './row-keys.ts'

/**
 * The query stays live: its matches value is read at every sync, and its change event starts one.
 */
const narrow = window.matchMedia('(max-width: 680px)')

const heading = $('#flow-manager-library-title')
const toggle = $<HTMLButtonElement>('#flow-manager-library-toggle')
const library = $('#flow-manager-library')
const search = $<HTMLInputElement>('#flow-manager-search')
const list = $('#flow-manager-list')
const noMatch = $('#flow-manager-no-match')

const longList = createLongList(list)

/**
 * Asked of the page at each call, since every draw builds new rows.
 */
const flowButtons = () => [...list.querySelectorAll<HTMLButtonElement>('button')]

/** Room and focus follow the width of the window and the toggle. */
function syncManagerLibrary(): void {
  // The order matters: focus is noted before anything hides, and the toggle is shown before it
  // takes the focus. Hiding the library first would drop the focus of a row inside it.
  const { activeElement } = document
  const isFolded = narrow.matches && toggle.ariaExpanded !== 'true'
  heading.hidden = narrow.matches
  toggle.hidden = !narrow.matches
  if (isFolded && library.contains(activeElement)) toggle.focus()
  library.hidden = isFolded
  // On from here the window is wide and the toggle that had the focus is gone, so the row in the
  // Tab order takes over, or the search when no flow matches.
  if (narrow.matches || activeElement !== toggle) return
  const reached = flowButtons().find(each => each.tabIndex === 0)
  ;(reached ?? search).focus()
}

function select(id: string): void {
  selectFlow(id)
  feedback(state.carrying)
  focusFlow()
}

/** Tab leads to one row of the list, and arrow keys from there to the others. */
function createRow({ id, name }: FlowEntry, isReached: boolean): LongRow {
  const isPlayed = id === state.owner.id
  const choose = button('', () => select(id), 'row')
  choose.title = name
  choose.tabIndex = isReached ? 0 : -1
  if (id === selectedFlow()?.id) choose.ariaCurrent = 'true'
  choose.append(element('span', 'row-text', name))
  const item = element('li')
  item.append(choose)

  // Only icon and tag wait for this. Name, Tab stop and current mark are set above, so keys and
  // focusFlow can work with a row that is not complete.
  function complete(): void {
    const icon = element('span', 'flow-icon')
    renderIcon(icon, 'list')
    choose.prepend(icon)
    if (isPlayed) choose.append(element('span', 'tag', t('当前流程')))
  }
  return { element: item, complete }
}

/** Not while the room is closed: its list would hold up a step. */
function drawFlows(): void {
  if (!state.managing) return
  const text = normalize(search.value)
  const found = state.flows.filter(({ name }) => normalize(name).includes(text))
  // When the search hides the chosen flow, the first match becomes the Tab stop without being
  // chosen. With 本场流程 chosen and 日 typed, that is 主日.
  const reached = found.find(flow => flow === selectedFlow()) ?? found[0]
  longList.show(found.map(flow => createRow(flow, flow === reached)))
  noMatch.hidden = reached !== undefined
}

/** The chosen flow, or what leads to it. */
export function focusFlow(): void {
  // Draws pending changes first, or the search below would meet rows from before the choice.
  drawNow()
  const selected = flowButtons().find(each => each.ariaCurrent)
  // In a folded library neither row nor search is visible, which leaves the toggle.
  const target = [selected, search, toggle].find(each => each?.checkVisibility())
  target?.focus()
  if (target === selected) selected?.scrollIntoView({ block: 'nearest' })
}

export function emptySearch(): void {
  search.value = ''
}

export function setupFlowList(): void {
  toggle.addEventListener('click', () => {
    toggle.ariaExpanded = String(toggle.ariaExpanded !== 'true')
    syncManagerLibrary()
  })
  narrow.addEventListener('change', syncManagerLibrary)
  syncManagerLibrary()

  // The text lives in the field and not in the state, so typing has to ask for the draw itself.
  search.addEventListener('input', drawFlows)
  setupSearchKeys(search, () => flowButtons()[0]?.focus())
  list.addEventListener('keydown', event => {
    if (!event.isComposing) navigateManagerRows(event, list, 'button')
  })

  drawn(drawFlows)
}
