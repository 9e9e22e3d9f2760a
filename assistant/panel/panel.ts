// The list in the assistant's panel: how an entry is brought into sight, its height, and the buttons round it.

import { t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { $, writeHidden, writeText } from '../../common/ui-actions.ts'
import { controlsBusy, guarded } from '../busy.ts'
import { deckExpanded, openLibrary, setDeckExpanded } from '../list/choice.ts'
import { flowSections } from '../list/play-order.ts'
import { undoInsertion, undoRemoval, undoState } from '../list/undo.ts'
import { findRow, focusRow, focusView } from '../row-focus.ts'
import { state } from '../state.ts'
import { isKnownEmpty } from './former-lists.ts'
import { drawnInPlace } from './kept-focus.ts'

const minHeight = 40
const maxHeight = 400
const step = 50
/** From the corner of the list, where it can be dragged. */
const handleSize = 18

const area = $('#assistant-viewport')
const add = $<HTMLButtonElement>('#assistant-add')
const heading = $('#assistant-queue-heading')
const count = $('#assistant-queue-count')
const empty = $('#assistant-queue-empty')
const height = $('#assistant-height')
const pinnedActions = $('#assistant-shortcut-actions')
const undoRemove = $('#assistant-undo-remove')
const undoInsert = $<HTMLButtonElement>('#assistant-undo-insert')

/** Scrolls the list to the cue and answers its row, or that of its section. */
export function revealFlowItem(itemId: string, { expand = false }: { expand?: boolean } = {}): HTMLElement | undefined {
  if (state.tab !== 'queue') return undefined
  const { items, owner } = state
  const index = items.findIndex(({ id }) => id === itemId)
  const section = flowSections(items, owner.deckId).find(({ start, end }) => start <= index && index <= end)
  if (expand && section?.key !== undefined && !deckExpanded(owner.id, section)) {
    setDeckExpanded(owner.id, section, true)
  }
  drawNow()
  const row = findRow(itemId, area) ?? (section && findRow(`deck:${section.id}`, area))
  if (!row || !area.clientHeight) return undefined
  const rowBox = row.getBoundingClientRect()
  const areaBox = area.getBoundingClientRect()
  area.scrollTop += rowBox.top - areaBox.top - Math.max(0, (areaBox.height - rowBox.height) / 3)
  return row
}

/** Scrolls the list to where the service is. */
export function revealPlace(): void {
  if (state.lastPlayed !== undefined) revealFlowItem(state.lastPlayed)
}

/** The button that fills the list stands in the middle of an empty one. */
function drawFilling(): void {
  const isEmpty = state.items.length === 0
  const place = isEmpty ? empty : heading
  if (add.parentElement !== place) place.append(add)
  add.classList.toggle('text', !isEmpty)
  add.disabled = controlsBusy()
  writeHidden(empty, !isKnownEmpty() || state.tab !== 'queue')
  const isPinnedView = state.tab === 'shortcuts'
  if (isPinnedView !== (height.parentElement === pinnedActions)) {
    if (isPinnedView) pinnedActions.append(height)
    else count.after(height)
  }
  writeHidden(height, isEmpty && !isPinnedView)
  writeText(count, t('{0} 项', [state.items.length]))
  writeHidden(count, isEmpty && !isKnownEmpty())
}

function drawUndo(): void {
  const { insertion, removal } = undoState(controlsBusy())
  writeHidden(undoRemove, !removal)
  writeHidden(undoInsert, insertion === 'hidden')
  undoInsert.disabled = insertion === 'disabled'
}

/** The buttons that were pressed are gone by then. */
async function takeBackInsertion(): Promise<void> {
  const neighbor = await undoInsertion()
  const row = neighbor && revealFlowItem(neighbor.id)
  if (row) focusRow(row)
  else focusView()
}

async function takeBackRemoval(): Promise<void> {
  const cue = await undoRemoval()
  if (cue) focusRow(revealFlowItem(cue.id))
}

/** It is as high as the drawer leaves, until the operator sets a height. */
function setupListHeight(): void {
  let height: number | undefined

  function set(pixels: number): void {
    height = pixels
    area.style.height = `${pixels}px`
    area.dataset.sized = ''
  }

  const change = (delta: number) => set(Math.min(maxHeight, Math.max(minHeight, (height ?? area.offsetHeight) + delta)))

  $('#assistant-height-less').addEventListener('click', () => change(-step))
  $('#assistant-height-more').addEventListener('click', () => change(step))
  area.addEventListener('pointerdown', ({ clientX, clientY }) => {
    const { right, bottom } = area.getBoundingClientRect()
    if (right - clientX <= handleSize && bottom - clientY <= handleSize) set(area.offsetHeight)
  })
  window.addEventListener('pointerup', () => {
    if (height !== undefined && area.offsetHeight) height = area.offsetHeight
  })
}

export function setupPanel(): void {
  add.addEventListener('click', () => openLibrary('queue'))
  undoRemove.addEventListener('click', () => void guarded(takeBackRemoval))
  undoInsert.addEventListener('click', () => void guarded(takeBackInsertion))
  setupListHeight()
  drawnInPlace(drawFilling)
  drawnInPlace(drawUndo)
}
