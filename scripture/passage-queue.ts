// Several passages on one screen. New ones are collected in a draft that waits for the push; a queue
// that is already on the screens is edited in place.

import type { LiveState } from '../common/frames/live-state.ts'
import type { ScriptureFrame, VerseRange } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { drawNow, drawn } from '../common/signals.ts'
import { $, actionIcon, button, element, oncePerDoubleClick, replaceRows, setFeedback } from '../common/ui-actions.ts'
import { sameScriptureEdition } from './bible-versions.ts'
import { panelState } from './panel-state.ts'
import { storeDraftQueue, storeSameScreenDraft } from './passage-queue/records.ts'
import { queueFrame } from './passage-queue/screen-frame.ts'
import { selectedRange, updatePreview } from './preview.ts'
import { rangesOf, sameRanges } from './ranges.ts'
import { reference } from './scripture.ts'
import { surroundings } from './surroundings.ts'

/**
 * Manages the passages that share one screen: it works out the list, draws its rows and handles
 * the buttons. The list is the draft in panelState while there is one, otherwise the ranges of the
 * live frame. Adding goes into the draft; moving and removing change the draft if it exists and
 * publish at once if it doesn't. An accepted change also updates the preview. Each row's handlers
 * keep the ranges they were drawn with, so the rows have to be redrawn whenever the list changes.
 */
type Direction = 'up' | 'down'

const isSame = (first: VerseRange, second: VerseRange) => sameRanges([first], [second])
/**
 * Both ends must be in the loaded verse list. Live ranges that fail this are left out before
 * `label` looks their verses up.
 */
const exists = ({ from, to }: VerseRange) =>
  panelState.verses[from] !== undefined && panelState.verses[to] !== undefined
const label = ({ from, to }: VerseRange) => reference(panelState.verses[from]!, panelState.verses[to])

/** The frame, when it is scripture of the chosen edition. */
export function ownScripture(frame: LiveState | undefined): ScriptureFrame | undefined {
  const { bibleEdition } = panelState
  // Ranges are positions in one edition's verse list, so a frame of another edition would point at
  // the wrong verses here.
  if (frame?.kind !== 'scripture' || !bibleEdition) return undefined
  return sameScriptureEdition(frame, bibleEdition) ? frame : undefined
}

const liveScripture = () => ownScripture(surroundings.screens.live())

export const currentScreenRanges = (): VerseRange[] => rangesOf(liveScripture()).filter(exists)

/**
 * Only a missing draft falls through to the screens; an empty array would count as a draft and
 * show an empty list.
 */
const shownRanges = (): VerseRange[] => panelState.sameScreenDraft ?? currentScreenRanges()

/**
 * A failed write is reported but not passed on: the change in panelState stands and callers carry
 * on.
 */
function save(store: () => void): void {
  try {
    store()
  } catch {
    setFeedback(t('同屏经文无法保存，刷新后可能会丢失更改。'))
  }
}

export function saveSameScreenDraft(ranges: VerseRange[]): void {
  // An empty list means no draft, which brings back the live ranges and removes the saved record.
  panelState.sameScreenDraft = ranges.length ? ranges : undefined
  save(() => storeSameScreenDraft(panelState.bibleEdition, panelState.sameScreenDraft))
}

export function saveDraftQueue(ranges: VerseRange[]): void {
  panelState.queuedRanges = ranges
  save(() => storeDraftQueue(panelState.bibleEdition, ranges))
}

/** Puts the list on the screens at once. Answers whether it was published. */
function setScreenRanges(ranges: VerseRange[]): boolean {
  const { verses, bibleEdition, preview } = panelState
  const frame = queueFrame(liveScripture(), ranges, {
    verses,
    edition: bibleEdition,
    pattern: preview.pattern,
    textZoom: preview.scriptureZoom,
  })
  // Publishing comes first. If it is refused, the saved queue and the preview stay in step with
  // what the screens still show.
  if (!surroundings.screens.publish(frame)) return false
  saveDraftQueue(ranges)
  updatePreview(ranges)
  return true
}

function addToQueue(): void {
  const range = selectedRange()
  if (!surroundings.isShown() || !range || surroundings.screens.isBusy()) return
  // The first addition starts from the live passages: with 0 to 2 on the screens and verse
  // position 4 selected, the draft becomes 0–2 and 4–4.
  const base = shownRanges()
  // Just an identical range is turned away; overlapping ones such as 0–2 and 1–1 may stand side by
  // side.
  if (base.some(each => isSame(each, range))) return
  saveSameScreenDraft([...base, range])
  updatePreview(panelState.sameScreenDraft)
}

/** Answers whether the edit was accepted. */
function editQueueRanges(ranges: VerseRange[]): boolean {
  if (surroundings.screens.isBusy()) return false
  if (!panelState.sameScreenDraft) return setScreenRanges(ranges)
  // A draft that has come to equal the screens is no longer a draft. With 0–2 live and 0–2, 4–4
  // drafted, removing 4–4 ends it.
  saveSameScreenDraft(sameRanges(ranges, currentScreenRanges()) ? [] : ranges)
  updatePreview(ranges)
  return true
}

function clearQueue(): void {
  // With a draft, passing in the live ranges cancels it and publishes nothing. Without one, the
  // order of the conditions matters: the queue must be remembered before the empty list is
  // published, and a failure there leaves the screens alone.
  const accepted = panelState.sameScreenDraft
    ? editQueueRanges(currentScreenRanges())
    : !surroundings.screens.isBusy() && surroundings.rememberQueue(currentScreenRanges(), true) && setScreenRanges([])
  if (accepted) $('#add-to-queue').focus()
}

/**
 * Positions count from 0 and `:nth-child` from 1.
 */
const rowButton = (position: number, action: Direction | 'remove') =>
  document.querySelector<HTMLButtonElement>(`#queue-list > :nth-child(${position + 1}) [data-action="${action}"]`)

function moveRange(ranges: VerseRange[], position: number, direction: Direction): void {
  // Stays inside the list because the first row's up button and the last row's down button are
  // disabled.
  const next = position + (direction === 'up' ? -1 : 1)
  const moved = [...ranges]
  moved[position] = ranges[next]!
  moved[next] = ranges[position]!
  if (!editQueueRanges(moved)) return
  // The button to focus is looked up by its new position, so the new rows must be in the page
  // first.
  drawNow()
  // At either end the button for the same direction is disabled and can't take the focus. When the
  // first of two rows moves down, its up button gets it instead.
  const same = rowButton(next, direction)
  const other = rowButton(next, direction === 'up' ? 'down' : 'up')
  ;(same?.disabled ? other : same)?.focus()
}

function removeRange(ranges: VerseRange[], position: number): void {
  if (!editQueueRanges(ranges.toSpliced(position, 1))) return
  drawNow()
  // `ranges` still has its old length, so the last remaining row is at length minus 2: removing
  // position 2 of three rows focuses position 1. Removing the only row gives -1, which matches no
  // row, and the focus goes to the add button.
  const next = rowButton(Math.min(position, ranges.length - 2), 'remove')
  ;(next ?? $('#add-to-queue')).focus()
}

function moveButton(ranges: VerseRange[], position: number, direction: Direction, name: string): HTMLButtonElement {
  const clickMove = oncePerDoubleClick(() => moveRange(ranges, position, direction))
  const move = button('', clickMove, 'text')
  move.dataset.action = direction
  move.ariaLabel = move.title = `${direction === 'up' ? t('上移') : t('下移')} ${name}`
  move.disabled = position === (direction === 'up' ? 0 : ranges.length - 1)
  return actionIcon(move, direction, { compact: true })
}

function queueRow(ranges: VerseRange[], position: number): HTMLElement {
  const name = label(ranges[position]!)
  const row = element('li', 'row')
  row.dataset.state = panelState.sameScreenDraft ? 'chosen' : 'live'
  const title = element('span', 'row-text')
  title.title = name
  title.append(element('span', '', name))
  const clickRemove = oncePerDoubleClick(() => removeRange(ranges, position))
  const remove = button(t('移除'), clickRemove, 'text')
  remove.dataset.action = 'remove'
  remove.ariaLabel = `${t('移除')} ${name}`
  row.append(title)
  // A single passage has nowhere to move, so it gets just the remove button.
  if (ranges.length > 1) {
    row.append(moveButton(ranges, position, 'up', name), moveButton(ranges, position, 'down', name))
  }
  row.append(remove)
  return row
}

function showAddButton(ranges: VerseRange[]): void {
  const add = $('#add-to-queue')
  const range = selectedRange()
  const isAdded = range !== undefined && ranges.some(each => isSame(each, range))
  // ARIA state rather than `disabled`, so the button can still take the focus that clearing and
  // removing give it. Clicks still arrive, and addToQueue itself turns the duplicate away.
  add.ariaDisabled = String(isAdded)
  const caption = isAdded ? t('已加入') : t('加入同屏')
  if (add.textContent === caption) return
  // Setting the text removes the button's child elements, so the icon has to be put in afterwards.
  add.textContent = caption
  actionIcon(add, isAdded ? 'check' : 'plus')
}

function renderQueue(): void {
  // Without a selection nothing is redrawn, and the page keeps what it had.
  if (!panelState.selection) return
  const isDraft = panelState.sameScreenDraft !== undefined
  const ranges = shownRanges()
  const list = $('#queue-list')
  replaceRows(
    list,
    ranges.map((_, position) => queueRow(ranges, position)),
  )
  list.ariaLabel = isDraft ? t('待上屏的同屏经文') : t('同一屏显示的经文')
  $('#queue-count').textContent = t('{0} 段', [ranges.length])

  const hint = $('#queue-hint')
  // The state serves both as an attribute on the element and as the key of the hint text below.
  hint.dataset.state = isDraft ? 'ready' : ranges.length ? 'live' : 'empty'
  const hints = { ready: t('待上屏'), live: t('已上屏'), empty: t('选择经文后，点击「加入同屏」。') }
  hint.textContent = hints[hint.dataset.state as keyof typeof hints]

  const clear = $('#clear-queue')
  clear.hidden = !ranges.length
  clear.textContent = isDraft ? t('取消') : t('清空')
  clear.ariaLabel = isDraft ? t('取消同屏预览') : t('清空')
  const preview = $('#preview-queue')
  preview.hidden = !ranges.length
  preview.title = preview.ariaLabel = isDraft ? t('预览同屏经文') : t('预览大屏经文')
  showAddButton(ranges)
}

export function setupPassageQueue(): void {
  $('#add-to-queue').addEventListener('click', addToQueue)
  $('#preview-queue').addEventListener('click', () => updatePreview(shownRanges()))
  // A draft that is put away gives way to what is on the screens, under the same button.
  $('#clear-queue').addEventListener('click', oncePerDoubleClick(clearQueue))
  drawn(renderQueue)
}
