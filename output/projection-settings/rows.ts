// The list of displays in the dialog: a check box, the display's number and name, and its role.

import { t } from '../../common/i18n.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { element } from '../../common/ui-actions.ts'
import { roleWord } from '../screen-status.ts'
import type { DisplayRow } from './displays.ts'

/**
 * One row as it stands in the form, with the id taken from the row's `data-display`.
 */
export interface RowChoice {
  id: number
  checked: boolean
  role: DisplayRole
}

/** The form is the state: what is chosen is read from the fields. */
export function rowChoices(list: HTMLElement): RowChoice[] {
  // The choices come in the order of the rows. The assertions need a check box and a select in
  // each row, as `displayRow` makes them.
  return [...list.querySelectorAll<HTMLElement>('[data-display]')].map(row => ({
    id: Number(row.dataset.display),
    checked: row.querySelector<HTMLInputElement>('input[type="checkbox"]')!.checked,
    role: row.querySelector('select')!.value as DisplayRole,
  }))
}

export const checkedRows = (list: HTMLElement): RowChoice[] => rowChoices(list).filter(row => row.checked)

/**
 * Draws the whole list anew. Marks and roles come from the arguments alone, so a caller who wants
 * to keep what is in the fields must read `rowChoices` first.
 */
export function drawRows(
  list: HTMLElement,
  rows: readonly DisplayRow[],
  checked: readonly number[],
  roles: Readonly<Record<string, DisplayRole>>,
  fallbackFocus: HTMLElement,
): void {
  const focused = document.activeElement?.closest<HTMLElement>('[data-display]')
  // Undefined when the focus is outside this list; then the redraw leaves it where it is.
  const focusedId = focused && list.contains(focused) ? focused.dataset.display : undefined
  list.replaceChildren(...rows.map(row => displayRow(row, checked.includes(row.id), roles[row.id] ?? 'audience')))
  if (focusedId === undefined) return
  // Looks for the same display in the new rows. Its first input is the check box, which also takes
  // the focus when the role field had it.
  const again = list.querySelector<HTMLElement>(`[data-display="${focusedId}"] input`)
  ;(again ?? fallbackFocus).focus()
}

function displayRow({ id, number, name, details }: DisplayRow, isChecked: boolean, role: DisplayRole): HTMLElement {
  const row = element('li', 'display-row')
  // `rowChoices` and the search for the focused row both rely on this attribute.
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
  // The options must exist before the value is set, or the select would not take it.
  select.value = role
  roleField.append(select)
  row.append(label, roleField)
  return row
}
