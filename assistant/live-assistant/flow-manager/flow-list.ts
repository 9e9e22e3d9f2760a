// The saved flows beside the details of one, with their search. In a narrow window the list folds away.

import { t } from '../../../common/i18n.ts'
import { drawNow, drawn } from '../../../common/signals.ts'
import { $, button, element, renderIcon } from '../../../common/ui-actions.ts'
import { feedback } from '../busy.ts'
import { normalize } from '../list/cues.ts'
import { selectFlow } from '../list/managing.ts'
import { state } from '../state.ts'
import { navigateManagerRows, wireSearchKeys } from './row-keys.ts'

const narrow = window.matchMedia('(max-width: 680px)')

const heading = $('#flow-manager-library-title')
const toggle = $<HTMLButtonElement>('#flow-manager-library-toggle')
const library = $('#flow-manager-library')
const search = $<HTMLInputElement>('#flow-manager-search')
const list = $('#flow-manager-list')
const noMatch = $('#flow-manager-no-match')

const flowButtons = () => [...list.querySelectorAll<HTMLButtonElement>('button')]
const visibleButtons = () => flowButtons().filter(each => !each.closest('li')!.hidden)

function filterFlowList(): void {
  const text = normalize(search.value)
  const buttons = flowButtons()
  for (const [index, each] of buttons.entries()) {
    each.closest('li')!.hidden = !normalize(state.flows[index]!.name).includes(text)
    each.tabIndex = -1
  }
  const visible = visibleButtons()
  const reached = visible.find(each => each.ariaCurrent) ?? visible[0]
  if (reached) reached.tabIndex = 0
  noMatch.hidden = reached !== undefined
}

/** Room and focus follow the width of the window and the toggle. */
function syncManagerLibrary(): void {
  const { activeElement } = document
  const isFolded = narrow.matches && toggle.ariaExpanded !== 'true'
  heading.hidden = narrow.matches
  toggle.hidden = !narrow.matches
  if (isFolded && library.contains(activeElement)) toggle.focus()
  library.hidden = isFolded
  if (narrow.matches || activeElement !== toggle) return
  const reached = visibleButtons().find(each => each.tabIndex === 0)
  ;(reached ?? search).focus()
}

function select(id: string): void {
  selectFlow(id)
  feedback(state.carrying)
  focusFlow()
}

function row(id: string, name: string): HTMLElement {
  const choose = button('', () => select(id), 'row')
  choose.title = name
  if (id === state.managerSelection) choose.ariaCurrent = 'true'
  const icon = element('span', 'flow-icon')
  renderIcon(icon, 'list')
  choose.append(icon, element('span', 'row-text', name))
  if (id === state.owner.id) choose.append(element('span', 'tag', t('当前流程')))
  const item = element('li')
  item.append(choose)
  return item
}

/** Not while the room is closed: its list would hold up a step. */
function drawFlows(): void {
  if (!state.managing) return
  // The list stays scrolled as it is. To read or set that here would lay out the whole console once more.
  list.replaceChildren(...state.flows.map(({ id, name }) => row(id, name)))
  filterFlowList()
}

/** The chosen flow, or what leads to it. */
export function focusFlow(): void {
  drawNow()
  const selected = flowButtons().find(each => each.ariaCurrent)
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

  search.addEventListener('input', filterFlowList)
  wireSearchKeys(search, () => visibleButtons()[0]?.focus())
  list.addEventListener('keydown', event => {
    if (!event.isComposing) navigateManagerRows(event, list, 'button')
  })

  drawn(drawFlows)
}
