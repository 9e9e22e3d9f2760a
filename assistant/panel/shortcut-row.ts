// The rows of the pinned items, and how all of them are let go.

import { hymnFormats, type Shortcut, type ShortcutKind, shortcutKinds } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { $, actionIcon, button, element, type LongRow, renderIcon, rescueFocus } from '../../common/ui-actions.ts'
import { controlsBusy, feedback, guarded } from '../busy.ts'
import { openQuestion } from '../dialog.ts'
import { given } from '../given.ts'
import { lengthText } from '../list/cues.ts'
import { moveShortcut, removeShortcut, writeShortcuts } from '../list/shortcuts.ts'
import { start } from '../play/runner.ts'
import { findRow } from '../row-focus.ts'
import { type Direction, state } from '../state.ts'
import { pickItem } from './preview.ts'
import { describeBy, joined, restsWhileBusy, rowAction, soundTag, stateTag, titleLine } from './row-parts.ts'

const kindIcons: Readonly<Record<ShortcutKind, string>> = {
  video: 'video',
  audio: 'audio',
  countdown: 'timer',
  hymn: 'book',
}

/**
 * The labels are kept untranslated here; startButtons passes them through t() as it draws.
 */
const startLabels: Readonly<Record<ShortcutKind, [label: string, icon: string]>> = {
  video: ['临时上屏', 'screen'],
  audio: ['播放音频', 'audio'],
  countdown: ['开始倒计时', 'timer'],
  hymn: ['临时上屏', 'screen'],
}

/** The mark of what interrupts the list. Black carries that of what it covers. */
export function shownInterruption(): string | undefined {
  const shown = given.screens.shown()
  return shown?.kind === 'black' ? undefined : shown?.assistantInterruption
}

/** It was started from here, and nothing else has taken its place. */
function isOnScreens({ id }: Shortcut): boolean {
  // Both must agree: the item that was started, and the interruption that is showing now. Without
  // a return state the id can't match.
  const { returnState } = state
  return returnState?.itemId === id && shownInterruption() === returnState.interruption
}

/**
 * The match is by media, not by the pinned item, so two items with the same audio both count as
 * sounding. A sound that has ended counts as none, which lets the row offer its start button
 * again.
 */
function soundOf(item: Shortcut) {
  const sound = item.kind === 'audio' ? given.audio.state() : undefined
  return item.kind === 'audio' && sound?.id === item.mediaId && !sound.ended ? sound : undefined
}

/**
 * The ordinary start button comes last. A selected video or audio gets a second one before it, for
 * the other way of playing: a video in the background, an audio on the screens.
 */
function startButtons(item: Shortcut, isRunning: boolean): HTMLButtonElement[] {
  const { kind, title } = item
  const [text, icon] = startLabels[kind]
  const label = t(text)
  const control = button(label, () => void start(item), 'shortcut-start text')
  actionIcon(control, icon)
  control.title = label
  control.ariaLabel = `${label} ${title}`
  if (isRunning) control.disabled = true
  else restsWhileBusy(control)
  if (state.selected !== item.id || (kind !== 'video' && kind !== 'audio')) return [control]

  const [runMode, otherText, otherIcon] =
    kind === 'video'
      ? (['background', t('后台播放此项'), 'audio'] as const)
      : (['screen', t('投屏播放此项'), 'screen'] as const)
  // The run mode goes onto a copy, so the pinned item keeps its own.
  const other = rowAction(otherText, otherIcon, `${otherText} ${title}`, () => start({ ...item, runMode }))
  return [restsWhileBusy(other), control]
}

/**
 * Disabled buttons can't take the focus and are passed over. A missing row gives an empty list,
 * which lets the callers fall back.
 */
const rowButtons = (row: Element | null | undefined) => [
  ...(row?.querySelectorAll<HTMLButtonElement>('button:enabled') ?? []),
]

async function remove(item: Shortcut): Promise<void> {
  // Taken before the removal, after which the item could no longer be found in the list.
  const position = state.shortcuts.indexOf(item)
  if (!(await removeShortcut(item))) return
  drawNow()
  // The row that has taken its place goes on with the same work.
  const rows = document.querySelectorAll('#assistant-list [data-item-id]')
  // Removing position 2 of three rows leaves two, and min(2, 1) picks the new last one. With no
  // rows left the index is -1, nothing is found, and the focus goes to the add button. The redraw
  // has to come first, or the old rows would be counted.
  const next = rowButtons(rows[Math.min(position, rows.length - 1)]).at(-1)
  ;(next ?? $('#assistant-add-shortcut')).focus()
}

async function move(item: Shortcut, delta: Direction): Promise<void> {
  const isWritten = await moveShortcut(item, delta)
  // At an end of the list its button is of no more use.
  if (isWritten) rescueFocus(rowButtons(findRow(item.id, $('#assistant-list')))[0])
}

/**
 * The order matters to the focus: move takes the first enabled button of the row, remove the last,
 * which is 移除 again unless it is resting. Of three items, position 0 can't go up and position 2
 * can't go down; a lone item can only be removed.
 */
function managingButtons(item: Shortcut, position: number, count: number): HTMLButtonElement[] {
  const action = (label: string, icon: string, run: () => Promise<unknown>, isPossible = true) => {
    const control = rowAction(label, icon, `${label} ${item.title}`, () => guarded(run))
    if (isPossible) return restsWhileBusy(control)
    control.disabled = true
    return control
  }
  return [
    action(t('上移'), 'moveUp', () => move(item, -1), position > 0),
    action(t('下移'), 'moveDown', () => move(item, 1), position < count - 1),
    action(t('移除'), 'trash', () => remove(item)),
  ]
}

function kindIcon({ kind }: Shortcut): HTMLElement {
  const icon = element('span', 'row-number')
  renderIcon(icon, kindIcons[kind])
  return icon
}

function detailsLine(item: Shortcut): HTMLElement {
  const format = item.kind === 'hymn' ? t(hymnFormats[item.state.format] ?? '') : ''
  return element('small', '', joined(t(shortcutKinds[item.kind]), format, lengthText(item)))
}

async function clear(confirm: HTMLButtonElement): Promise<void> {
  // Asked again here, because work may have begun while the question stood open.
  if (controlsBusy() || state.importingLibrary) return
  // When nothing was written the question stays open, and no success is reported.
  if (!(await writeShortcuts(() => []))) return
  // Another dialog may have taken its place meanwhile.
  confirm.closest('dialog')?.close()
  feedback(t('已清空常用。'))
  drawNow()
  if (state.tab === 'shortcuts') $('#assistant-add-shortcut').focus()
}

/**
 * The row is built in two steps. At once it has its title, its state and the button that chooses
 * it; complete() adds icon, details, status and actions. Both steps use the live state and sound
 * read at the start, so a later change needs a new row.
 */
export function shortcutRow(item: Shortcut, position: number, count: number): LongRow {
  const { id, title } = item
  const isLive = isOnScreens(item)
  const sound = soundOf(item)
  const isSelected = state.selected === id
  const row = element('li', 'cue-row shortcut-row row')
  row.dataset.itemId = id
  if (isLive) row.dataset.state = 'live'
  else if (isSelected) row.dataset.state = 'chosen'

  // A sounding audio is running, which disables its start button, but it doesn't get the live
  // state that belongs to the screens.
  const isRunning = isLive || sound !== undefined
  const isManaged = state.managingShortcuts
  const words = element('span', 'row-text')
  words.append(titleLine(title))
  /** All of the row chooses the item, unless the items are managed. */
  const select = isManaged ? undefined : button('', () => pickItem(item), 'cue-select')
  if (select) {
    select.ariaLabel = `${t('预览')} ${title}`
    select.ariaPressed = String(isSelected)
    if (isRunning) select.ariaCurrent = 'true'
    select.append(words)
  }
  row.append(select ?? words)

  // To be called once for a row, as a second call would append the parts again.
  function complete(): void {
    const details = detailsLine(item)
    const status = isLive ? stateTag(t('正在上屏'), 'live') : sound && soundTag(sound)
    const actions = element('span', 'row-actions')
    // The words sit in the choosing button, or directly in the row while items are managed; the
    // icon goes before them in either. They must already have a parent, or before() would do
    // nothing.
    words.before(kindIcon(item))
    words.append(details)
    if (select) describeBy(select, [details, status])
    actions.append(...(isManaged ? managingButtons(item, position, count) : startButtons(item, isRunning)))
    row.append(...(status ? [status] : []), actions)
  }
  return { element: row, complete }
}

export function showClearShortcuts(): void {
  // With nothing pinned there is nothing to ask about.
  if (controlsBusy() || state.importingLibrary || !state.shortcuts.length) return
  const confirm = button(t('确认清空'), () => void guarded(() => clear(confirm)), 'danger')
  const text = t('将移除所有已固定的素材。素材库和本场流程会保留。')
  openQuestion(t('清空常用？'), text, actionIcon(confirm, 'trash'))
}
