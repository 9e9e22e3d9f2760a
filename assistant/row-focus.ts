// Finds rows and their controls again. Rows are built anew, and their controls rest while the assistant is busy: both
// would lose the focus.

/** What chooses a cue, or opens a section. */
const mainControl = '.section-toggle, .cue-select'

export const findRow = (id: string, place: ParentNode = document): HTMLElement | null =>
  place.querySelector(`[data-item-id="${CSS.escape(id)}"]`)

export function focusRow(row: Element | null | undefined): void {
  row?.querySelector<HTMLElement>(mainControl)?.focus({ preventScroll: true })
}

/** Where the keyboard goes on when the button that was pressed is gone: the view that is open, or the way out of it. */
export function focusView(): void {
  const ways = document.querySelectorAll<HTMLElement>('#assistant-views > [aria-pressed="true"], #assistant-back')
  ;[...ways].find(way => way.checkVisibility())?.focus({ preventScroll: true })
}

/** The service goes on from the keyboard where it was held. */
export function focusNextStep(): void {
  const next = document.querySelector<HTMLButtonElement>('#assistant-next')
  if (next?.checkVisibility() && !next.disabled) next.focus({ preventScroll: true })
  else focusView()
}

const nameOf = (control: Element): string => control.ariaLabel || control.textContent?.trim() || ''

/** What has taken the place of a control that was in a row: the same action, else what chooses or opens the row. */
export function sameControl(former: Element): HTMLElement | undefined {
  const id = former.closest<HTMLElement>('[data-item-id]')?.dataset.itemId
  const row = id === undefined ? null : findRow(id)
  if (!row) return undefined
  const controls = [...row.querySelectorAll<HTMLButtonElement>('button:enabled')].filter(
    control => control.closest('[data-item-id]') === row && control.checkVisibility(),
  )
  return (
    controls.find(control => nameOf(control) === nameOf(former)) ??
    controls.find(control => control.matches(mainControl))
  )
}
