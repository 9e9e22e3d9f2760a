// The dialog that chooses the output displays, their roles and the projection clock.

import { joinList, t } from '../common/i18n.ts'
import type { DisplayRole, ProjectionStatus } from '../common/projection-status.ts'
import { drawn } from '../common/signals.ts'
import { $, element, holdBusyDialog, writeHidden } from '../common/ui-actions.ts'
import { displayFeedback, setDesktopStatus } from './desktop-windows.ts'
import { type ProjectionClockSettings, readProjectionClock, saveProjectionClock } from './output-extras.ts'
import {
  currentDisplays,
  type DisplayRow,
  displayRows,
  recommendedDisplay,
  withSize,
} from './projection-settings/displays.ts'
import { roleWord } from './screen-status.ts'
import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

/** The operator changed something in the display part since the dialog opened or was saved. */
let isDirty = false
/** What the list was last drawn from. */
let drawnFrom = ''
/**
 * The selection at the last draw. Its entries are matched by position with those of the next one,
 * to follow a display whose id has changed.
 */
let drawnSelection: ProjectionStatus['selection'] = null
/**
 * True while a save runs. It disables the fields and buttons and marks the dialog as busy.
 */
let isSaving = false
/**
 * The clock settings that the form is compared with. They are read afresh whenever the closed
 * dialog opens, and replaced after a successful save.
 */
let savedClock: ProjectionClockSettings = { visible: true, size: 'normal' }

const dialog = () => $<HTMLDialogElement>('#projection-displays')
const clockVisible = () => $<HTMLInputElement>('#projection-clock-visible')
const clockSize = () => $<HTMLSelectElement>('#projection-clock-size')
const modeField = (mode: 'automatic' | 'manual') => $<HTMLInputElement>(`#projection-displays-${mode}`)
/**
 * Called without arguments, it clears the message.
 */
const feedback = (message = '', state: 'working' | 'error' = 'error') =>
  displayFeedback(message, state, $('#projection-settings-feedback'))

const chosenClock = (): ProjectionClockSettings => ({
  visible: clockVisible().checked,
  size: clockSize().value as ProjectionClockSettings['size'],
})

/**
 * Compares JSON text, so the order of the keys counts: the same values with `size` before
 * `visible` would pass for a change.
 */
const clockChanged = (): boolean => JSON.stringify(chosenClock()) !== JSON.stringify(savedClock)

interface RowChoice {
  id: number
  checked: boolean
  role: DisplayRole
}

/** The form is the state: what is chosen is read from the fields. */
function rowChoices(list: HTMLElement): RowChoice[] {
  // The assertions rely on `displayRow`, which gives each row one check box and one select.
  return [...list.querySelectorAll<HTMLElement>('[data-display]')].map(row => ({
    id: Number(row.dataset.display),
    checked: row.querySelector<HTMLInputElement>('input[type="checkbox"]')!.checked,
    role: row.querySelector('select')!.value as DisplayRole,
  }))
}

const checkedRows = (list: HTMLElement): RowChoice[] => rowChoices(list).filter(row => row.checked)

/**
 * Replaces all rows at once and then puts the focus back, since a focused field loses it when its
 * row is removed.
 */
function drawRows(
  list: HTMLElement,
  rows: readonly DisplayRow[],
  checked: readonly number[],
  roles: Readonly<Record<string, DisplayRole>>,
  fallbackFocus: HTMLElement,
): void {
  // Must be read before the rows are replaced; afterwards the active element is no longer in the
  // list.
  const focused = document.activeElement?.closest<HTMLElement>('[data-display]')
  const focusedId = focused && list.contains(focused) ? focused.dataset.display : undefined
  list.replaceChildren(...rows.map(row => displayRow(row, checked.includes(row.id), roles[row.id] ?? 'audience')))
  if (focusedId === undefined) return
  // The focus returns to the check box of the same display, even if it was in the role field. If
  // that display has no row any more, it goes to the fallback.
  const again = list.querySelector<HTMLElement>(`[data-display="${focusedId}"] input`)
  ;(again ?? fallbackFocus).focus()
}

function displayRow({ id, number, name, details }: DisplayRow, isChecked: boolean, role: DisplayRole): HTMLElement {
  const row = element('li', 'display-row')
  row.dataset.display = String(id)
  const label = element('label', 'display-label')
  const box = element('input')
  box.type = 'checkbox'
  box.checked = isChecked
  const text = element('span', 'row-text')
  text.append(element('span', undefined, name), element('small', undefined, details))
  label.append(box, element('span', 'display-number', number), text)
  const roleField = element('span', 'display-role')
  const select = element('select')
  select.setAttribute('aria-label', `${t('屏幕用途')} · ${name}`)
  for (const value of ['audience', 'stage', 'broadcast'] as const) select.add(new Option(roleWord(value), value))
  // Set after the options are added, because a select cannot take a value that it has no option
  // for.
  select.value = role
  roleField.append(select)
  row.append(label, roleField)
  return row
}

/** Draws the display part from the host's status; what the operator has chosen but not saved stays. */
function renderDisplaySettings(): void {
  const { displays, selection, roles, targetIds } = outputState.desktopState
  const recommended = recommendedDisplay(displays)
  $('#projection-recommended').textContent = recommended
    ? t('推荐屏幕 · {0}', [withSize(recommended.name)])
    : t('无可用屏幕')
  const current = currentDisplays(outputState.desktopState)
  const line = $('#projection-current')
  line.textContent = current.length ? t('当前投影 · {0}', [joinList(current)]) : ''
  line.hidden = !current.length

  // Target ids count only without a saved selection, for only then do they decide the check marks.
  // With one, a change of targets alone does not rebuild the rows.
  const key = JSON.stringify([displays, selection, roles, selection ? null : targetIds])
  if (key !== drawnFrom) {
    drawnFrom = key
    const list = $('#projection-display-list')
    // Beside an unsaved choice the saved one changes only where a display has come back under another number.
    const numberNow = (id: number) => selection?.[drawnSelection?.findIndex(entry => entry.id === id) ?? -1]?.id ?? id
    // Moves the fields to the new ids before the redraw. If the saved ids go from 1, 2 to 1, 9,
    // row 2 is found at position 1 and becomes 9, with its mark and role. A row outside the old
    // selection keeps its id.
    const before = rowChoices(list).map(row => ({ ...row, id: numberNow(row.id) }))
    // Only now may this move on: `numberNow` above still needed the previous selection.
    drawnSelection = selection
    if (!isDirty) modeField(selection ? 'manual' : 'automatic').checked = true
    // An unsaved choice wins over the status. Otherwise the saved selection is checked, or the
    // current targets when there is none.
    const checked = isDirty
      ? before.filter(row => row.checked).map(row => row.id)
      : (selection?.map(display => display.id) ?? targetIds)
    // Spread over the saved roles below, so unsaved roles win, while a display new to the list
    // gets its saved role or the default.
    const kept = isDirty ? Object.fromEntries(before.map(row => [row.id, row.role])) : {}
    drawRows(list, displayRows(outputState.desktopState), checked, { ...roles, ...kept }, modeField('automatic'))
  }
  // Runs even when the rows were left alone, because the clock fields may have been set just
  // before, as on opening.
  updateDisplayForm()
}

/**
 * Works out what is hidden, disabled and ready to save from the fields, `isDirty` and `isSaving`.
 * Call it after changing any of them.
 */
function updateDisplayForm(): void {
  const isAutomatic = modeField('automatic').checked
  const list = $('#projection-display-list')
  $<HTMLFieldSetElement>('#projection-settings-fields').disabled = isSaving
  for (const id of ['#projection-settings-cancel', '#projection-settings-close']) {
    $<HTMLButtonElement>(id).disabled = isSaving
  }
  $('#projection-recommended').hidden = !isAutomatic
  const group = $<HTMLFieldSetElement>('#projection-display-choice')
  group.hidden = isAutomatic
  group.disabled = isAutomatic
  for (const row of list.children) {
    const role = row.querySelector<HTMLElement>('.display-role')
    // The role of an unchecked row is only hidden. It keeps its value and is saved with the
    // others.
    if (role) role.hidden = !row.querySelector<HTMLInputElement>('input[type="checkbox"]')?.checked
  }
  clockSize().disabled = !clockVisible().checked
  const hasChoice = isAutomatic || checkedRows(list).length > 0
  // A changed display part needs a valid choice, whatever the clock says: manual mode with no row
  // checked cannot be saved. With the display part untouched, a changed clock is enough.
  const canSave = isDirty ? hasChoice : clockChanged()
  $<HTMLButtonElement>('#projection-settings-save').disabled = isSaving || !canSave
}

/** Opens the dialog and settles when it closes. The focus goes back to the opener. */
export function openProjectionSettings(opener = document.activeElement): Promise<void> {
  const settings = dialog()
  // A call while the dialog is open leaves the fields as they are and just waits for the same
  // close.
  if (!settings.open) {
    feedback()
    savedClock = readProjectionClock()
    // The clock fields are filled before the render, which reads them to enable the size field and
    // the save button.
    clockVisible().checked = savedClock.visible
    clockSize().value = savedClock.size
    renderDisplaySettings()
    settings.showModal()
    ;(modeField('manual').checked ? modeField('manual') : modeField('automatic')).focus()
  }
  return new Promise(resolve => {
    settings.addEventListener(
      'close',
      () => {
        // The opener may have left the page in the meantime, or may not be an HTML element; then
        // the settings button takes the focus.
        const back = opener instanceof HTMLElement && opener.isConnected ? opener : $('#projection-settings-button')
        back.focus({ preventScroll: true })
        resolve()
      },
      { once: true },
    )
  })
}

/**
 * Both resets belong together. With only the flag cleared, an unchanged status would not redraw
 * the rows, and the discarded choice would stay in the fields.
 */
function forgetChanges(): void {
  isDirty = false
  drawnFrom = ''
}

async function saveSettings(): Promise<void> {
  isSaving = true
  updateDisplayForm()
  try {
    // True when all went well or the displays were not touched, false when the choice was saved
    // but a window did not open, undefined when it was not saved.
    const applied = isDirty ? await saveDisplays() : true
    // After failed displays the clock is not tried. If only the clock fails, the dialog stays
    // open, and the next attempt saves the clock alone because `isDirty` is already cleared.
    if (applied === undefined || !saveClock()) return
    dialog().close()
    if (!applied) displayFeedback(t('已保存选择，但有投影窗口未能打开，请检查屏幕连接后重试。'))
  } finally {
    isSaving = false
    updateDisplayForm()
  }
}

/** Answers whether the windows that were showing are open on the new choice; nothing when it was not saved. */
async function saveDisplays(): Promise<boolean | undefined> {
  feedback(t('正在保存选择…'), 'working')
  const rows = rowChoices($('#projection-display-list'))
  // Null stands for the automatic mode, as it does in the saved selection.
  const ids = modeField('automatic').checked ? null : rows.filter(row => row.checked).map(row => row.id)
  const roles: Record<string, DisplayRole> = Object.fromEntries(rows.map(row => [row.id, row.role]))
  try {
    const { applied, ...state } = await surroundings.desktop.saveSelection(ids, roles)
    // Comes before the new status is set, so that the redraw takes its values from the host and
    // not from the fields.
    forgetChanges()
    setDesktopStatus(state)
    feedback()
    return applied
  } catch {
    feedback(t('未能保存屏幕选择，请检查连接后重试。'))
    return undefined
  }
}

function saveClock(): boolean {
  // An unchanged clock counts as saved, without a write.
  if (!clockChanged()) return true
  const clock = chosenClock()
  try {
    saveProjectionClock(clock)
  } catch {
    feedback(t('设置保存失败。'))
    return false
  }
  // Updated only after the write succeeded, so a failed clock still counts as changed and can be
  // saved again.
  savedClock = clock
  return true
}

export function setupProjectionSettings(): void {
  const settings = dialog()
  const button = $('#projection-settings-button')
  button.addEventListener('click', () => void openProjectionSettings())
  drawn(() => {
    writeHidden(button, !outputState.desktopState.version)
    renderDisplaySettings()
  })
  const form = $<HTMLFormElement>('#projection-settings-form')
  form.addEventListener('change', ({ target }) => {
    // Clock fields lie outside this part and do not set the flag, so changing them alone never
    // sends the selection.
    if (target instanceof Node && $('#projection-display-part').contains(target)) isDirty = true
    feedback()
    updateDisplayForm()
  })
  form.addEventListener('submit', event => {
    event.preventDefault()
    // The button's state already covers a running save and a choice that cannot be saved, so
    // nothing else is checked here.
    if (!$<HTMLButtonElement>('#projection-settings-save').disabled) void saveSettings()
  })
  for (const id of ['#projection-settings-cancel', '#projection-settings-close']) {
    $(id).addEventListener('click', () => settings.close())
  }
  holdBusyDialog(settings, { isBusy: () => isSaving })
  // Runs for each way of closing, after a save as well. Unsaved choices are dropped at once, so
  // the next opening starts from the host's status.
  settings.addEventListener('close', () => {
    forgetChanges()
    renderDisplaySettings()
  })
}
